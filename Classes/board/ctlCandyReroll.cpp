/*
 * Deals the movable pieces to each other's cells until the board offers a move. A deal changes the
 * map at once, and CtlGridMap::checkIdel() judges the result on the real board, so a failed search
 * has to put the pieces back. startReroll() schedules the reshuffle and animates its result,
 * whereas canOfferMove() runs the same search and undoes it before it returns.
 */
#include "Classes/board/ctlCandyReroll.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Classes/board/BoardView.h"
#include "Classes/board/CtlCandyIdel.h"
#include "Classes/board/CtlGameInput.h"
#include "Classes/board/CtlGameLose.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/LevelScreen.h"
#include "Classes/board/LossHold.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/effects/visual/actions/SpiralAction.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/game.h"
#include "Classes/pieces/GameCandy.h"
#include "Classes/pieces/TypeLists.h"
#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"

using namespace engine;

namespace {

constexpr float dealDelay = 1;
// The deal comes after 1 s and a flight takes at most 1 s, so input returns when the last piece
// has arrived. Raise this if either of them gets longer.
constexpr float blockedSeconds = 2;
constexpr float secondsPerTurn = 2;
constexpr Vec2 boardCenter{board::width / 2, board::height / 2};

// Pieces that fail this test keep their cells and are not moved by any deal.
bool isDealt(const CtlGrid& grid) {
    const GameCandy* const candy = grid.getCandy();
    return candy && grid.canBeat() && !grid.isTileLock() &&
           std::count(std::begin(REROLL_CANDY_TYPE_ARRAY), std::end(REROLL_CANDY_TYPE_ARRAY),
                      candy->getType()) > 0;
}

std::vector<GameCandy*> findDealtPieces() {
    std::vector<GameCandy*> pieces;
    for (const CtlGrid& grid : CtlGridMap::getInstance()->getGrids()) {
        if (isDealt(grid))
            pieces.push_back(grid.getCandy());
    }
    return pieces;
}

// The cells are in the order of the pieces, so putBack() can pair them by index. Call it before
// deal(), which changes the cells that the pieces report.
std::vector<Cell> getCells(const std::vector<GameCandy*>& pieces) {
    std::vector<Cell> cells;
    for (const GameCandy* const piece : pieces)
        cells.push_back(piece->getLogicPos());
    return cells;
}

/// Returns the pieces to their cells. Dealing has stopped those that were still flying there.
void putBack(const std::vector<GameCandy*>& pieces, const std::vector<Cell>& cells) {
    for (size_t i = 0; i < pieces.size(); i++) {
        CtlGridMap::getInstance()->setCandy(cells[i], pieces[i]);
        pieces[i]->setPosition(pieces[i]->getCellPosition());
    }
}

}  // namespace

void ctlCandyReroll::startReroll() {
    CtlCandyIdel::getInstance()->stopTip();
    CtlGameInput::getInstance()->enableInput(false, INPUT_CONTROL_REROLL);
    playEffectOnce(QCoreLayer::Layer("efxChange.lumora"), "change", boardCenter);

    // This runs whether or not a deal was found, so the input block set above is released in both
    // cases.
    const auto finish = [](float) {
        CtlGridMap::getInstance()->checkIdel();
        CtlGameInput::getInstance()->enableInput(true, INPUT_CONTROL_REROLL);
    };
    game::_IG_TileMap->scheduleOnce([](float) { reshuffle(); }, dealDelay, "SCHEDULE_ONCE_REROLL");
    game::_IG_TileMap->scheduleOnce(finish, blockedSeconds, "SCHEDULE_ONCE_REROLL_ENABLE_INPUT");
}

void ctlCandyReroll::reshuffle() {
    const std::vector<GameCandy*> pieces = findDealtPieces();
    // Dealing has given the pieces new cells, but they are still drawn at their old places. The
    // flight starts from there.
    if (dealMove(pieces)) {
        for (GameCandy* const piece : pieces)
            candyFly(piece, piece->getLogicPos());
        return;
    }
    // The booster may have been used on a board that had a move, or shortly before a hit that brings one.
    CtlGridMap* const map = CtlGridMap::getInstance();
    // The last check inside dealMove() saw a failed deal. This one looks at the restored board.
    if (map->checkIdel())
        return;
    if (map->isGridMapStable() && !LossHold::isAny())
        CtlGameLose::getInstance()->setGameLose(LoseKind::NoMove);
    else
        map->requestMoveCheck();
}

bool ctlCandyReroll::canOfferMove() {
    CtlGridMap* const map = CtlGridMap::getInstance();
    if (map->checkIdel())
        return true;
    const std::vector<GameCandy*> pieces = findDealtPieces();
    const std::vector<Cell> cells = getCells(pieces);
    const bool found = dealMove(pieces);
    // After a failed search the pieces are back already, and doing it again changes nothing. After
    // a successful one this undoes the deal. The check that follows runs on the restored board,
    // and its result is not needed.
    putBack(pieces, cells);
    map->checkIdel();
    return found;
}

bool ctlCandyReroll::dealMove(const std::vector<GameCandy*>& pieces) {
    // The cells are noted once, before the first deal, so that the pieces return to where they
    // were at the start and not to the deal before.
    const std::vector<Cell> cells = getCells(pieces);
    for (int attempt = 0; attempt < maxDeals; attempt++) {
        deal(pieces, cells);
        if (CtlGridMap::getInstance()->checkIdel())
            return true;
    }
    putBack(pieces, cells);
    return false;
}

// Both lists are copies, because the loop uses them up. They must be of equal length, as each
// round takes one cell and one piece.
void ctlCandyReroll::deal(std::vector<GameCandy*> pieces, std::vector<Cell> cells) {
    while (!cells.empty()) {
        const Cell cell = OrvUtil::takeRandom(cells);
        // For the last piece the index is -1, which becomes 0. That piece takes whatever cell is
        // left, even its own.
        const auto piece = pieces.begin() + std::max(calcPosMathCandy(pieces, cell), 0);
        CtlGridMap::getInstance()->setCandy(cell, *piece);
        pieces.erase(piece);
    }
}

int ctlCandyReroll::calcPosMathCandy(const std::vector<GameCandy*>& pieces, const Cell& cell) {
    if (pieces.size() < 2)
        return -1;
    int index = 0;
    // This ends because, of two or more pieces in different cells, at most one can be in `cell`.
    do {
        index = OrvUtil::randomInt(0, static_cast<int>(pieces.size()) - 1);
    } while (pieces[index]->getLogicPos() == cell);
    return index;
}

void ctlCandyReroll::candyFly(GameCandy* piece, const Cell& cell) {
    const Vec2 target = CtlGridMap::getInstance()->getGridPosition(cell);
    const float seconds = caculateFlyTime(boardCenter, piece->getPosition(), target, secondsPerTurn);
    // The callback sets the exact target, so the piece ends on the centre of its cell whatever the
    // spiral leaves over.
    piece->runInCell(Sequence::create({SpiralAction::create(seconds, target, boardCenter),
                                       CallFunc::create([piece, target] { piece->setPosition(target); })}));
}

float ctlCandyReroll::caculateFlyTime(const Vec2& center, const Vec2& start, const Vec2& target,
                                      float fullTurn) {
    if (start == center || target == center)
        return 0;
    const Vec2 from = start - center;
    const Vec2 to = target - center;
    // The signed angle as a part of a turn, from -0.5 to 0.5. Zero and negative values get a whole
    // turn added. At 2 s per turn, a quarter turn counter-clockwise takes 0.5 s, while a quarter
    // clockwise becomes 0.75 turns, or 1.5 s, and is cut to 1 s.
    const float turns = std::atan2(from.cross(to), from.dot(to)) / (2 * std::numbers::pi_v<float>);
    return turns > 0 ? std::min(turns * fullTurn, 1.0f) : std::min((turns + 1) * fullTurn, 1.0f);
}
