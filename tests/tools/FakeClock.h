#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>

#include "engine/schedule/Clock.h"

/// Replaces the engine's clock for its lifetime. Time passes only when the test advances it, not when frames
/// are stepped. The time zone is UTC. Any thread may read the time.
class FakeClock : public engine::Clock {
public:
    /// The wall time at which every FakeClock starts: noon of 15 November 2023.
    static constexpr std::chrono::seconds start{1700049600};

    FakeClock();
    /// Restores the clock that was in use before.
    ~FakeClock() override;

    /// Advances both the wall clock and the steady clock.
    void advance(std::chrono::microseconds time);
    /// Sets the wall clock to a time since 1970, as a player does in the phone's settings. The steady clock
    /// is not affected.
    void setWallTime(std::chrono::microseconds time);

    int64_t wallMilliseconds() override;
    int64_t steadyMicroseconds() override;
    int utcOffsetSeconds(int64_t wallSeconds) override;

private:
    engine::Clock& previous_ = current();
    std::atomic<int64_t> wallMicroseconds_ = std::chrono::microseconds(start).count();
    std::atomic<int64_t> steadyMicroseconds_ = std::chrono::microseconds(std::chrono::hours(1)).count();
};
