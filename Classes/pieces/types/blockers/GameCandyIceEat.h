#pragma once

#include <string>
#include <vector>

#include "Classes/pieces/FigureCandy.h"

/// A flower that spreads by eating the plain pieces beside it. One of one cell dies of a hit. One of 2 x 2
/// cells, whose data word is above 0, eats two pieces at once, takes five hits, and stops eating after the
/// third.
class GameCandyIceEat : public FigureCandy {
public:
    GameCandyIceEat();

    void setCandyZOrder() override { setLocalZOrder(isLarge() ? frontZOrder : frontZOrder - 1); }
    /// Eats a random neighbour, whose cell becomes a new flower. Returns false if it cannot.
    bool randomMove();

private:
    void initUI() override;
    std::string getIdle() const override;
    std::string onAnimationEnded(const std::string& ended) override;
    void onTap(const Cell& cell) override;
    void beatSelf(bool delayed) override;
    void onEntered() override;
    void eatCandy(const std::vector<Cell>& cells);
    bool isLarge() const { return data_ > 0; }
    /// The names of a large flower's animations begin with its stage.
    std::string getAnimation(const std::string& name) const {
        return isLarge() ? std::to_string(stage_) + "_" + name : name;
    }

    /// The hits that the flower can still take.
    int stage_ = 1;
};
