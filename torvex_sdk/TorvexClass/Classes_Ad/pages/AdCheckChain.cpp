/*
 * Turns a placement's configuration into a list of conditions and evaluates them on demand. The
 * constructor pairs each configured threshold with one of the test functions above it, and the
 * game can append its own tests. A query walks the list in order and stops at the first failure,
 * so player progress and the clock are read afresh each time.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/pages/AdCheckChain.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdint>

#include "engine/schedule/Clock.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdGlobalData.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace ad {
namespace {

bool hasReachedLevel(int level) {
    return TorvexFile::getInstance()->getMaxLevel() >= level;
}

/// Day 1 is that of the first launch.
bool hasReachedDay(int day) {
    return TorvexTool::getInstance()->getIntervalDayForFirstLaunch() >= day;
}

bool hasSeenNoInterstitialFor(int seconds) {
    constexpr int64_t msPerSecond = 1000;
    const int64_t lastShow = AdGlobalData::getInstance()->getLastInterstitialAdShowTime();
    // The 64-bit factor widens the product, so a long gap cannot overflow int: 30 seconds become
    // 30000 ms.
    return engine::wallMilliseconds() - lastShow >= seconds * msPerSecond;
}

}  // namespace

AdCheckChain::AdCheckChain(AdShowType showType, const Json& ctrl, int showGap) {
    const auto add = [this](const char* key, int least, bool (*holds)(int)) {
        // The threshold and function are captured by value because the condition outlives this
        // constructor.
        addChecker([=] { return holds(least); }, fmt::format("\"{}\": {}", key, least));
    };
    const auto isSet = [&ctrl](const char* key) { return !jsonAt(ctrl, key).is_null(); };
    if (isSet("level"))
        add("level", jsonInt(ctrl, "level"), hasReachedLevel);
    if (isSet("d"))
        add("d", jsonInt(ctrl, "d"), hasReachedDay);
    if (showType != AdShowType::interstitial)
        return;
    // The placement's own gap replaces the general one, even if it is shorter.
    if (isSet("msg"))
        add("msg", jsonInt(ctrl, "msg"), hasSeenNoInterstitialFor);
    else
        add("showGap", showGap, hasSeenNoInterstitialFor);
}

AdCheckChain& AdCheckChain::addChecker(const AdChecker& checker, const std::string& name) {
    if (checker)
        conditions_.push_back({checker, name});
    return *this;
}

const std::string* AdCheckChain::findUnmet() const {
    const auto unmet = std::find_if(conditions_.begin(), conditions_.end(),
                                    [](const Condition& condition) { return !condition.holds(); });
    // The pointer leads into conditions_, so use it before adding another condition.
    return unmet != conditions_.end() ? &unmet->name : nullptr;
}

}  // namespace ad
