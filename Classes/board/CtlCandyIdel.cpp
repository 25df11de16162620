/*
 * Scans the board for groups and turns the result into marks, glows and a repeating hint.
 * genAndSortCandyArray() fills the sorted list that the other methods read, so a scan has to come
 * before startTip() for there to be anything to flash. The hint copies its group on the first
 * flash and keeps it until stopTip(), while later scans replace the list. The timer belongs to the
 * board view, not to this object.
 */
#include "Classes/board/CtlCandyIdel.h"

#include <algorithm>

#include "Classes/board/BoardView.h"
#include "Classes/board/CtlCandyMerge.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/CtlWinCondition.h"
#include "Classes/board/tiles/GameTile.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/game.h"
#include "Classes/pieces/SpecialCandy.h"
#include "Classes/pieces/types/candies/GameCandyNormal.h"

namespace {

constexpr char hintKey[] = "SCHEDULE_KEY_CANDY_IDEL_TIP";
constexpr float secondsBetweenHints = 5;
constexpr int hintsWithSound = 3;
/// The size from which the pieces of a group show what it would make.
constexpr size_t markedGroupSize = 5;

/// Returns the cell's piece if it is a `Piece`, and otherwise null.
template <typename Piece>
Piece* pieceAt(const Cell& cell) {
    return dynamic_cast<Piece*>(CtlGridMap::getInstance()->getCandy(cell));
}

void showMark(const Cell& cell, CANDY_TYPE special) {
    GameCandy* const candy = CtlGridMap::getInstance()->getCandy(cell);
    // Other types have no mark to change, and the type test is what permits the static_cast.
    if (candy && candy->getType() == CANDY_TYPE_NORMAL)
        static_cast<GameCandyNormal*>(candy)->changeData(special);
}

bool isLeavingOrGone(const Cell& cell) {
    const GRID_STATE state = CtlGridMap::getInstance()->getState(cell);
    return state == GRID_STATE_EMPTY || state == GRID_STATE_FALLING || state == GRID_STATE_PASSING ||
           state == GRID_STATE_BUSY;
}

}  // namespace

void CtlCandyIdel::init() {
    *this = {};
}

// ---- Groups

void CtlCandyIdel::genAndSortCandyArray(bool withPictures) {
    groups_.clear();
    // Shared by all searches of this scan: once a group is found, its other cells no longer start
    // one of their own.
    board::PerCell<bool> taken{};
    for (const CtlGrid& grid : CtlGridMap::getInstance()->getGrids()) {
        if (!taken[board::indexOf(grid.getLogicPos())] && canJoinGroup(grid))
            groups_.push_back(findGroup(grid, &taken));
    }
    // Groups of equal size keep the order of the grid, so the hint prefers the one that was found
    // first.
    std::stable_sort(groups_.begin(), groups_.end(),
                     [](const CandyGroup& a, const CandyGroup& b) { return a.size() > b.size(); });
    if (withPictures) {
        for (const CandyGroup& group : groups_)
            changeCandyByTip(group);
    }
}

bool CtlCandyIdel::startCheckIdel() {
    genAndSortCandyArray(true);
    // A special piece is a move even on its own.
    const auto move = std::find_if(groups_.begin(), groups_.end(), [](const CandyGroup& group) {
        return group.size() > 1 || pieceAt<SpecialCandy>(group.front());
    });
    if (move == groups_.end())
        return false;
    // The hint shows the front group. The found move is further back only if every group has a
    // single piece, so the swap keeps the order by size that hasSpeTipArrayIsDrop() relies on.
    std::iter_swap(groups_.begin(), move);
    return true;
}

void CtlCandyIdel::changeCandyByTip(const CandyGroup& group) const {
    const bool glows = group.size() > 1 && !game::_candyNoConnectStatus;
    for (const Cell& cell : group) {
        // Small groups yield CANDY_TYPE_NONE, so this call also clears marks left from a time when
        // the group was larger. In a group of 7, each normal piece shows CANDY_TYPE_BOMB.
        showMark(cell, CtlCandyMerge::calcMergeResult(group.size()));
        SpecialCandy* const special = pieceAt<SpecialCandy>(cell);
        if (!special || !special->isAtRest() || CtlWinCondition::getInstance()->isGameWin())
            continue;
        if (glows)
            special->addConnectLayer();
        else
            special->removeConnectLayer();
    }
}

bool CtlCandyIdel::hasSpeTipArrayIsDrop() const {
    for (const CandyGroup& group : groups_) {
        // The groups are sorted by size, so no marked one can follow.
        if (group.size() < markedGroupSize)
            return false;
        if (std::any_of(group.begin(), group.end(), isLeavingOrGone))
            return true;
    }
    return false;
}

// ---- The hint

void CtlCandyIdel::startTip() {
    // Ends an earlier hint first; otherwise its group would stay in hinted_ and be flashed again
    // instead of the current front group.
    stopTip();
    hintPlays_ = 0;
    startAnimation();
    game::_IG_TileMap->schedule([this](float) { startAnimation(); }, secondsBetweenHints, hintKey);
}

void CtlCandyIdel::startAnimation() {
    if (!hintEnabled_ || game::_IG_TileMap->getState() == BoardView::State::AimingBooster)
        return;
    if (hinted_.empty() && !groups_.empty())
        hinted_ = groups_.front();
    // Flashes 1 to 3 make a sound. A flash that was suppressed above returns before this line and
    // does not use one up.
    if (++hintPlays_ <= hintsWithSound)
        QQplaySoundEffect("sound_game_moveTip.mp3");
    for (const Cell& cell : hinted_) {
        // The hint remembers cells, not pieces, so each cell is looked up again and skipped if it
        // holds no coloured piece now.
        if (ColoredCandy* const candy = pieceAt<ColoredCandy>(cell))
            candy->tipAnim();
    }
}

void CtlCandyIdel::stopTip() {
    // Without a board there is no timer to remove, but the rest of the hint is still reset.
    if (game::_IG_TileMap)
        game::_IG_TileMap->unschedule(hintKey);
    hinted_.clear();
    // Searches the whole grid, since a flashing piece may have left the cell it was hinted in.
    for (const CtlGrid& grid : CtlGridMap::getInstance()->getGrids()) {
        if (auto* const candy = dynamic_cast<ColoredCandy*>(grid.getCandy()))
            candy->tipAnimStop();
    }
}

void CtlCandyIdel::recoverNormalCandyPic() {
    stopTip();
    for (const CtlGrid& grid : CtlGridMap::getInstance()->getGrids())
        showMark(grid.getLogicPos(), CANDY_TYPE_NONE);
}

void CtlCandyIdel::startSpecialCandyAnim() {
    for (const CtlGrid& grid : CtlGridMap::getInstance()->getGrids())
        grid.getTile()->playSpecialAnim();
}
