#pragma once

#include "host/Options.h"

/// Plays the game into pictures: without a display, in frames of exactly 1/60 second, as fast as the machine
/// goes.
class OffscreenPlayer {
public:
    /// Plays the options' script to its end. Returns the process's exit code: 1 when there is no driver, the
    /// launch failed or a picture could not be written.
    static int play(const Options& options);
};
