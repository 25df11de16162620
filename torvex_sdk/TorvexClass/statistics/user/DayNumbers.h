#pragma once

#include <cstdint>

/// Days are numbered by the Gregorian calendar: day 0 is the first of January 1900.
namespace gtuser2 {

int daysInYear(int year);
/// Returns 30 for a month that does not exist.
int daysInMonth(int year, int month);

/// Returns the number of the first day of a month.
int daysTo19000101(int year, int month);
/// Returns the number of the day that the device's calendar shows at `time`, in seconds since 1970.
int localDayTo19000101(int64_t time);
/// Returns the number of today.
int todayTo19000101();

}  // namespace gtuser2
