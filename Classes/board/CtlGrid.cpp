/*
 * Translates a cell's state into capability bits, and answers the board's questions from these
 * bits, the tile's lock and the piece. setState() recomputes the bits, so the piece must be linked
 * by then. The cells of a falling block share one piece, and the questions about dropping and
 * filling are left to its anchor.
 */
#include "Classes/board/CtlGrid.h"

#include <algorithm>

#include "Classes/board/CtlGridMap.h"
#include "Classes/board/tiles/GameTile.h"
#include "Classes/pieces/GameCandy.h"

// Resting and landed cells differ only in the jump bit. A waiting cell needs filling like an empty
// one but is not stable, so the board does not count as at rest while it waits. Falling and
// passing cells keep the merge bit, so a group may take in a piece that is still on its way.
unsigned CtlGrid::capabilitiesOf(GRID_STATE state) {
    switch (state) {
        case GRID_STATE_EMPTY:
            return stable | needFill;
        case GRID_STATE_NORMAL:
            return stable | verDrop | drop | touch | beat | merge;
        case GRID_STATE_LANDED:
            return stable | verDrop | drop | touch | beat | merge | jump;
        case GRID_STATE_FALLING:
            return verDrop | merge | dropMove;
        case GRID_STATE_PASSING:
            return verDrop | drop | merge;
        case GRID_STATE_WAITING:
            return verDrop | needFill;
        case GRID_STATE_LENT:
        case GRID_STATE_BUSY:
            return verDrop;
        case GRID_STATE_COVERED:
        case GRID_STATE_PART:
            return stable | beat;
    }
    return 0;
}

void CtlGrid::setCandy(GameCandy* candy, bool keepPos) {
    candy_ = candy;
    if (candy && !keepPos)
        candy->updateLogicPos(cell_);
}

void CtlGrid::setTile(GameTile* tile) {
    tile_ = tile;
}

bool CtlGrid::isTileLock() const {
    return tile_ && tile_->isLock();
}

bool CtlGrid::isTilePuzzle() const {
    return tile_ && tile_->getFirstObj(TILE_TYPE_PUZZLE);
}

// ---- State

void CtlGrid::setState(GRID_STATE state) {
    // Normally preState_ equals the state being left. After setPreState() it still holds the
    // earlier one, so setting the same state again counts as a change.
    const GRID_STATE previous = std::exchange(preState_, state);
    state_ = state;
    capabilities_ = capabilitiesOf(state);
    GameCandy* const candy = getCandy();
    if (!candy)
        return;
    // The bits were just overwritten from the state alone, so the block's role has to be added
    // again each time.
    if (candy->isFallingBlock())
        capabilities_ |= candy->getLogicPos() == cell_ ? bigMain : bigAssist;
    if (state != previous)
        candy->removeConnectLayer();
    if (previous == GRID_STATE_LANDED)
        candy->resetJumpCount();
}

void CtlGrid::release() {
    if (state_ != GRID_STATE_BUSY)
        return;
    // A piece of several cells leaves NORMAL only in its own cell. The others become PART, which
    // can be hit but not tapped.
    if (const GameCandy* const candy = getCandy())
        setState(candy->getLogicPos() == cell_ ? GRID_STATE_NORMAL : GRID_STATE_PART);
    else
        setState(isTileLock() ? GRID_STATE_COVERED : GRID_STATE_EMPTY);
}

bool CtlGrid::isStable() const {
    if (state_ == GRID_STATE_LANDED && candy_ && candy_->hasPendingHit())
        return false;
    return has(stable) || (candy_ && candy_->waitsInVain());
}

// ---- What the cell can do now

bool CtlGrid::beTouching() const {
    return has(touch) && !isTileLock() && candy_ && candy_->canCrush();
}

bool CtlGrid::canTouchMove() const {
    return has(touch) && !isTileLock() && candy_ && candy_->canMoveBase();
}

bool CtlGrid::canMerge() const {
    return has(merge) && candy_ && candy_->canMergeBase();
}

bool CtlGrid::canDrop() const {
    return leads(drop) && !isTileLock() && candy_ && candy_->canDropBase();
}

bool CtlGrid::canVerDrop() const {
    if (!leads(verDrop) || isTileLock())
        return false;
    // A cell without a piece passes if its state allows it, as WAITING does and EMPTY does not. A
    // falling block also needs room under its other columns.
    return !candy_ || (candy_->canDropBase() && (!isBigCandy() || canBlockDrop()));
}

// The cell straight below the anchor is the one that asks, so only the other columns are tested.
bool CtlGrid::canBlockDrop() const {
    const std::vector<CtlGrid*> covered = candy_->getCoveredGrids();
    if (std::any_of(covered.begin(), covered.end(), [](const CtlGrid* grid) { return grid->isTileLock(); }))
        return false;
    // For a block two cells wide this tests a single cell, one to the right and one down from the
    // anchor. A lent cell counts as room although it does not ask to be filled, while a position
    // without a cell stops the block.
    for (int column = 1; column < candy_->getSide(); column++) {
        const CtlGrid* const below = CtlGridMap::getInstance()->getCtlGrid(cell_ + board::cellAt(column, 1));
        if (!below || !(below->needCheckFill() || below->state_ == GRID_STATE_LENT))
            return false;
    }
    return true;
}
