#pragma once

#include "Classes/board/BoardGeometry.h"
#include "engine/scene/Node.h"

namespace engine {
class FiniteTimeAction;
}

class GameCandy;

enum TILE_TYPE : int {
    TILE_TYPE_PAPER = 1,
    TILE_TYPE_LOCK = 2,
    TILE_TYPE_CURTAIN = 4,
    TILE_TYPE_PUZZLE = 5,
};

/// Something that lies on a cell's tile and takes the hits that reach the tile. TileObjFactory creates it. It
/// adds itself to one of the board's layers, and removes itself some time after it is used up.
class TileObj : public engine::Node {
public:
    /// Call this before objInit(). An object that fades in is invisible until playInAni().
    void setFadeIn(bool fadeIn) { fadeIn_ = fadeIn; }
    /// Places the object on the board. The meaning of `data` depends on the type.
    void objInit(const Cell& cell, int data, TILE_TYPE type);

    const Cell& getLogicPos() const { return cell_; }
    TILE_TYPE getType() const { return type_; }

    /// Tells the object whether the caller of the next hit releases the cell afterwards.
    void setIgnoreChangState(bool ignore) { ignoreChangeState_ = ignore; }
    /// Takes a hit, and returns whether that has used the object up.
    virtual bool beat() { return false; }
    /// Returns what a hit adds to the score of the piece that passes it on.
    virtual int getBeatScore() const { return 0; }

    /// Shows or hides the cell's piece, if it has one.
    void setCandyVisible(bool visible) const;

    /// These fade the object in or out, after `delay` seconds.
    void playInAni(float delay);
    virtual void playOutAni(float delay);

    /// Returns the action, owned by the release pool, with which the things on a tile fade to `opacity`.
    static engine::FiniteTimeAction* createFade(float delay, uint8_t opacity);

protected:
    /// Builds the look and adds the object to its layer. The cell and the position are set by then.
    virtual void initUI(int data) = 0;

    /// Returns the drawing order just above the cell's piece.
    int getCoverZOrder() const;
    /// Returns the cell's piece, or null.
    GameCandy* getCandy() const;

    /// Holds the cell if it is at rest. A cell that is moving, or that someone else holds, is left alone.
    void holdCell();
    /// Ends the hold of holdCell(), if it took one.
    void releaseCell();
    /// Takes this object's share of the tile's lock away.
    void unlockTile() const;

    bool ignoreChangeState_ = false;

private:
    Cell cell_;
    TILE_TYPE type_ = TILE_TYPE_PAPER;
    bool fadeIn_ = false;
    bool holdsCell_ = false;
};
