/*
 * Connects a piece to its figure: the end of an animation is answered by onAnimationEnded(), which
 * by default returns the idle, and a tap counts only while the piece is at rest. A figure with a
 * debut waits on the blank "null" animation until onEntered() starts it.
 */
#include "Classes/pieces/FigureCandy.h"

#include <utility>

void FigureCandy::candyShake(const Cell& cell) {
    if (isAtRest())
        onTap(cell);
}

Figure* FigureCandy::addFigure(const std::string& name, const std::string& atlas, float scale) {
    Figure* const figure = Figure::create(name, atlas, scale);
    figure->setPosition(getBlockOffset());
    addChild(figure);
    return figure;
}

void FigureCandy::showFigure(const std::string& name, const std::string& atlas, float scale) {
    setFigure(addFigure(name, atlas, scale));
    play(getIdle());
}

void FigureCandy::showDebutFigure(const std::string& name, const std::string& atlas, float scale) {
    debutPending_ = isAwaitingEntrance();
    setFigure(addFigure(name, atlas, scale));
    play(debutPending_ ? "null" : getIdle());
}

void FigureCandy::setFigure(Figure* figure) {
    figure_ = figure;
    // The end of "null" yields an empty name, so the figure stays blank instead of falling into
    // the idle.
    figure->followWith(
        this, [this](const std::string& ended) { return ended == "null" ? "" : onAnimationEnded(ended); });
}

void FigureCandy::play(const std::string& animation) {
    if (figure_)
        figure_->play(animation);
}

void FigureCandy::onEntered() {
    // Clearing the flag lets the debut play only once.
    if (std::exchange(debutPending_, false))
        play("debut");
}
