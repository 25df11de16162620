#pragma once

#include <string>

#include "Classes/pieces/FigureCandy.h"

/// A windmill that falls, and that a clear of its colour collects. It changes its colour with every move.
class GameCandyDiamond : public FigureCandy {
public:
    GameCandyDiamond();

    using FigureCandy::setColor;
    /// Turns to the colour in an animation.
    void setColor(CANDY_COLOR color) override;

private:
    void initUI() override;
    std::string getIdle() const override;
    std::string onAnimationEnded(const std::string& ended) override;
    void onTap(const Cell& cell) override;
    void beatSelf(bool delayed) override;

    /// A second windmill, in which the new colour arrives while the first loses the old one.
    engine::WeakPtr<Figure> changeFigure_;
    bool changing_ = false;
};
