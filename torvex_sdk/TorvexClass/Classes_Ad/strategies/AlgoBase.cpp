/*
 * Holds what the pricing algorithms share. A subclass gets its model inputs from describe and, if
 * it cannot compute levels, returns those of reportError. The index functions keep no state: they
 * lead a run from the middle of its levels upwards after a success and downwards after a failure.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/AlgoBase.h"

#include <algorithm>
#include <numeric>

#include <fmt/format.h>

#include "engine/app/MainThread.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/StrategyConfigUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTUser.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"

namespace ad {

AlgoBase::AlgoBase(AdShowType showType, const std::string& poolName)
    : showType_(showType), poolName_(poolName) {}

int AlgoBase::getNextIndexWithSuccess(int position, int count) {
    // With 7 levels a run starts at 3, and successes lead to 5, to 6 and to the end. Below the
    // middle it climbs by one and ends after 2, because 3 was tried at the start.
    const int half = count / 2;
    if (position + 1 == half || (position > half && position == count - 1))
        return -1;
    return std::min(position < half ? position + 1 : position + 2, count - 1);
}

int AlgoBase::getNextIndexWithFailure(int position, int count) {
    // Unlike a success, a failure never ends the run.
    const int half = count / 2;
    // With 7 levels, failures lead from 6 to 5, 4 and 0, or from 3 to 1 and 0. A failure at 0
    // gives 0 again.
    return std::max(position <= half ? position - 2 : position == half + 1 ? 0 : position - 1, 0);
}

void AlgoBase::_genValidResult(std::vector<int>& floors, int lowest, int highest) {
    if (highest - lowest < static_cast<int>(floors.size())) {
        floors.resize(highest - lowest + 1);
        std::iota(floors.begin(), floors.end(), lowest);
        return;
    }
    // Raises each level that isn't above the one before it, so {3, 3, 9} becomes {3, 4, 9}.
    for (size_t i = 1; i < floors.size(); i++)
        floors[i] = std::max(floors[i], floors[i - 1] + 1);
    if (floors.back() <= highest)
        return;
    // The first pass may have pushed the end out of the range, so this one pushes back from the
    // top. With 9 as the highest, {8, 9, 9} became {8, 9, 10} and is now {7, 8, 9}. The range has
    // more levels than the list, so this cannot push a level below the lowest.
    floors.back() = highest;
    for (size_t i = floors.size() - 1; i > 0; i--)
        floors[i - 1] = std::min(floors[i - 1], floors[i] - 1);
}

std::vector<int> AlgoBase::reportError(const char* event, const std::string& error, float price) const {
    // The lambda has its own copies of the text and the members, as it may run after this object
    // is gone. Of `event` it copies only the pointer, so callers must pass a string that lives on,
    // such as a literal.
    engine::performOnMainThread([=, pool = poolName_, showType = static_cast<int>(showType_)] {
        using orvAnalytics::OrvGoogleAnalytics;
        OrvGoogleAnalytics::getInstance()->_onOrvANACustomEvent(
            event, OrvGoogleAnalytics::StringProperties{
                       {"error", error},
                       {"platform", pool},
                       {"ad_showtype", std::to_string(showType)},
                       {"country", AdWorthUtils::getInstance()->getCountry()},
                       {"input_price", fmt::format("{:g}", price)},
                       {"user_group", std::to_string(gtuser2::GTUser::getInstance()->getUserGroup())}});
    });
    // getPreloadFloors returns this list as its own result, so it must be ascending.
    return {4, 6, 8, 10, 15, 21, 27};
}

std::array<float, 11> AlgoBase::describe(const FloorInput& input) {
    const int64_t daysSinceFirstLaunch =
        (TorvexTool::getInstance()->getCurTimeSec() - TorvexFile::getInstance()->getFirstLaunchSec()) /
        secondsPerDay;
    // Without failures the success rate below is 1, which also avoids dividing zero by zero for a
    // new pool. 3 successes and 1 failure give 0.75.
    const auto results = static_cast<float>(input.successes + input.failures);
    return {0,
            static_cast<float>(daysSinceFirstLaunch),
            static_cast<float>(StrategyConfigUtils::_sessionNum),
            static_cast<float>(input.runsThisSession),
            static_cast<float>(input.preloads),
            static_cast<float>(input.successes),
            static_cast<float>(input.failures),
            static_cast<float>(input.maxSuccessIndex),
            static_cast<float>(input.lastMaxFilled),
            input.failures == 0 ? 1 : static_cast<float>(input.successes) / results,
            0};
}

}  // namespace ad
