#pragma once

#include <string>

#include "Classes/pieces/FigureCandy.h"

/// A bag that falls. Its data word counts the hits that it still needs. The first must be of its colour, if
/// it has one.
class GameCandyGift : public FigureCandy {
public:
    GameCandyGift();

    int getRealNum() const override { return data_ == 1 ? 1 : 0; }

private:
    void initUI() override;
    std::string getIdle() const override;
    std::string onAnimationEnded(const std::string& ended) override;
    void onTap(const Cell& cell) override;
    void beatSelf(bool delayed) override;
    void burst();
};
