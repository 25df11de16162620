#pragma once

#include "Classes/board/BoardGeometry.h"
#include "engine/scene/Node.h"

enum TILE_TYPE : int {
    TILE_TYPE_PAPER = 1,
    TILE_TYPE_LOCK = 2,
    TILE_TYPE_CURTAIN = 4,
    TILE_TYPE_PUZZLE = 5,
};

/// Something that lies on a cell's tile and takes the hits that reach the tile. It adds itself to one of the
/// board's layers, which owns it, and removes itself when it is used up.
class TileObj : public engine::Node {
public:
    /// Places the object on the board. The meaning of `data` depends on the type.
    virtual void objInit(const Cell& cell, int data, TILE_TYPE type);

    const Cell& getLogicPos() const { return cell_; }
    TILE_TYPE getType() const { return type_; }

private:
    Cell cell_;
    TILE_TYPE type_ = TILE_TYPE_PAPER;
};
