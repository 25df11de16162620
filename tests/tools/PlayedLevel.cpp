/*
 * Drives the level screen frame by frame and turns its board into text that a test can compare.
 * Opening a level clears the scene, fills CtlLevelData and only then builds the layer. The queries
 * read the board through global singletons, so a level must be open before they are called. Time
 * passes only through the SteppedEngine, and findFault() judges a board at rest, so waitForRest()
 * belongs before it.
 */
#include "tests/tools/PlayedLevel.h"

#include <algorithm>
#include <cmath>

#include "Classes/UI/WylGameLayer.h"
#include "Classes/UI/board/IG_TileMap.h"
#include "Classes/UI/level/LyGame.h"
#include "Classes/board/CellGoal.h"
#include "Classes/board/CtlGameLose.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/CtlWinCondition.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/board/tiles/GameTile.h"
#include "Classes/effects/CtlGamePool.h"
#include "Classes/effects/clear/EfxCandyDie.h"
#include "Classes/effects/collect/ColEfx.h"
#include "Classes/game/game.h"
#include "Classes/pieces/GameCandy.h"
#include "content/levels/LevelText.h"
#include "content/levels/Tokens.h"
#include "engine/base/Strings.h"
#include "tests/tools/FindNodes.h"

namespace {

// At 1/60 second a frame, this makes skipIntro() step 180 frames.
constexpr float introSeconds = 3;

bool isAtRest() {
    // The end of a level stops the board, and with it the last bounces.
    const bool stopped = PlayedLevel::hasEnded();
    const auto isQuiet = [stopped](const CtlGrid& grid) {
        // A landed cell still counts as moving while the level runs. Once the level has ended it
        // may stay landed, and without `stopped` waitForRest() would then use up its whole minute.
        return grid.isStable() && (stopped || grid.getState() != GRID_STATE_LANDED);
    };
    const std::span<CtlGrid> grids = CtlGridMap::getInstance()->getGrids();
    return std::all_of(grids.begin(), grids.end(), isQuiet) && EfxCandyDie::_count == 0 &&
           ColEfx::getEfxCount() == 0;
}

std::string formatCell(const Cell& cell) {
    return engine::format("%g,%g", cell.x, cell.y);
}

// Returns the end of a sentence that the member findFault() begins with the cell, or an empty
// string if the cell is in order. The checks build on each other: those after the null check may
// use the piece freely.
std::string findFault(const CtlGrid& grid) {
    const GameCandy* const candy = grid.getCandy();
    if (grid.getState() == GRID_STATE_LANDED)
        return {};
    // At rest, only a piece that waits in vain still holds its cells.
    const bool wantsPiece = grid.getState() == GRID_STATE_NORMAL || grid.getState() == GRID_STATE_PART ||
                            grid.getState() == GRID_STATE_BUSY;
    // This catches both mismatches: a cell that should hold a piece but has none, and a piece left
    // in a cell of any other state.
    if (wantsPiece != (candy != nullptr))
        return "is in state " + std::to_string(grid.getState()) + (candy ? " with" : " without") + " a piece";
    if (!candy)
        return {};
    const std::vector<CtlGrid*> covered = candy->getCoveredGrids();
    // The link must hold both ways. The cell points to the piece, and the piece's own list of
    // covered cells must contain this very cell, compared by address.
    if (std::count(covered.begin(), covered.end(), &grid) == 0 || !candy->isOnBoard())
        return "has a piece that belongs elsewhere";
    // A hidden piece is accepted only in a cell whose tile is locked.
    if (!candy->isRunning() || (!candy->isVisible() && !grid.isTileLock()))
        return "has a piece that is not shown";
    // A piece that trembles or is being reshuffled is on its way back.
    if (candy->getNumberOfRunningActions() == 0 &&
        candy->getPosition().distance(candy->getCellPosition()) > 0.5f)
        return "has a piece that is drawn elsewhere";
    return {};
}

}  // namespace

void PlayedLevel::open(const s_level_cfg& record) {
    // The old screen goes first, so that its nodes are removed before the level number and data
    // change under them.
    close();
    game::_lvId = record.level;
    CtlLevelData::getInstance()->setLevelData(record);
    show();
}

void PlayedLevel::open(int number) {
    close();
    game::_lvId = number;
    CtlLevelData::getInstance()->initLvMesById(number);
    show();
}

void PlayedLevel::close() {
    stage_.scene()->removeAllChildren();
    stage_.step();
}

void PlayedLevel::show() {
    // The pool is set up before the layer is created, and the step then runs the layer's first
    // frame.
    CtlGamePool::getInstance()->initPool(0);
    stage_.scene()->addChild(WylGameLayer::Layer());
    stage_.step();
}

void PlayedLevel::skipIntro() {
    wait(introSeconds);
}

engine::Vec2 PlayedLevel::getWorldPoint(const Cell& cell) const {
    // Grid positions are relative to the layer that holds the normal pieces, so they must be
    // converted before they can serve as touch points.
    return game::_IG_TileMap->getLyCandyNormal()->convertToWorldSpace(
        CtlGridMap::getInstance()->getGridPosition(cell));
}

void PlayedLevel::tap(const Cell& cell) {
    stage_.tap(getWorldPoint(cell));
    stage_.step();
}

void PlayedLevel::wait(float seconds) {
    // Rounding keeps a quotient that falls just below a whole number, such as 29.999 for half a
    // second, from losing a frame.
    stage_.step(static_cast<int>(std::lround(seconds / SteppedEngine::frameSeconds)));
}

bool PlayedLevel::waitForRest() {
    // An empty cell starts to fill only in the frame after it was released.
    for (int frame = 0, quietFrames = 0; frame < SteppedEngine::framesPerMinute; frame++) {
        stage_.step();
        // A busy frame sets the count back to zero, so the two quiet frames must follow each
        // other. Even a board that is already at rest is stepped twice.
        quietFrames = isAtRest() ? quietFrames + 1 : 0;
        if (quietFrames == 2)
            return true;
    }
    return false;
}

bool PlayedLevel::hasEnded() {
    return CtlWinCondition::getInstance()->isPopGameWinLy() || CtlGameLose::getInstance()->isPopGameLose();
}

std::string PlayedLevel::formatPieces() const {
    return content::formatGrid([](const Cell& cell) -> std::string {
        const CtlGrid* const grid = CtlGridMap::getInstance()->getCtlGrid(cell);
        const GameCandy* const candy = grid ? grid->getCandy() : nullptr;
        if (!candy)
            return grid ? content::emptyToken : content::holeToken;
        // A large piece is named once, in the cell at this offset from its logical position, and
        // its other cells get the part token. With side 1 the offset is cellAt(0, 0), with side 2
        // it is cellAt(0, 1).
        if (cell != candy->getLogicPos() - board::cellAt(0, candy->getSide() - 1))
            return content::partToken;
        return content::pieceToken(candy->getType(), candy->getColor(), candy->getData());
    });
}

std::string PlayedLevel::formatTiles() const {
    return content::formatGrid([](const Cell& cell) -> std::string {
        const GameTile* const tile = CtlGridMap::getInstance()->getTile(cell);
        if (!tile)
            return content::holeToken;
        // Yields the flags if the tile has at least one object of the type, and 0 otherwise. How
        // many such objects there are makes no difference.
        const auto bit = [tile](TILE_TYPE type, uint32_t value) {
            return tile->getFirstObj(type) ? value : 0;
        };
        return content::tileToken(TILE_CELL | bit(TILE_TYPE_PAPER, TILE_PAPER | TILE_PAPER_LAYER) |
                                  bit(TILE_TYPE_LOCK, TILE_LOCK) | bit(TILE_TYPE_CURTAIN, TILE_CURTAIN) |
                                  bit(TILE_TYPE_PUZZLE, TILE_PUZZLE));
    });
}

std::string PlayedLevel::findUnsettledPiece() const {
    constexpr float leastScale = 0.8f;
    // Searching the node tree instead of the cells also finds pieces that no cell points to any
    // more.
    for (const GameCandy* const candy : findNodes<GameCandy>(game::_IG_TileMap.get())) {
        // A piece at scale 0.9 still passes, which leaves room for small squeezes, but one at 0.7
        // or with an opacity of 254 does not.
        const bool isWhole =
            candy->getOpacity() == 255 && candy->getScaleX() > leastScale && candy->getScaleY() > leastScale;
        if (candy->isVisible() && (!candy->isOnBoard() || !isWhole)) {
            return "the piece at " + formatCell(candy->getLogicPos()) +
                   (candy->isOnBoard() ? " is faded or shrunk" : " is shown, but has left its cell");
        }
    }
    return {};
}

std::string PlayedLevel::findFault() const {
    for (const CtlGrid& grid : CtlGridMap::getInstance()->getGrids()) {
        // The `::` is needed because the member function hides the free function of the same name.
        if (const std::string fault = ::findFault(grid); !fault.empty())
            return "cell " + formatCell(grid.getLogicPos()) + " " + fault;
    }
    const std::vector<int>& remaining = CtlWinCondition::getInstance()->getConditionNumArray();
    // Goals are matched by index, so the screen needs a goal cell for each entry of the list. Only
    // the first fault found is reported.
    for (int goal = 0; goal < std::ssize(remaining); goal++) {
        const int shown = game::_lyGame->getCellGoal(goal)->getShownCount();
        if (shown != remaining[goal])
            return "goal " + std::to_string(goal) + " shows " + std::to_string(shown) + " for " +
                   std::to_string(remaining[goal]);
    }
    return {};
}
