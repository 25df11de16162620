#pragma once

#include <string>

#include "Classes/pieces/FigureCandy.h"

/// An egg that falls. The first hit hatches a bird in the colour of that hit, and the next hit of that colour
/// collects the bird. Its data word is 2 for the egg, and 1 for the bird.
class GameCandyBird : public FigureCandy {
public:
    GameCandyBird();

    int getRealNum() const override { return isEgg() ? 0 : 1; }
    using FigureCandy::setColor;
    /// Replaces a colour that no bird has by one of the level's.
    void setColor(CANDY_COLOR color) override;

private:
    void initUI() override;
    std::string getIdle() const override;
    void onTap(const Cell& cell) override;
    void beatSelf(bool delayed) override;
    bool takesNeighborHit(const GameCandy& dying, const Cell& cell) override;
    void hatch();
    void showDeadEfx() override;
    bool isEgg() const { return data_ > 1; }
    std::string getAnimation() const { return "egg_" + std::to_string(color_) + "_"; }
};
