/*
 * Runs a windmill on two figures, so that a change of colour can play as two animations at once.
 * setColor starts both and sets changing_, and the end of an animation hides the second figure and
 * returns the first to idle.
 */
#include "Classes/pieces/types/items/GameCandyDiamond.h"

#include <utility>

#include "Classes/board/level/CtlCandyNum.h"
#include "Classes/pieces/Variants.h"
#include "Classes/pieces/controllers/CtlCandyDiamond.h"

namespace {

constexpr float figureScale = 0.8f;
constexpr float removalDelay = 0.1f;

}  // namespace

GameCandyDiamond::GameCandyDiamond()
    : FigureCandy({.drops = true,
                   .keepsColor = true,
                   .neighborRule = NeighborRule::SameColor,
                   .goal = WIN_CANDY_DIAMOND}) {}

void GameCandyDiamond::initUI() {
    countAsItem(CtlCandyNumCandyDiamond::getInstance());
    // Windmills of other colours still count as items, but are not registered with this
    // controller.
    if (isOrdinaryColor(color_))
        CtlCandyDiamond::getInstance()->registerCandy(this);
    showFigure("windmill", "windmill", figureScale);
    changeFigure_ = addFigure("windmill", "windmill", figureScale);
    changeFigure_->setVisible(false);
}

std::string GameCandyDiamond::getIdle() const {
    return variantOf(std::to_string(color_) + "_normal_", 2);
}

std::string GameCandyDiamond::onAnimationEnded(const std::string& /*ended*/) {
    if (std::exchange(changing_, false))
        changeFigure_->setVisible(false);
    return getIdle();
}

void GameCandyDiamond::onTap(const Cell& /*cell*/) {
    // A tap during a change would replace the animation that is taking the old colour away.
    if (!changing_)
        play(std::to_string(color_) + "_tap");
}

void GameCandyDiamond::setColor(CANDY_COLOR color) {
    changing_ = true;
    // The exchange stores the new colour and names the old one. From 2 to 5, this figure plays
    // "2toall" and the second "allto5".
    play(std::to_string(std::exchange(color_, color)) + "toall");
    changeFigure_->setVisible(true);
    changeFigure_->play("allto" + std::to_string(color));
}

void GameCandyDiamond::beatSelf(bool /*delayed*/) {
    dead();
    collectItem();
    removeAndChangeGridState(getDeadDelay(removalDelay));
}
