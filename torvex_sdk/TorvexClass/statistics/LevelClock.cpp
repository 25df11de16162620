#include "torvex_sdk/TorvexClass/statistics/LevelClock.h"

#include "engine/schedule/Clock.h"

namespace {

constexpr int64_t microseconds = 1'000'000;

/// When the player has left the game, or nothing while it is played.
std::optional<int64_t> pauseStart;
/// How long all earlier pauses were.
int64_t paused = 0;

int64_t now() {
    return engine::Clock::current().steadyMicroseconds();
}

/// Returns for how long the game was played, from a fixed starting point on.
int64_t played() {
    return pauseStart.value_or(now()) - paused;
}

}  // namespace

void LevelClock::pauseAll() {
    if (!pauseStart)
        pauseStart = now();
}

void LevelClock::resumeAll() {
    if (pauseStart)
        paused += now() - *pauseStart;
    pauseStart.reset();
}

void LevelClock::start(int playedSeconds) {
    start_ = played() - playedSeconds * microseconds;
}

int LevelClock::getSeconds() const {
    return start_ ? static_cast<int>((played() - *start_) / microseconds) : 0;
}

int LevelClock::stop() {
    const int seconds = getSeconds();
    start_.reset();
    return seconds;
}
