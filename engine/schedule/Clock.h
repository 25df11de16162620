#pragma once

#include <cstdint>

namespace engine {

/// The clocks of the process behind one replaceable source, so that tests can set the time.
class Clock {
public:
    virtual ~Clock() = default;

    /// Milliseconds since 1970-01-01 UTC.
    virtual int64_t wallMilliseconds() = 0;
    /// Microseconds from a fixed start; never runs backwards.
    virtual int64_t steadyMicroseconds() = 0;
    /// Seconds east of UTC at that moment.
    virtual int utcOffsetSeconds(int64_t wallSeconds) = 0;

    /// The clock in use. The system's own unless one was installed.
    static Clock& current();
    /// Installs `clock`, which must outlive its use; null restores the system's.
    static void install(Clock* clock);
};

/// Wall time as seconds with fraction, as milliseconds, and as whole seconds (what C's time() answers).
double wallSeconds();
int64_t wallMilliseconds();
int64_t wallTime();

/// Processor time that the process has used, in microseconds.
int64_t processorMicroseconds();

}  // namespace engine
