/*
 * Numbers days from the start of 1900, so that dates can be compared and subtracted as plain
 * integers. Months are numbered by adding up the lengths of the years and months before them, and
 * times by adding their local days since 1970 to the number of that year's first day.
 */
#include "torvex_sdk/TorvexClass/statistics/user/DayNumbers.h"

#include <chrono>

#include "engine/schedule/Clock.h"

namespace gtuser2 {

int daysInYear(int year) {
    return std::chrono::year(year).is_leap() ? 366 : 365;
}

int daysInMonth(int year, int month) {
    switch (month) {
        case 2:
            // Gives 365 - 337 = 28 or 366 - 337 = 29.
            return daysInYear(year) - 337;
        case 1:
        case 3:
        case 5:
        case 7:
        case 8:
        case 10:
        case 12:
            return 31;
        default:
            return 30;
    }
}

int daysTo19000101(int year, int month) {
    int days = 0;
    for (int earlier = 1900; earlier < year; earlier++)
        days += daysInYear(earlier);
    for (int earlier = 1; earlier < month; earlier++)
        days += daysInMonth(year, earlier);
    return days;
}

int localDayTo19000101(int64_t time) {
    // This is 70 * 365 + 17 leap days = 25567, computed once.
    static const int firstOf1970 = daysTo19000101(1970, 1);
    const std::chrono::seconds localTime(time + engine::Clock::current().utcOffsetSeconds(time));
    // Rounds down, so that a local time one second before 1970 falls on day 25566 and not on
    // 25567.
    return firstOf1970 + static_cast<int>(std::chrono::floor<std::chrono::days>(localTime).count());
}

int todayTo19000101() {
    return localDayTo19000101(engine::wallTime());
}

}  // namespace gtuser2
