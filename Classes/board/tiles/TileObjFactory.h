#pragma once

#include <cstdint>

#include "Classes/board/tiles/TileObj.h"

/// Creates tile objects and puts them on the board, whose layers own them. `kind` is a bit of the tile map:
/// TILE_PAPER, TILE_LOCK, TILE_CURTAIN_TOP, TILE_CURTAIN or TILE_PUZZLE. Any other kind gives null.
class TileObjFactory {
public:
    static TileObj* creatTileObj(const Cell& cell, uint32_t kind, int data);
    /// The object is invisible until its playInAni().
    static TileObj* creatTileObjWithFadeIn(const Cell& cell, uint32_t kind, int data);
};
