/*
 * Takes a doughnut from creation to removal. candyInit() counts it as an item and registers it
 * with its controller, and initUI() builds the figure that candyShake() animates later. A hit
 * collects it, marks it dead and schedules its removal.
 */
#include "Classes/pieces/types/GameCandyDoughnut.h"

#include "Classes/DarvCore/QCoreLayer.h"
#include "Classes/board/level/CtlCandyNum.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/CtlGamePool.h"
#include "Classes/pieces/controllers/CtlCandyDoughnut.h"

namespace {

constexpr float lookScale = 1.02f;
constexpr float soundDelay = 0.05f;
constexpr float removalDelay = 0.1f;

}  // namespace

GameCandyDoughnut::GameCandyDoughnut()
    : GameCandy({.moves = true,
                 .drops = true,
                 .keepsColor = true,
                 .neighborRule = NeighborRule::Always,
                 .goal = WIN_CANDY_DOUGHNUT}) {}

void GameCandyDoughnut::candyInit(const Cell& cell, CANDY_TYPE type, CANDY_COLOR color, int data,
                                  CANDY_FAKE fake) {
    GameCandy::candyInit(cell, type, color, data, fake);
    countAsItem(CtlCandyNumDoughnut::getInstance());
    // Fakes register too, but the controller's counts leave them out.
    CtlCandyDoughnut::getInstance()->registerCandy(this);
}

void GameCandyDoughnut::initUI() {
    look_ = createFadingScene("Candy_Init_7_0.lumora");
    look_->setScale(lookScale);
    addChild(look_.get());
    look_->iPlayAnim("init");
}

void GameCandyDoughnut::candyShake(const Cell& /*cell*/) {
    // A piece in motion gives neither the sound nor the animation.
    if (!isAtRest())
        return;
    QQplaySoundEffect("sound_play_moveWrong.mp3");
    look_->iPlayAnim("tap");
}

void GameCandyDoughnut::beatSelf(bool /*delayed*/) {
    collectItem();
    dead();
    playHitSound("sound_die_candy_magicflower.mp3", soundDelay);
    // The removal delay of 0.1 is longer than the sound's 0.05, so the sound is due first.
    removeAndChangeGridState(removalDelay);
}

void GameCandyDoughnut::showDeadEfx() {
    // The effect comes from the pool and is placed by the cell's position, so it does not need
    // `look_`.
    playEffectOnce(CtlGamePool::getInstance()->getEfx("efx_die_Candy_7.lumora"), "impact", getCellPosition());
}
