#pragma once

#include <utility>

#include "Classes/board/BoardGeometry.h"
#include "Classes/board/GridState.h"
#include "engine/base/WeakPtr.h"

class GameCandy;
class GameTile;

/// One cell of the board: its tile, its piece and its state. The board's layers own the tile and the piece.
/// CtlGridMap owns the cells, from the start of a level to its end.
class CtlGrid {
public:
    explicit CtlGrid(const Cell& cell) : cell_(cell) {}

    const Cell& getLogicPos() const { return cell_; }

    /// Returns the piece, or null. A piece of several cells is returned by all of them.
    GameCandy* getCandy() const { return candy_.get(); }
    /// Links the piece, which may be null. Unless `keepPos` is true, this cell becomes the piece's own.
    void setCandy(GameCandy* candy, bool keepPos = false);
    GameTile* getTile() const { return tile_.get(); }
    void setTile(GameTile* tile);
    bool isTileLock() const;
    bool isTilePuzzle() const;

    // ---- State

    GRID_STATE getState() const { return state_; }
    /// Link the piece first, because the abilities of a falling block's cells depend on it. A change of state
    /// ends the piece's highlight and its landing bounce.
    void setState(GRID_STATE state);
    /// Ends a hold: the cell rests if it has a piece or is locked, and otherwise waits to be filled. Does
    /// nothing unless the state is GRID_STATE_BUSY, so it cannot disturb a piece that has fallen in
    /// meanwhile.
    void release();
    /// Returns whether nothing is happening in the cell. A landing bounce counts as nothing, unless it ends
    /// with a hit that was put off, and so does a piece that waits in vain.
    bool isStable() const;

    // ---- What the cell can do now

    /// Returns whether a tap on the cell may start a move.
    bool beTouching() const;
    bool canBeat() const { return has(beat); }
    /// Returns whether the piece may join a group.
    bool canMerge() const;
    /// Returns whether the cell can hand its piece to the cell below in this frame.
    bool canDrop() const;
    /// Returns whether a piece may come down out of this cell, now or once the cell has one.
    bool canVerDrop() const;
    bool needCheckFill() const { return leads(needFill); }
    bool needChangeDopPosition() const { return leads(dropMove); }
    bool needJumpMove() const { return leads(jump); }

    /// Returns whether the cell holds part of a block that falls as a whole.
    bool isBigCandy() const { return has(bigMain | bigAssist); }

    // ---- Falling

    /// Returns the cell that the falling piece came from, until the piece has cleared it. Otherwise null.
    CtlGrid* getLendGrid() const { return lendGrid_; }
    void setLendGrid(CtlGrid* grid) { lendGrid_ = grid; }
    /// Returns false while the piece that falls into this cell is still sinking into a portal's entrance.
    bool getDropingUp() const { return dropingUp_; }
    void setDropingUp(bool dropingUp) { dropingUp_ = dropingUp; }

    // ---- Other operations

    /// Works like beTouching(), for a piece that can be picked up and moved.
    bool canTouchMove() const;
    /// Returns whether a piece is falling into the cell.
    bool canStopMerge() const { return has(dropMove); }
    /// These tell the anchor of a block that falls as a whole from its other cells.
    bool isBigCandyMain() const { return has(bigMain); }
    bool isBigCandyAssist() const { return has(bigAssist); }
    /// Returns the state with which the next setState() compares its own. It differs from the current one
    /// only after setPreState().
    GRID_STATE getPreState() const { return preState_; }
    /// Changes the state, but not yet what the cell can do, nor its piece. The next setState() sees to that,
    /// even if it sets the same state.
    void setPreState(GRID_STATE state) { preState_ = std::exchange(state_, state); }

private:
    enum Capability : unsigned {
        verDrop = 1 << 0,
        drop = 1 << 1,
        needFill = 1 << 2,
        touch = 1 << 3,
        beat = 1 << 4,
        merge = 1 << 5,
        stable = 1 << 6,
        dropMove = 1 << 7,
        jump = 1 << 8,
        /// The anchor of a falling block, which moves it: its bottom left cell.
        bigMain = 1 << 9,
        /// Any other cell of a falling block.
        bigAssist = 1 << 10,
    };

    static unsigned capabilitiesOf(GRID_STATE state);
    bool has(unsigned capabilities) const { return (capabilities_ & capabilities) != 0; }
    /// Returns whether the cell has the capability and does not leave it to a block's anchor.
    bool leads(Capability capability) const { return has(capability) && !has(bigAssist); }
    /// Returns whether the block whose anchor this is has room below, and no lock on any of its cells.
    bool canBlockDrop() const;

    Cell cell_;
    engine::WeakPtr<GameTile> tile_;
    engine::WeakPtr<GameCandy> candy_;
    GRID_STATE state_ = GRID_STATE_EMPTY;
    GRID_STATE preState_ = GRID_STATE_EMPTY;
    /// What the state allows, kept so that the rules can ask for it cheaply in every frame.
    unsigned capabilities_ = capabilitiesOf(GRID_STATE_EMPTY);
    CtlGrid* lendGrid_ = nullptr;
    bool dropingUp_ = true;
};
