/*
 * The data word counts the layers, and together with the colour it names the animations. A hit on
 * a crate with two or more layers takes one off and holds the cell for a while. A hit on the last
 * layer counts the crate for the goal and hands its figure to the effects layer, where the
 * animation ends without the piece.
 */
#include "Classes/pieces/types/blockers/GameCandyCoco.h"

#include "Classes/board/CtlWinCondition.h"
#include "Classes/board/LevelScreen.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/game.h"
#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"

using namespace engine;

namespace {

constexpr char rattle[] = "sound_die_candy_box_chain.mp3";

}  // namespace

GameCandyCoco::GameCandyCoco() : FigureCandy({.keepsColor = true, .neighborRule = NeighborRule::SameColor}) {}

void GameCandyCoco::initUI() {
    // The goal depends on the colour, which the constructor does not have yet.
    traits_.goal = color_ == CANDY_COLOR_NONE ? WIN_CANDY_COCO : WIN_CANDY_COCO_COLOR;
    showFigure("box", "box");
}

std::string GameCandyCoco::getLook() const {
    return "box_" + std::to_string(color_) + "_" + std::to_string(data_);
}

std::string GameCandyCoco::getIdle() const {
    return getLook();
}

void GameCandyCoco::onTap(const Cell& /*cell*/) {
    if (data_ < 2) {
        wobble();
        return;
    }
    QQplaySoundEffect(rattle);
    play("touch_" + getLook());
}

void GameCandyCoco::beatSelf(bool /*delayed*/) {
    // The name must be built before the layer is taken off: colour 2 with three layers plays
    // "die_box_2_3".
    play("die_" + getLook());
    if (data_ < 2) {
        shatter();
        return;
    }
    playHitSound(rattle);
    data_--;
    holdCellsFor(getDeadDelay());
}

// The splinters fly over the pieces that fall into the cell.
void GameCandyCoco::shatter() {
    playHitSound("sound_die_candy_filbert_box.mp3");
    CtlWinCondition::getInstance()->checkCandyCondition(this, false);
    Figure* const splinters = getFigure();
    // The figure outlives the piece, so its end must no longer be reported there.
    splinters->setCompleteListener(nullptr);
    splinters->changeToOtherParent(game::_lyGame->getLyEfx());
    // The figure has a new parent, so its position must be set again in that layer.
    splinters->setPosition(getCellPosition());
    const float seconds = splinters->getTimeLineDuration("die_" + getLook());
    splinters->runAction(Sequence::create({DelayTime::create(seconds), RemoveSelf::create()}));
    removeAndChangeGridState(getDeadDelay());
}
