/*
 * Clears the item on its first hit: beatSelf counts it, marks it dead and removes it after a tenth
 * of a second. A tap only plays a sound and an animation.
 */
#include "Classes/pieces/types/items/GameCandyDoughnut.h"

#include "Classes/board/level/CtlCandyNum.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/pieces/controllers/CtlCandyDoughnut.h"

namespace {

constexpr float lookScale = 1.02f;
constexpr float soundDelay = 0.05f;
constexpr float removalDelay = 0.1f;

}  // namespace

GameCandyDoughnut::GameCandyDoughnut()
    : SceneCandy({.drops = true,
                  .keepsColor = true,
                  .neighborRule = NeighborRule::Always,
                  .goal = WIN_CANDY_DOUGHNUT}) {}

void GameCandyDoughnut::initUI() {
    countAsItem(CtlCandyNumDoughnut::getInstance());
    CtlCandyDoughnut::getInstance()->registerCandy(this);
    showScene("Candy_Init_7_0")->setScale(lookScale);
    play("init");
}

void GameCandyDoughnut::candyShake(const Cell& /*cell*/) {
    // While another animation runs, a tap is dropped without a sound, so it cannot cut that
    // animation short.
    if (!isAtRest())
        return;
    QQplaySoundEffect(refusal);
    play("tap");
}

void GameCandyDoughnut::beatSelf(bool /*delayed*/) {
    collectItem();
    dead();
    // The sound is due at 0.05 seconds, before the removal at 0.1.
    playHitSound("sound_die_candy_magicflower.mp3", soundDelay);
    removeAndChangeGridState(removalDelay);
}
