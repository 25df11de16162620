/*
 * Runs a hive that hits do not use up. A hit passes through beatSelf(), which holds the cells and,
 * after a delay, has makeToast() count a bee for the goal. Hits are ignored once the goal needs no
 * more or toasterClose() has set closed_.
 */
#include "Classes/pieces/types/blockers/GameCandyToaster.h"

#include <utility>

#include "Classes/board/CtlWinCondition.h"
#include "Classes/board/LossHold.h"
#include "Classes/pieces/controllers/CtlCandyToaster.h"

namespace {

constexpr float figureScale = 1.2f;

}  // namespace

GameCandyToaster::GameCandyToaster()
    : FigureCandy({.keepsColor = true,
                   .fixed = true,
                   .neighborRule = NeighborRule::SameColor,
                   .goal = WIN_CANDY_TOAST}) {}

void GameCandyToaster::initUI() {
    CtlCandyToaster::getInstance()->registerCandy(this);
    showFigure("hive", "hive", figureScale);
}

std::string GameCandyToaster::getIdle() const {
    return getAnimation(closed_ ? "_2" : "_1");
}

void GameCandyToaster::onTap(const Cell& /*cell*/) {
    wobble();
}

bool GameCandyToaster::ignoresHits() const {
    return closed_ || CtlWinCondition::getInstance()->getRemaining(WIN_CANDY_TOAST) < 1;
}

void GameCandyToaster::beatSelf(bool /*delayed*/) {
    if (ignoresHits())
        return;
    const float delay = getDeadDelay();
    holdCellsFor(delay);
    // The callback owns the hold, which thus lasts for as long as the bee is still to be counted.
    afterEachHit(delay, [this, hold = LossHold()] { makeToast(); });
}

void GameCandyToaster::makeToast() {
    // Asked again here, since earlier hits may have met the goal during the delay.
    if (CtlWinCondition::getInstance()->checkCandyCondition(this, true))
        play("goal_" + std::to_string(color_));
}

void GameCandyToaster::toasterClose() {
    // A repeated call finds closed_ already set and does not replay the closing.
    if (!std::exchange(closed_, true))
        play(getAnimation("_1to2"));
}
