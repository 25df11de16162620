#pragma once

#include "host/Options.h"

/// Plays the taps of the command line and says when pictures are due.
class Script {
public:
    explicit Script(const Options& options) : options_(options) {}

    /// Posts the taps that fall between the last call and `seconds`.
    void advance(float seconds);
    /// The files of the pictures that fall between the last call and `seconds`.
    std::vector<std::string> takeShots(float seconds);
    /// When the game should end by itself, or 0 for never.
    float endsAfter() const;

private:
    const Options& options_;
    float tapsPlayedUntil_ = -1;
    float shotsTakenUntil_ = -1;
};
