/*
 * Runs a piece that takes several hits, with data_ as the number of hits left. A hit above 1 takes
 * one off and plays an animation; the hit at 1 collects the piece and removes it. The idle and tap
 * animations are named after data_ too.
 */
#include "Classes/pieces/types/GameCandyEgg.h"

#include "Classes/board/level/CtlCandyNum.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/pieces/controllers/CtlCandyEgg.h"

namespace {

constexpr float removalDelay = 0.6f;

}  // namespace

GameCandyEgg::GameCandyEgg()
    : FigureCandy({.moves = true,
                   .drops = true,
                   .keepsColor = true,
                   .neighborRule = NeighborRule::SameColor,
                   .goal = WIN_CANDY_EGG}) {}

void GameCandyEgg::initUI() {
    countAsItem(CtlCandyNumEgg::getInstance());
    CtlCandyEgg::getInstance()->registerCandy(this);
    showDebutFigure("mushroom", "mushroom");
}

std::string GameCandyEgg::getIdle(const std::string& /*ended*/) {
    return "normal_" + std::to_string(data_);
}

void GameCandyEgg::onTap(const Cell& /*cell*/) {
    QQplaySoundEffect("sound_die_candy_flower.mp3");
    play("tap_" + std::to_string(data_));
}

// With data_ at 3, two hits bring it to 1 and the third removes the piece. At 0 a hit does
// nothing.
void GameCandyEgg::beatSelf(bool /*delayed*/) {
    if (data_ > 1) {
        QQplaySoundEffect("sound_candy_mushroom_1.mp3");
        data_--;
        play("beat");
        holdCellsFor(getDeadDelay());
    } else if (data_ == 1) {
        dead();
        QQplaySoundEffect("sound_candy_mushroom_2.mp3");
        collectItem();
        removeAndChangeGridState(removalDelay);
    }
}
