/*
 * Drives a flower whose data word serves as layer count and as part of its animation names. Each
 * hit passes through beatSelf(), which lowers the count until one layer is left. The hit after
 * that goes to wither(), which gives the cells back after a third of a second and removes the
 * piece a second later.
 */
#include "Classes/pieces/types/blockers/GameCandyFlowerBig.h"

#include "Classes/board/CtlWinCondition.h"
#include "Classes/game/CtlAudioMgr.h"

namespace {

constexpr float hitSeconds = 1.0f / 3;
constexpr float witherSeconds = 4.0f / 3;

}  // namespace

GameCandyFlowerBig::GameCandyFlowerBig()
    : FigureCandy({.side = 2, .neighborRule = NeighborRule::Always, .goal = WIN_CANDY_FLOWER_BIG}) {}

void GameCandyFlowerBig::initUI() {
    // Kept apart from data_, because hits lower that one while the skeleton and the z-order stay
    // those of the first count.
    startLayers_ = getLayers();
    const std::string name = "Candy_flower_big_" + std::to_string(startLayers_);
    showDebutFigure(name, name);
}

std::string GameCandyFlowerBig::getIdle() const {
    return data_ > 1 ? getAnimation("") : "";
}

void GameCandyFlowerBig::onEntered() {
    FigureCandy::onEntered();
    QQplaySoundEffect("sound_candy_flower_debut.mp3");
}

void GameCandyFlowerBig::onTap(const Cell& /*cell*/) {
    QQplaySoundEffect(rustle);
    play(getAnimation("_tap"));
}

void GameCandyFlowerBig::beatSelf(bool /*delayed*/) {
    QQplaySoundEffect(rustle);
    // Has to play before the count falls: a flower with 3 layers shows init_3_efx, and its idle is
    // init_2 afterwards.
    play(getAnimation("_efx"));
    if (data_ > 1) {
        data_--;
        holdCellsFor(hitSeconds);
    } else {
        wither();
    }
}

// The cells are free long before the flower has gone.
void GameCandyFlowerBig::wither() {
    leaveCells();
    CtlWinCondition::getInstance()->checkCandyCondition(this, false);
    after(hitSeconds, "GameCandy_dead_set_empty", [this] { releaseCellsAfterHit(); });
    after(witherSeconds, "GameCandy_dead_last", [this] { removeSelf(); });
}
