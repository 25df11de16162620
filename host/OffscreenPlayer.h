#pragma once

#include "host/Options.h"

/// Runs the game without a display and saves screenshots. Each frame advances the game by exactly 1/60
/// second, waits for what the game is loading, and otherwise runs as fast as possible.
class OffscreenPlayer {
public:
    /// Runs the script in `options` to its end. Returns the process's exit code, which is 1 if there is no GL
    /// driver, the launch fails or a screenshot cannot be written.
    static int play(const Options& options);
};
