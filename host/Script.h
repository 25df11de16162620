#pragma once

#include "host/Options.h"

/// Plays back the input given on the command line and reports when screenshots are due.
class Script {
public:
    /// Applies the seed, if there is one. Create the script after the launch.
    explicit Script(const Options& options);

    /// Posts the input that falls between the last call and `seconds`.
    void advance(float seconds);
    /// Returns the file names of the screenshots that are due between the last call and `seconds`.
    std::vector<std::string> takeShots(float seconds);
    /// Returns the time at which the game should exit. In a window, 0 means never.
    float endsAfter() const;

private:
    void play(const ScriptedTouch& touch, int finger, float seconds) const;

    const Options& options_;
    float inputPlayedUntil_ = -1;
    float shotsTakenUntil_ = -1;
};
