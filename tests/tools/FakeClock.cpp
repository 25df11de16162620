/*
 * Keeps wall time and steady time in two separate counters of microseconds, so setting the wall
 * clock back never turns the steady one back.
 */
#include "tests/tools/FakeClock.h"

FakeClock::FakeClock() {
    // The member initialiser has already stored the clock that this replaces.
    install(this);
}

FakeClock::~FakeClock() {
    install(&previous_);
}

void FakeClock::advance(std::chrono::microseconds time) {
    wallMicroseconds_ += time.count();
    steadyMicroseconds_ += time.count();
}

void FakeClock::setWallTime(std::chrono::microseconds time) {
    wallMicroseconds_ = time.count();
}

int64_t FakeClock::wallMilliseconds() {
    return wallMicroseconds_ / 1000;
}

int64_t FakeClock::steadyMicroseconds() {
    return steadyMicroseconds_;
}

int FakeClock::utcOffsetSeconds(int64_t) {
    return 0;
}
