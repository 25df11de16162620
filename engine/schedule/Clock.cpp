/*
 * Reads the system's clocks and lets an installed clock stand in for them. The free functions for
 * wall time go through Clock::current(), whereas processor time is read directly and ignores the
 * installed clock.
 */
#include "engine/schedule/Clock.h"

#include <ctime>

namespace engine {
namespace {

int64_t microseconds(clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return int64_t(time.tv_sec) * 1000000 + time.tv_nsec / 1000;
}

class SystemClock : public Clock {
public:
    int64_t wallMilliseconds() override { return microseconds(CLOCK_REALTIME) / 1000; }
    // CLOCK_BOOTTIME, unlike CLOCK_MONOTONIC, also counts the time spent suspended.
    int64_t steadyMicroseconds() override { return microseconds(CLOCK_BOOTTIME); }
    int utcOffsetSeconds(int64_t wallSeconds) override {
        const time_t time = wallSeconds;
        tm local{};
        return localtime_r(&time, &local) ? static_cast<int>(local.tm_gmtoff) : 0;
    }
};

Clock* installed = nullptr;

}  // namespace

Clock& Clock::current() {
    static SystemClock* const system = new SystemClock();
    return installed ? *installed : *system;
}

void Clock::install(Clock* clock) {
    installed = clock;
}

double wallSeconds() {
    return static_cast<double>(wallMilliseconds()) / 1000;
}

int64_t wallMilliseconds() {
    return Clock::current().wallMilliseconds();
}

int64_t wallTime() {
    const int64_t milliseconds = wallMilliseconds();
    // Division truncates toward zero, so a negative remainder takes off one more: -1500 gives -1 -
    // 1 = -2, while -2000 stays at -2.
    return milliseconds / 1000 - (milliseconds % 1000 < 0);
}

int64_t processorMicroseconds() {
    return microseconds(CLOCK_PROCESS_CPUTIME_ID);
}

}  // namespace engine
