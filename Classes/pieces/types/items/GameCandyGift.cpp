/*
 * Counts hits down in data_ and bursts the bag on the last one. Earlier hits only hold the cells
 * briefly, lift the bag and play an animation, at whose end onAnimationEnded puts the drawing
 * order back.
 */
#include "Classes/pieces/types/items/GameCandyGift.h"

#include <utility>

#include "Classes/board/level/CtlCandyNum.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/CtlAudioMgr.h"

namespace {

constexpr float figureScale = 0.6f;
constexpr float burstSeconds = 1.0f / 3;
/// Over all plain pieces.
constexpr int hitZOrder = 33;

}  // namespace

GameCandyGift::GameCandyGift()
    : FigureCandy({.drops = true,
                   .keepsColor = true,
                   .releasesCell = true,
                   .neighborRule = NeighborRule::SameColor,
                   .goal = WIN_CANDY_GIFT}) {}

void GameCandyGift::initUI() {
    countAsItem(CtlCandyNumGift::getInstance());
    showFigure("diamondbag", "diamondbag", figureScale);
}

std::string GameCandyGift::getIdle() const {
    return "normal_" + std::to_string(color_) + "_1";
}

std::string GameCandyGift::onAnimationEnded(const std::string& /*ended*/) {
    setCandyZOrder();
    return {};
}

void GameCandyGift::onTap(const Cell& /*cell*/) {
    QQplaySoundEffect(refusal);
}

void GameCandyGift::beatSelf(bool /*delayed*/) {
    // A bag with data word 2 loses its colour on the first hit and bursts on the second.
    if (data_ == 1) {
        burst();
    } else if (data_ > 1) {
        data_--;
        playHitSound("sound_candy_merge_gift.mp3");
        holdCellsFor(shortDelay);
        setLocalZOrder(hitZOrder);
        // The exchange names the animation by the old colour and clears it in the same step, so
        // later hits find no colour to match.
        play("beat_" + std::to_string(std::exchange(color_, CANDY_COLOR_NONE)) + "_1");
    }
}

void GameCandyGift::burst() {
    playHitSound("sound_die_candy_gift.mp3");
    collectItem();
    play("beat_2");
    // It counts only when it has burst. The held cell keeps the level from being lost meanwhile.
    leaveCells();
    after(burstSeconds, "GameCandyGift_dead", [this] {
        releaseCellsAfterHit();
        dead();
        // Stays last, since the steps before it still use the piece.
        removeSelf();
    });
}
