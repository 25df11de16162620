#pragma once

#include "tests/tools/MemorySettings.h"

/// Resets PlayerData::getInstance() to a new installation's state, with its progress stored in `settings`.
/// Declare it before the members that read the player's progress when they are constructed.
class FreshProgress {
public:
    FreshProgress();
    /// Stops the countdown to the next life.
    ~FreshProgress();

    /// Makes PlayerData::getInstance() read `settings` again, as the next launch would. The instance keeps
    /// its address, but the level records that it returned before become invalid.
    void restart();

    MemorySettings settings;
};
