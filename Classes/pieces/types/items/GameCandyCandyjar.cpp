/*
 * Collects the jar on a single hit, which counts it, marks it dead and removes it a tenth of a
 * second later.
 */
#include "Classes/pieces/types/items/GameCandyCandyjar.h"

#include "Classes/board/level/CtlCandyNum.h"
#include "Classes/game/CtlAudioMgr.h"

namespace {

constexpr float removalDelay = 0.1f;

}  // namespace

GameCandyCandyjar::GameCandyCandyjar()
    : SceneCandy({.drops = true,
                  .keepsColor = true,
                  .neighborRule = NeighborRule::SameColor,
                  .goal = WIN_CANDY_CANDYJAR,
                  .fliesToGoal = false}) {}

void GameCandyCandyjar::initUI() {
    countAsItem(CtlCandyNumCandyjar::getInstance());
    // The colour is part of the scene's name, so colour 3 loads "Candy_Init_7_3".
    showScene("Candy_Init_7_" + std::to_string(color_));
    play("init");
}

void GameCandyCandyjar::beatSelf(bool /*delayed*/) {
    QQplaySoundEffect("sound_die_candy_10.mp3");
    collectItem();
    dead();
    removeAndChangeGridState(removalDelay);
}
