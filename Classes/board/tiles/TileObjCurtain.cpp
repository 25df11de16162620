/*
 * Passes hits on a curtain to its top part, which rolls up while the cells open one by one. A
 * lower part sends its hit through the grid map to the top part's cell, the top part hands it to
 * CtlTileObjCurtain, and realBeat() then does the opening for a single part. A part starts in
 * noGroup, so its group has to be set before beat() does anything.
 */
#include "Classes/board/tiles/TileObjCurtain.h"

#include "Classes/board/BoardView.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/CtlWinCondition.h"
#include "Classes/board/LossHold.h"
#include "Classes/board/tiles/CtlTileObjCurtain.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/game.h"
#include "Classes/pieces/Figure.h"

namespace {

constexpr float rollSeconds = 0.5f;
constexpr float removalDelay = 0.8f;

}  // namespace

void TileObjCurtain::initUI(int data) {
    top_ = data > 0;
    game::_IG_TileMap->getLyCandyLock()->addChild(this, getCoverZOrder());
    if (top_) {
        view_ = Figure::create("curtain", "curtain");
        addChild(view_.get());
    }
}

// ---- Pictures

void TileObjCurtain::initLenUI(int length) {
    length_ = length;
    showPose();
}

void TileObjCurtain::setPrefixStr(bool atTopEdge) {
    atTopEdge_ = atTopEdge;
    showPose();
}

std::string TileObjCurtain::getPose() const {
    return (atTopEdge_ ? "high_" : "low_") + std::to_string(length_);
}

void TileObjCurtain::showPose() {
    if (view_)
        view_->play(getPose());
}

// ---- Hits

bool TileObjCurtain::beat() {
    if (group_ == noGroup)
        return false;
    playHitSound("sound_die_tile_curtain.mp3");
    if (group_ == opening) {
        realBeat();
        return true;
    }
    CtlTileObjCurtain* const curtains = CtlTileObjCurtain::getInstance();
    if (top_) {
        curtains->beatCurtain(group_);
        return length_ == 0;
    }
    CtlGridMap* const map = CtlGridMap::getInstance();
    // The hit goes through the map rather than straight to the top part, and is dropped if the map
    // says that the top part's cell cannot be hit.
    if (const TileObj* const top = curtains->getTopCurtain(group_); top && map->canBeat(top->getLogicPos()))
        map->beat(top->getLogicPos(), false, false);
    return false;
}

void TileObjCurtain::realBeat() {
    setCandyVisible(true);
    if (top_) {
        rollUp();
        return;
    }
    const auto open = [this](float) {
        unlockTile();
        removeFromParent();
    };
    // Waits as long as a roll-up lasts, so the cell stays locked until the curtain has left it.
    scheduleOnce(open, rollSeconds, "resetState_bottom");
}

void TileObjCurtain::rollUp() {
    holdCell();
    // The name holds the old and the new length: going from 3 cells to 2 at the top edge plays
    // "high_3-2". It has to be built before length_ changes.
    view_->play(getPose() + "-" + std::to_string(length_ - 1));
    length_--;
    // The hold on the cell ends early if a large piece that lies partly under the curtain is cleared.
    scheduleOnce([this, hold = LossHold()](float) { endRollUp(); }, rollSeconds, "resetState_top1");
}

void TileObjCurtain::endRollUp() {
    releaseCell();
    // While cells remain covered, the top part keeps its own lock and stays on the board.
    if (length_ > 0)
        return;
    CtlWinCondition::getInstance()->checkTileCondition(this, WIN_CANDY_CURTAIN);
    unlockTile();
    scheduleOnce([this](float) { removeFromParent(); }, removalDelay, "resetState_top2");
}
