#pragma once

#include "host/Options.h"

/// Plays back the taps given on the command line and reports when screenshots are due.
class Script {
public:
    explicit Script(const Options& options) : options_(options) {}

    /// Posts the taps that fall between the last call and `seconds`.
    void advance(float seconds);
    /// Returns the file names of the screenshots that are due between the last call and `seconds`.
    std::vector<std::string> takeShots(float seconds);
    /// Returns the time at which the game should exit. In a window, 0 means never.
    float endsAfter() const;

private:
    const Options& options_;
    float tapsPlayedUntil_ = -1;
    float shotsTakenUntil_ = -1;
};
