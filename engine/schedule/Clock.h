#pragma once

#include <cstdint>

namespace engine {

/// The process's source of time. It is replaceable so that tests can set the time.
class Clock {
public:
    virtual ~Clock() = default;

    /// Returns the milliseconds since 1970-01-01 UTC.
    virtual int64_t wallMilliseconds() = 0;
    /// Returns the microseconds since a fixed starting point. The result never decreases, and goes on while
    /// the phone sleeps.
    virtual int64_t steadyMicroseconds() = 0;
    /// Returns the local time zone's offset at the given time, in seconds east of UTC.
    virtual int utcOffsetSeconds(int64_t wallSeconds) = 0;

    /// Returns the installed clock, or the system clock if none is installed.
    static Clock& current();
    /// Installs `clock` without taking ownership; it must stay alive while installed. Passing null restores
    /// the system clock.
    static void install(Clock* clock);
};

/// Return the wall time in fractional seconds, in milliseconds, and in whole seconds (like C's time()).
double wallSeconds();
int64_t wallMilliseconds();
int64_t wallTime();

/// Returns the CPU time that the process has used, in microseconds.
int64_t processorMicroseconds();

}  // namespace engine
