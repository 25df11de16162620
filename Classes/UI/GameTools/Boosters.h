#pragma once

#include <span>

#include "Classes/game/PieceTables.h"

namespace engine {
class Node;
}

// What the screens that give away boosters have in common.

/// Returns a random one of the gifts, with a random count from its minimum to its maximum.
s_boost_cfg drawBoosterGift(std::span<const s_boost_cfg> gifts);

/// Adds the icon of a booster type to `parent` and returns it. Returns null if `parent` is null or there is
/// no such type.
engine::Node* addBoosterIcon(engine::Node* parent, int type);
