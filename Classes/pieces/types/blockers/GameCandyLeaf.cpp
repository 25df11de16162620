/*
 * Shows a leaf of one or two layers, and builds its scene anew when the first of two goes.
 */
#include "Classes/pieces/types/blockers/GameCandyLeaf.h"

#include <algorithm>

#include "Classes/game/CtlAudioMgr.h"
#include "Classes/pieces/Variants.h"

GameCandyLeaf::GameCandyLeaf()
    : SceneCandy({.neighborRule = NeighborRule::Always, .goal = WIN_CANDY_CURTAIN}) {}

void GameCandyLeaf::initUI() {
    // A count out of range is pulled in: 0 becomes 1, and 5 becomes 2.
    data_ = std::clamp(data_, 1, 2);
    showScene("Candy_Init_46_0_" + std::to_string(data_));
    play(variantOf("init_", {2, 1, 2}));
}

void GameCandyLeaf::candyShake(const Cell& /*cell*/) {
    QQplaySoundEffect(rustle);
    play("tap");
}

void GameCandyLeaf::beatSelf(bool /*delayed*/) {
    QQplaySoundEffect(rustle);
    if (data_ == 1) {
        dead();
        removeAndChangeGridState(getDeadDelay());
        return;
    }
    // The burst's name contains data_, so it must be shown before the count falls, whereas
    // initUI() needs the new count.
    showDeadEfx();
    data_--;
    initUI();
    holdCellsFor(getDeadDelay());
}
