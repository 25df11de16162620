/*
 * Wears a mushroom down by its data word, which also chooses between its two looks. Each hit above
 * 1 lowers the word and keeps the piece, and the hit at 1 collects and removes it.
 */
#include "Classes/pieces/types/items/GameCandyEgg.h"

#include "Classes/board/level/CtlCandyNum.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/pieces/controllers/CtlCandyEgg.h"

namespace {

constexpr float removalDelay = 0.6f;

}  // namespace

GameCandyEgg::GameCandyEgg()
    : FigureCandy({.drops = true,
                   .keepsColor = true,
                   .releasesCell = true,
                   .neighborRule = NeighborRule::SameColor,
                   .goal = WIN_CANDY_EGG}) {}

void GameCandyEgg::initUI() {
    countAsItem(CtlCandyNumEgg::getInstance());
    CtlCandyEgg::getInstance()->registerCandy(this);
    // The entrance shows the outer cap, so a mushroom without one only fades in.
    if (data_ > 1)
        showDebutFigure("mushroom", "mushroom");
    else
        showFigure("mushroom", "mushroom");
}

std::string GameCandyEgg::getIdle() const {
    return getAnimation("normal");
}

void GameCandyEgg::onTap(const Cell& /*cell*/) {
    QQplaySoundEffect(rustle);
    // Every number above 1 shares the ending "_2", so going from 3 to 2 changes no look, and going
    // from 2 to 1 does.
    play(getAnimation("tap"));
}

void GameCandyEgg::beatSelf(bool /*delayed*/) {
    if (data_ > 1) {
        QQplaySoundEffect("sound_candy_mushroom_1.mp3");
        // Lowered before the animation starts, so a later getIdle already names the new look. At 0
        // a hit does nothing.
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
