#pragma once

#include <cstdint>
#include <optional>

/// Measures for how long a level is played, without the time that the player spends outside of the game. It
/// makes no difference if the device's clock is set meanwhile. Main thread only.
class LevelClock {
public:
    /// Must be called when the player leaves the game and returns. All of these clocks stand still in
    /// between.
    static void pauseAll();
    static void resumeAll();

    /// Starts anew, as if `playedSeconds` had passed already.
    void start(int playedSeconds = 0);
    /// Returns the whole seconds since the start, or 0 if the clock is not running.
    int getSeconds() const;
    /// Does the same, and ends the measurement.
    int stop();

private:
    std::optional<int64_t> start_;  ///< in microseconds of play since the launch
};
