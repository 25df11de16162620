/*
 * Clears itself on a hit and reports its cell to CtlTileObjPuzzle at once, without waiting for the
 * removal delay.
 */
#include "Classes/pieces/types/items/GameCandyPuzzle.h"

#include <algorithm>

#include "Classes/DarvCore/QCoreLayer.h"
#include "Classes/board/tiles/CtlTileObjPuzzle.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/CtlAudioMgr.h"

GameCandyPuzzle::GameCandyPuzzle()
    : GameCandy({.drops = true, .keepsColor = true, .neighborRule = NeighborRule::Always}) {}

void GameCandyPuzzle::initUI() {
    constexpr int maxData = 3;
    // Caps the data word at 3: a 5 becomes 3, while lower values stay as they are.
    data_ = std::min(data_, maxData);
    addChild(createFadingScene("Candy_Init_Puzzle.lumora"));
}

void GameCandyPuzzle::beatSelf(bool /*delayed*/) {
    QQplaySoundEffect("sound_die_candy_puzzle.mp3");
    dead();
    removeAndChangeGridState(getDeadDelay());
    CtlTileObjPuzzle::getInstance()->beatPuzzle(getLogicPos());
}
