#pragma once

#include "Classes/board/BoardGeometry.h"
#include "Classes/pieces/CandyType.h"
#include "engine/scene/Node.h"

/// Puts the special piece that a large group leaves on the board, and reveals it once the group's pieces have
/// flown into it.
class EfxCandyMerge : public engine::Node {
public:
    /// Adds the effect to the level screen. `cell` must be held and have no piece; the effect releases it and
    /// removes itself after 0.35 s.
    void start(const Cell& cell, CANDY_TYPE type, CANDY_COLOR color);
};
