#pragma once

#include <cstdint>

#include "engine/schedule/Clock.h"

/// Days in UTC, which are numbered from the first of January 1970. All times are in seconds since then. Any
/// thread may use these.

inline constexpr int64_t secondsPerDay = 86400;

/// Returns the number of the day on which `time` is, or of today.
inline int utcDay(int64_t time = engine::wallTime()) {
    return static_cast<int>(time / secondsPerDay);
}

/// Returns when today began.
inline int64_t utcMidnight() {
    return utcDay() * secondsPerDay;
}
