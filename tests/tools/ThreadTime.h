#pragma once

#include <time.h>

/// Returns the processor time that this thread has used, in milliseconds. What else the machine does hardly
/// changes it.
inline double getThreadMilliseconds() {
    timespec time = {};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}
