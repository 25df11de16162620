/*
 * Checks the conversion of dates and times into day numbers, where 1 January 1900 is day 0 and a
 * day changes at local midnight.
 */
#include "torvex_sdk/TorvexClass/statistics/user/DayNumbers.h"

#include <gtest/gtest.h>

#include "tests/tools/FakeClock.h"

namespace gtuser2 {
namespace {

TEST(DayNumbersTest, KnowTheCalendar) {
    EXPECT_EQ(daysInMonth(1900, 2), 28);
    EXPECT_EQ(daysInMonth(2000, 2), 29);
    EXPECT_EQ(daysInMonth(2024, 2), 29);
    // A month outside of the calendar is answered with 30 and not with an error.
    EXPECT_EQ(daysInMonth(2023, 13), 30);
    EXPECT_EQ(daysTo19000101(1900, 1), 0);
    EXPECT_EQ(daysTo19000101(1900, 3), 59);
    EXPECT_EQ(daysTo19000101(1901, 1), 365);
    // 100 years of 365 days, 24 leap days from 1904 to 1996, and 31 + 29 days of 2000 make 36584.
    EXPECT_EQ(daysTo19000101(2000, 3), 36584);
    EXPECT_EQ(daysTo19000101(2024, 1), 45290);
}

TEST(DayNumbersTest, ADayBeginsAtLocalMidnight) {
    struct : FakeClock {
        int utcOffsetSeconds(int64_t /*wallSeconds*/) override { return 3600; }
    } clock;
    constexpr int64_t midnight = 1704063600;  // of 1 January 2024, one hour east of UTC
    EXPECT_EQ(localDayTo19000101(midnight - 1), 45289);
    EXPECT_EQ(localDayTo19000101(midnight), 45290);
    clock.setWallTime(std::chrono::seconds(midnight));
    EXPECT_EQ(todayTo19000101(), 45290);
}

}  // namespace
}  // namespace gtuser2
