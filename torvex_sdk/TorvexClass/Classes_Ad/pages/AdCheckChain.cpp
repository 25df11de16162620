#include "torvex_sdk/TorvexClass/Classes_Ad/pages/AdCheckChain.h"

#include <algorithm>
#include <cstdint>

#include "engine/schedule/Clock.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdGlobalData.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace ad {

AdCheckChain::AdCheckChain(AdShowType showType, const Json& ctrl, int showGap) {
    if (!jsonAt(ctrl, "level").is_null())
        addChecker(
            [level = jsonInt(ctrl, "level")] { return TorvexFile::getInstance()->getMaxLevel() >= level; });
    // Day 1 is that of the first launch.
    if (!jsonAt(ctrl, "d").is_null())
        addChecker([day = jsonInt(ctrl, "d")] {
            return TorvexTool::getInstance()->getIntervalDayForFirstLaunch() >= day;
        });
    if (showType == AdShowType::interstitial) {
        constexpr int64_t msPerSecond = 1000;
        const int seconds = jsonAt(ctrl, "msg").is_null() ? showGap : jsonInt(ctrl, "msg");
        addChecker([gap = seconds * msPerSecond] {
            const int64_t lastShow = AdGlobalData::getInstance()->getLastInterstitialAdShowTime();
            return engine::wallMilliseconds() - lastShow >= gap;
        });
    }
}

AdCheckChain& AdCheckChain::addChecker(const AdChecker& checker) {
    if (checker)
        checkers_.push_back(checker);
    return *this;
}

bool AdCheckChain::check() const {
    return std::all_of(checkers_.begin(), checkers_.end(),
                       [](const AdChecker& checker) { return checker(); });
}

}  // namespace ad
