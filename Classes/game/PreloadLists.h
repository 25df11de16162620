#pragma once

#include <array>

/// Pictures that the start screen loads behind its progress bar.
extern const std::array<const char*, 8> PRELOAD_PLISTS;
/// Sounds that are loaded before a level, once the player is past level 1.
extern const std::array<const char*, 11> PRELOAD_EFFECT;
/// Sounds that are loaded before every level.
extern const std::array<const char*, 6> PRELOAD_EFFECT_1;
