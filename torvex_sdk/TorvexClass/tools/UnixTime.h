#pragma once

#include <cstdint>
#include <limits>

#include "engine/schedule/Clock.h"

/// Times in seconds since 1970, and the days in UTC, which are numbered from then. Any thread may use these.

inline constexpr int64_t secondsPerDay = 86400;

/// Returns the current time in the 32 bits that stored and reported times have.
inline int getTime() {
    return static_cast<int>(engine::wallTime());
}

/// Returns the seconds that have passed since `time`. If the device's clock was set back behind it, nobody
/// knows them, and whoever waits for some time to pass must not wait for the clock. The result is then larger
/// than any such time.
inline int64_t secondsSince(int64_t time) {
    const int64_t seconds = engine::wallTime() - time;
    return seconds >= 0 ? seconds : std::numeric_limits<int64_t>::max();
}

/// Returns the seconds since a fixed point, also those in which the phone sleeps. Unlike the times, it does
/// not jump if the device's clock is set.
inline int steadySeconds() {
    return static_cast<int>(engine::Clock::current().steadyMicroseconds() / 1'000'000);
}

/// Returns the number of the day on which `time` is, or of today.
inline int utcDay(int64_t time = engine::wallTime()) {
    return static_cast<int>(time / secondsPerDay);
}

/// Returns when today began.
inline int64_t utcMidnight() {
    return utcDay() * secondsPerDay;
}
