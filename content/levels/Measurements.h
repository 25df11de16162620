#pragma once

#include <array>
#include <map>
#include <string>

#include "content/levels/LevelText.h"

namespace content {

/// What the bot has found out about a level.
struct Measurement {
    /// Which of the levels that the pattern gives was fit to play. It is 0 for a level that is written out.
    int variant = 0;
    int moves = 0;
    std::array<int, 3> stars{};
    /// The fingerprint of the level as it was measured.
    int fingerprint = 0;
};

using Measurements = std::map<LevelSlot, Measurement>;

/// Star scores are kept in multiples of this.
constexpr int starStep = 1000;
/// The most of these steps that a level's record can store.
constexpr int maxStarSteps = 0xffff / starStep;

/// Returns a number that changes, all but certainly, with any change to the level.
int fingerprintOf(const s_level_cfg& record);

/// These throw an Error if they fail, which for a mistake in the file begins with "FILE:LINE: ".
Measurements readMeasurements(const std::string& file);
void writeMeasurements(const std::string& file, const Measurements& measurements);

}  // namespace content
