#pragma once

#include <cstdint>

#include "engine/schedule/Clock.h"

/// Times in seconds since 1970, and the days in UTC, which are numbered from then. Any thread may use these.

inline constexpr int64_t secondsPerDay = 86400;

/// Returns the current time in the 32 bits that stored and reported times have.
inline int getTime() {
    return static_cast<int>(engine::wallTime());
}

/// Returns the number of the day on which `time` is, or of today.
inline int utcDay(int64_t time = engine::wallTime()) {
    return static_cast<int>(time / secondsPerDay);
}

/// Returns when today began.
inline int64_t utcMidnight() {
    return utcDay() * secondsPerDay;
}
