/*
 * Answers questions about days and play time for the event conditions, and reads tables with
 * numeric names from JSON. The day functions choose between local and UTC counting by TimeType and
 * take their figures from singletons. isFirstToday builds on getUserDays and isNewDay and is the
 * one function here that stores something.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWEUtils.h"

#include <algorithm>
#include <charconv>
#include <limits>

#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/statistics/GameTimeDataMonitor.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTUser.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace ad::event {

int getUserDays(TimeType type) {
    const TorvexTool* const tool = TorvexTool::getInstance();
    switch (type) {
        case TimeType::LOCAL:
            return tool->getIntervalDayForFirstLaunch();
        case TimeType::UTC_INSTALL:
            return tool->getIntervalDayForInstall();
        case TimeType::UTC:
            break;
    }
    return tool->getIntervalDayForFirstLaunchUTC();
}

bool isNewDay(int today, int lastDay) {
    constexpr int daysPerWeek = 7;
    // With today at 10, a last day of 13 is waited for, while one of 17 is 7 days ahead and counts
    // as new.
    return today > lastDay || lastDay - today >= daysPerWeek;
}

bool isFirstToday(const std::string& key) {
    engine::SettingsStore* const settings = engine::SettingsStore::getInstance();
    const int today = getUserDays(TimeType::UTC);
    // A key without a stored day gives the smallest int, so its first call succeeds. isNewDay then
    // stops at its first comparison and does not reach the subtraction, which would overflow.
    if (!isNewDay(today, settings->getIntegerForKey(key.c_str(), std::numeric_limits<int>::min())))
        return false;
    settings->setIntegerForKey(key.c_str(), today);
    return true;
}

int todayPlaySeconds(TimeType type) {
    return type == TimeType::LOCAL ? gtuser2::GTUser::getInstance()->getTodayGameTime()
                                   : GameTimeDataMonitor::getInstance()->getTodayPlayTimeSecUTC();
}

int todayPlayMinutes(TimeType type) {
    return todayPlaySeconds(type) / 60;
}

// UTC_INSTALL is counted like UTC here.
int totalLogInDays(TimeType type) {
    return GameTimeDataMonitor::getInstance()->getTotalLoginDays(type != TimeType::LOCAL);
}

bool hasPlayTimeRatioOfDay1(const std::map<int, float>& ratios, bool isDay1UTC) {
    const GameTimeDataMonitor* const monitor = GameTimeDataMonitor::getInstance();
    // The record has later days than today if the device's clock was ahead.
    const int today = monitor->getCurDayUTC();
    // Day 1 must have begun in the same count by which its play time is read below.
    if ((isDay1UTC ? today : monitor->getCurDay()) < 1)
        return false;
    const auto day1 = static_cast<float>(monitor->getPlayTimeInDaySec(1, isDay1UTC));
    return std::any_of(ratios.begin(), ratios.end(), [&](const auto& entry) {
        const auto& [day, ratio] = entry;
        // If day 1 had 600 seconds, a ratio of 0.5 asks for at least 300 on the day in question.
        return day <= today && ratio * day1 <= static_cast<float>(monitor->getPlayTimeInDaySec(day, true));
    });
}

std::optional<int> parseNumber(const std::string& text) {
    int number = 0;
    const char* const end = text.data() + text.size();
    const auto [rest, error] = std::from_chars(text.data(), end, number);
    // Both checks are needed: "7a" parses without an error but leaves a rest, while an empty text
    // or a number too large for int gives an error.
    return error == std::errc() && rest == end ? std::optional(number) : std::nullopt;
}

std::map<int, float> _jsonObject2IntFloatMap(const Json& object) {
    std::map<int, float> numbers;
    for (const auto& [name, value] : jsonObject(object)) {
        if (const std::optional<int> number = parseNumber(name))
            numbers[*number] = static_cast<float>(jsonDouble(value));
    }
    return numbers;
}

std::map<int, int> _jsonObject2IntIntMap(const Json& object) {
    std::map<int, int> numbers;
    for (const auto& [name, value] : jsonObject(object)) {
        if (const std::optional<int> number = parseNumber(name))
            numbers[*number] = jsonInt(value);
    }
    return numbers;
}

}  // namespace ad::event
