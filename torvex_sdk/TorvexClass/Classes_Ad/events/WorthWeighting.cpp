/*
 * Scales and limits the worth that is counted for a key. Each mode name stands for a function that
 * picks one number from a table, mostly by the player's days, play time or ad statistics. The
 * tables are created first and then attached to keys with a mode; _weightTheWorth() later
 * multiplies the worth by what each attached mode returns. _rangeByTotalSentWorth() is a separate
 * step that uses just the key's range, and neither calls the other.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/events/WorthWeighting.h"

#include <algorithm>
#include <iterator>
#include <string_view>

#include "torvex_sdk/TorvexClass/AdSource/AdSourceUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventDataUtils.h"
#include "torvex_sdk/TorvexClass/statistics/GameTimeDataMonitor.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace ad::event {

using Weights = WorthWeighting::Weights;

struct WorthWeightMode {
    std::string_view name;  ///< in the configuration
    /// Returns the player's weight for a key whose days are counted in the given way.
    float (*weight)(const Weights& weights, TimeType type);
};

namespace {

using Table = std::map<int, float>;

/// Returns the entry with the greatest number up to `position`, or 1 if there is none.
float stepAt(const Table& table, int position) {
    // With the entries 1: 0.5 and 7: 2, position 0 gives 1, position 5 gives 0.5, and 7 or more
    // gives 2. upper_bound() finds the first entry beyond the position, so the one before it is
    // the one that holds.
    const auto next = table.upper_bound(position);
    return next != table.begin() ? std::prev(next)->second : 1;
}

float loginDay(const Weights& weights, TimeType type) {
    const Table& table = weights.byNumber;
    const int day = getUserDays(type);
    // The table ends with its last entry: with a last entry for day 7, day 8 has weight 1 again.
    // In loginDayMax() that entry holds for all later days. The check for an empty table must come
    // first, since rbegin() has nothing to point to there.
    return !table.empty() && day <= table.rbegin()->first ? stepAt(table, day) : 1;
}

float loginDayMax(const Weights& weights, TimeType type) {
    return stepAt(weights.byNumber, getUserDays(type));
}

float dayTime(const Weights& weights, TimeType type) {
    return stepAt(weights.byNumber, todayPlayMinutes(type));
}

float dayTimeExceptDay0(const Weights& weights, TimeType type) {
    constexpr int shortDaySeconds = 1800;
    // Days count from 0. A first day with less than half an hour of play has weight 0.5 whatever
    // the table says; from 1800 seconds on the table decides.
    const bool shortFirstDay = getUserDays(type) == 0 && todayPlaySeconds(type) < shortDaySeconds;
    return shortFirstDay ? 0.5f : dayTime(weights, type);
}

// The ranks compare yesterday's play time with that of the days before. They need a week of days, four of
// them with some play.
constexpr int firstRankedDay = 7;
constexpr int minActiveDays = 4;

bool isRanked(int day, TimeType type) {
    return day >= firstRankedDay &&
           GameTimeDataMonitor::getInstance()->getActiveLoginDays(type != TimeType::LOCAL) >= minActiveDays;
}

/// Returns whole percent.
int rankOfYesterday(TimeType type) {
    // The cast cuts off the fraction, so 49.9 looks up entry 49.
    return static_cast<int>(
        GameTimeDataMonitor::getInstance()->getRankPercentForLastDay(type != TimeType::LOCAL));
}

template <int endDay>
float dayTimeRank8_n(const Weights& weights, TimeType type) {
    const int day = getUserDays(type);
    // endDay itself is excluded. With 14, the table is used on days 7 to 13, which are the eighth
    // to the fourteenth day when counting from 1. On other days, or with too little play, the
    // weight is 1.
    return day < endDay && isRanked(day, type) ? stepAt(weights.byNumber, rankOfYesterday(type)) : 1;
}

float dayTimeRank1_60(const Weights& weights, TimeType type) {
    // From the second week on, the table's entries above 100 hold.
    constexpr int secondWeek = 14;
    constexpr int secondWeekOffset = 101;
    const int day = getUserDays(type);
    if (!isRanked(day, type))
        return 0.2f;
    // One table holds both periods. A rank of 30 looks up 30 on day 10 but 131 on day 14. The
    // offset is 101 and not 100, so that rank 0 of the later period gives 101 and does not meet
    // rank 100 of the earlier one.
    return stepAt(weights.byNumber, rankOfYesterday(type) + (day < secondWeek ? 0 : secondWeekOffset));
}

/// The table has no weights but parts of day 1's play time. The weight is 1 or 0.
float playTimeRatioOfDay1(const Weights& weights, TimeType) {
    return hasPlayTimeRatioOfDay1(weights.byNumber, true) ? 1 : 0;
}

float totalLoginDay(const Weights& weights, TimeType type) {
    // Unlike stepAt(), this needs an entry for exactly this number of days. An entry for 3 does
    // not hold on day 4.
    const auto found = weights.byNumber.find(totalLogInDays(type));
    return found != weights.byNumber.end() ? found->second : 1;
}

float subChannelWeight(const Weights& weights, TimeType) {
    const std::string subChannel = adsource::AdSourceUtils::getInstance()->getCurrentSubChannelFrom();
    // The first pattern that matches decides, in the order in which the constructor has read them.
    for (const auto& [pattern, weight] : weights.byPattern) {
        if (pattern.matches(subChannel))
            return weight;
    }
    return 1;
}

float interShowRate(const Weights& weights, TimeType) {
    const float rate = AdWorthEventDataUtils::getInstance()->getInterShowRate();
    // A negative rate counts as neutral and gives 1, while a rate of exactly 0 gives 0. Otherwise
    // the rate is looked up in percent: 0.5 becomes position 49, so an entry for 50 is not reached
    // yet.
    if (rate <= 0)
        return rate < 0 ? 1 : 0;
    // Unlike in the other tables, an entry does not hold for its own number yet.
    return stepAt(weights.byNumber, static_cast<int>(rate * 100) - 1);
}

float interShowRateSquare(const Weights&, TimeType) {
    const double rate = std::max(0.0f, AdWorthEventDataUtils::getInstance()->getInterShowRate());
    // The table plays no part here. A rate of 0.4 gives 0.5 squared, which is 0.25; a negative one
    // counts as 0 and gives 0.01, and from about 0.9 on the weight stays at 1.
    const double raised = std::min(rate + 0.1, 1.0);
    return static_cast<float>(raised * raised);
}

template <int minutes>
float daysOverMinutes(const Weights& weights, TimeType) {
    return stepAt(weights.byNumber, GameTimeDataMonitor::getInstance()->getDaysOverMinutes(minutes, false));
}

float todayLoginCount(const Weights& weights, TimeType) {
    return stepAt(weights.byNumber, AdWorthEventDataUtils::getInstance()->getTodayLoginCount());
}

// Weight types keep pointers to these entries. That works because the array lives as long as the
// program, so copying or clearing a WorthWeighting does not affect them.
constexpr WorthWeightMode modes[] = {
    {"loginDay", loginDay},
    {"loginDayMax", loginDayMax},
    {"dayTime", dayTime},
    {"dayTimeMax", dayTime},
    {"dayTimeExcDay0", dayTimeExceptDay0},
    {"dayTimeRank8_14", dayTimeRank8_n<14>},
    {"dayTimeRank8_30", dayTimeRank8_n<30>},
    {"dayTimeRank1_60", dayTimeRank1_60},
    {"playTimeRatioOfDay1", playTimeRatioOfDay1},
    {"totalLoginDay", totalLoginDay},
    {"todayLoginCount", todayLoginCount},
    {"subChannelWeight", subChannelWeight},
    {"interShowRate", interShowRate},
    {"interShowRateSquare", interShowRateSquare},
    // Despite its name, this one asks for an hour.
    {"days50Min", daysOverMinutes<60>},
    {"days50Min_right50", daysOverMinutes<50>},
    {"days40Min", daysOverMinutes<40>},
    {"days30Min", daysOverMinutes<30>},
};

}  // namespace

// Each member is read as a number and as a pattern, because the mode that will use the table is
// not known yet.
WorthWeighting::Weights::Weights(const Json& params) : byNumber(_jsonObject2IntFloatMap(params)) {
    for (const auto& [name, value] : jsonObject(params))
        byPattern.emplace_back(AWETextPattern(name), static_cast<float>(jsonDouble(value)));
}

void WorthWeighting::createWorthRightType(const std::string& name, const Json& params) {
    // Must come before addWeightKey() for the same name. That call creates an empty table if there
    // is none, and try_emplace() would then leave the empty one in place.
    types_.try_emplace(name, WeightType{Weights(params), {}});
}

bool WorthWeighting::addWeightKey(int key, const std::string& weightName, const std::string& modeName) {
    const auto* const mode =
        std::find_if(std::begin(modes), std::end(modes),
                     [&](const WorthWeightMode& candidate) { return candidate.name == modeName; });
    // This is checked before types_ is touched, as the operator below would create a table even
    // for an unknown mode.
    if (mode == std::end(modes))
        return false;
    // A second mode for the same key and table replaces the first. A key may be attached to
    // several tables, though.
    types_[weightName].keys[key] = mode;
    return true;
}

float WorthWeighting::_weightTheWorth(int key, float worth) const {
    const auto timeType = timeTypes_.find(key);
    const TimeType type = timeType != timeTypes_.end() ? timeType->second : TimeType::UTC;
    // The weights multiply: a worth of 10 with weights 0.5 and 1.2 becomes 6. A key without tables
    // keeps its worth, and a single weight of 0 cancels it.
    for (const auto& [name, weightType] : types_) {
        if (const auto mode = weightType.keys.find(key); mode != weightType.keys.end())
            worth *= mode->second->weight(weightType.weights, type);
    }
    return worth;
}

float WorthWeighting::_rangeByTotalSentWorth(int key, float increment, float before, float after) const {
    const auto range = ranges_.find(key);
    if (range == ranges_.end())
        return increment;
    // The range is in dollars, the totals in thousandths. The examples below use a range of 1 to 5
    // dollars, so 1000 to 5000.
    const float lower = range->second.lower * 1000;
    const float upper = range->second.upper * 1000;
    if (after < lower)
        return 0;
    // The total has just reached the range, so what was held back earlier counts now too: from 800
    // to 1200, the result is 1200 and not 400. A jump beyond the upper end counts 5000.
    if (before < lower)
        return std::max(0.0f, std::min(upper, after));
    // On leaving the range, only the part up to its end counts: from 4800 to 5300, that is 200.
    // Once the total is beyond it, the difference is negative and becomes 0.
    return std::max(0.0f, upper < after ? upper - before : increment);
}

}  // namespace ad::event
