/*
 * Shows a crate whose scene is named after its data word. It counts no layers: the first hit that
 * reaches beatSelf() calls dead() and has the crate removed after a delay based on 2/15 of a
 * second.
 */
#include "Classes/pieces/types/blockers/GameCandySilverCoco.h"

#include "Classes/effects/BoardEffects.h"

namespace {

constexpr float removalDelay = 2.0f / 15;

}  // namespace

GameCandySilverCoco::GameCandySilverCoco()
    : SceneCandy({.keepsColor = true,
                  .neighborRule = NeighborRule::SameColor,
                  .goal = WIN_CANDY_COCO_SILVER,
                  .fliesToGoal = false}) {}

void GameCandySilverCoco::initUI() {
    showScene("Candy_Init_10_7_" + std::to_string(data_));
    play("efx");
}

void GameCandySilverCoco::beatSelf(bool /*delayed*/) {
    playHitSound("sound_die_candy_10.mp3");
    dead();
    removeAndChangeGridState(getDeadDelay(removalDelay));
}
