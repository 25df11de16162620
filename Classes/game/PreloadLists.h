#pragma once

#include <array>
#include <vector>

/// The sprite sheet textures that the start screen loads while it shows its progress bar.
extern const std::array<const char*, 8> PRELOAD_PLISTS;
/// Sounds that are loaded before a level, once the player is past level 1.
extern const std::array<const char*, 11> PRELOAD_EFFECT;
/// Sounds that are loaded before every level. The loading screen empties the list once it has loaded them for
/// level 1.
extern std::vector<const char*> PRELOAD_EFFECT_1;
