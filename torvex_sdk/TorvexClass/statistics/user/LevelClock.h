#pragma once

#include <cstdint>
#include <optional>

#include "engine/schedule/Clock.h"

namespace gtuser2 {

/// Measures for how long a level is played, without the time that the player spends outside of the game.
class LevelClock {
public:
    void start() {
        *this = {};
        start_ = engine::wallMilliseconds();
    }
    void pause() { pauseStart_ = engine::wallMilliseconds(); }
    void resume() {
        if (pauseStart_)
            paused_ += engine::wallMilliseconds() - *pauseStart_;
        pauseStart_.reset();
    }
    /// Returns the whole seconds since the start, or 0 if the clock was not started. A pause that has not
    /// ended counts as played.
    int stop() {
        const int64_t played = start_ ? engine::wallMilliseconds() - *start_ - paused_ : 0;
        *this = {};
        return static_cast<int>(played / 1000);
    }

private:
    // All are in milliseconds.
    std::optional<int64_t> start_;
    std::optional<int64_t> pauseStart_;
    int64_t paused_ = 0;
};

}  // namespace gtuser2
