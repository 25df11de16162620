#pragma once

#include "tests/tools/MemorySettings.h"

/// Makes PlayerData::getInstance() the player of a new installation, whose progress is stored in `settings`.
/// Declare it before the members that read the player's progress when they are constructed.
class FreshProgress {
public:
    FreshProgress();
    /// Stops the countdown to the next life.
    ~FreshProgress();

    /// Makes PlayerData::getInstance() read `settings` again, as the next start of the program would. The
    /// player keeps its address, but the level records that it returned before become invalid.
    void restart();

    MemorySettings settings;
};
