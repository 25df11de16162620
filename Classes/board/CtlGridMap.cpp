#include "Classes/board/CtlGridMap.h"

#include <algorithm>
#include <utility>

#include "Classes/board/BoardView.h"
#include "Classes/board/CtlCandyIdel.h"
#include "Classes/board/CtlCandyMerge.h"
#include "Classes/board/CtlGameInput.h"
#include "Classes/board/CtlGameLose.h"
#include "Classes/board/CtlMoveLimit.h"
#include "Classes/board/CtlWinCondition.h"
#include "Classes/board/Gravity.h"
#include "Classes/board/LevelControllers.h"
#include "Classes/board/LevelScreen.h"
#include "Classes/board/LossHold.h"
#include "Classes/board/ctlCandyReroll.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/board/tiles/GameTile.h"
#include "Classes/game/game.h"
#include "Classes/pieces/controllers/CtlCandyClock.h"

namespace {

/// A slow frame moves the pieces no further than this, so that none skips a cell.
constexpr float longestStep = 0.021666668f;
constexpr float secondsBeforeHint = 5;
constexpr float secondsBetweenIdleAnimations = 3;

}  // namespace

void CtlGridMap::init() {
    exit();
    grids_.reserve(board::cellCount);
    for (int index = 0; index < board::cellCount; index++) {
        const Cell cell = board::cellAt(index);
        if (CtlLevelData::getInstance()->getTileAt(cell) & TILE_CELL)
            gridAt_[index] = &grids_.emplace_back(cell);
    }
    idle_ = {};
    moveCheckDue_ = true;
    moveEnded_ = true;
    CtlCandyMerge::getInstance()->resetData();
}

void CtlGridMap::exit() {
    gridAt_ = {};
    grids_.clear();
}

// ---- Cells

GameCandy* CtlGridMap::getCandy(const Cell& cell) const {
    const CtlGrid* const grid = getCtlGrid(cell);
    return grid ? grid->getCandy() : nullptr;
}

GameTile* CtlGridMap::getTile(const Cell& cell) const {
    const CtlGrid* const grid = getCtlGrid(cell);
    return grid ? grid->getTile() : nullptr;
}

void CtlGridMap::setCandy(const Cell& cell, GameCandy* candy, bool keepPos) {
    if (CtlGrid* const grid = getCtlGrid(cell))
        grid->setCandy(candy, keepPos);
}

void CtlGridMap::setTile(const Cell& cell, GameTile* tile) {
    if (CtlGrid* const grid = getCtlGrid(cell))
        grid->setTile(tile);
}

void CtlGridMap::setState(const Cell& cell, GRID_STATE state) {
    if (CtlGrid* const grid = getCtlGrid(cell))
        grid->setState(state);
}

void CtlGridMap::release(const Cell& cell) {
    if (CtlGrid* const grid = getCtlGrid(cell))
        grid->release();
}

bool CtlGridMap::canBeat(const Cell& cell) const {
    const CtlGrid* const grid = getCtlGrid(cell);
    return grid && grid->canBeat();
}

void CtlGridMap::beat(const Cell& cell, bool effectHit, bool delayedHit) {
    GameTile* const tile = getTile(cell);
    GameCandy* const candy = getCandy(cell);
    if (tile && (tile->isLock() || (!candy && tile->getPaperNum() > 0))) {
        if (candy)
            candy->dropHitTerms();
        tile->beat(effectHit);
    } else if (candy) {
        candy->beat(effectHit, delayedHit);
    }
}

bool CtlGridMap::isGridMapStable() const {
    return std::all_of(grids_.begin(), grids_.end(), [](const CtlGrid& grid) { return grid.isStable(); });
}

// ---- The frame

void CtlGridMap::update(float dt) {
    if (CtlWinCondition::getInstance()->isPopGameWinLy() || CtlGameLose::getInstance()->isPopGameLose())
        return;
    dt = std::min(dt, longestStep);

    if (CtlCandyMerge::getInstance()->takeMove())
        carryOutMove();
    for (CtlGrid& grid : grids_)
        gravity::step(grid, dt);
    if (CtlCandyIdel::getInstance()->hasSpeTipArrayIsDrop())
        checkIdel();
    if (!moveEnded_ && isGridMapStable()) {
        moveEnded_ = true;
        controllers::endMove();
    }
    checkTipAndReroll(dt);
}

bool CtlGridMap::checkMerge(const Cell& cell) {
    // The loss waits for the board to come to rest; until then a quick finger could go on without moves.
    if (CtlMoveLimit::getInstance()->getMoveLimit() < 1)
        return false;
    return CtlCandyMerge::getInstance()->startCheckMerge(cell) == MergeStatus::Accepted;
}

// After a quick tap the board has not come to rest since the last move, which must count all the same. It is
// counted before this one hits anything. But what it makes the pieces do follows, or the player could lose
// the piece under his finger.
void CtlGridMap::carryOutMove() {
    const bool endsLastMove = !moveEnded_;
    if (endsLastMove)
        controllers::countMove();
    CtlCandyMerge::getInstance()->startMergeDoWork();
    if (endsLastMove)
        controllers::countDown();
    resetSpecialCandyRun();
}

void CtlGridMap::resetSpecialCandyRun() {
    moveEnded_ = false;
    moveCheckDue_ = true;

    CtlCandyClock* const clocks = CtlCandyClock::getInstance();
    if (clocks->getClockWinNum() > 0)
        clocks->resetClockWinNum();
    else
        CtlMoveLimit::getInstance()->reduceMoveNum();
}

void CtlGridMap::checkTipAndReroll(float dt) {
    if (!isGridMapStable()) {
        moveCheckDue_ = true;
        return;
    }
    if (moveCheckDue_ && CtlGameInput::getInstance()->canInput())
        checkForMove();
    passIdleTime(dt);
    game::_lyGame->onBoardAtRest();
    if (CtlWinCondition::getInstance()->checkPopGameWinLy() ||
        CtlGameLose::getInstance()->checkPopGameLoseLy())
        game::_lyGame->enableSetting(false);
}

// Without moves left there is no reshuffle, but the check stays due for the moves of a clock or a revive. It
// also stays due while there is a LossHold, because a reshuffle that finds no move loses the level, and while
// a booster is being aimed, which may be holding a piece.
void CtlGridMap::checkForMove() {
    if (checkIdel()) {
        moveCheckDue_ = false;
    } else if (CtlMoveLimit::getInstance()->getMoveLimit() > 0 && !LossHold::isAny() &&
               game::_IG_TileMap->getState() != BoardView::State::AimingBooster) {
        moveCheckDue_ = false;
        ctlCandyReroll::getInstance()->startReroll();
    }
}

bool CtlGridMap::checkIdel() {
    return CtlCandyIdel::getInstance()->startCheckIdel();
}

// ---- Idleness

void CtlGridMap::passIdleTime(float dt) {
    idle_.seconds += dt;
    if (idle_.seconds > secondsBeforeHint && !idle_.hintShown && CtlGameInput::getInstance()->canInput()) {
        idle_.hintShown = true;
        CtlCandyIdel::getInstance()->startTip();
    }
    if (idle_.seconds > idle_.nextAnimation) {
        idle_.nextAnimation = idle_.seconds + secondsBetweenIdleAnimations;
        CtlCandyIdel::getInstance()->startSpecialCandyAnim();
    }
}

void CtlGridMap::stopTip() {
    idle_ = {};
    CtlCandyIdel::getInstance()->stopTip();
}
