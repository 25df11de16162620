#include "torvex_sdk/TorvexClass/Classes_Ad/pages/AdCheckChain.h"

#include "engine/schedule/Clock.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdGlobalData.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/TorvexTool.h"

namespace ad {
namespace {

std::optional<int> findInt(const Json& object, const char* name) {
    const Json& value = jsonAt(object, name);
    return value.is_null() ? std::nullopt : std::optional(jsonInt(value));
}

}  // namespace

AdCheckChain::AdCheckChain(AdShowType showType, const Json& ctrl, int showGap)
    : minLevel_(findInt(ctrl, "level")), minDay_(findInt(ctrl, "d")) {
    constexpr int64_t msPerSecond = 1000;
    if (showType == AdShowType::interstitial)
        minGapMs_ = findInt(ctrl, "msg").value_or(showGap) * msPerSecond;
}

bool AdCheckChain::check() const {
    if (minLevel_ && TorvexFile::getInstance()->getMaxLevel() < *minLevel_)
        return false;
    if (minDay_ && TorvexTool::getInstance()->getIntervalDayForFirstLaunch() < *minDay_)
        return false;
    const int64_t lastShow = AdGlobalData::getInstance()->getLastInterstitialAdShowTime();
    return !minGapMs_ || engine::wallMilliseconds() - lastShow >= *minGapMs_;
}

}  // namespace ad
