#pragma once

#include <string>

#include "Classes/pieces/FigureCandy.h"

/// A mushroom that falls. Its data word counts the hits that it still needs.
class GameCandyEgg : public FigureCandy {
public:
    GameCandyEgg();

    int getRealNum() const override { return data_ < 2 ? 1 : 0; }

private:
    void initUI() override;
    std::string getIdle() const override;
    void onTap(const Cell& cell) override;
    void beatSelf(bool delayed) override;
    /// There are two looks: with the outer cap, and without.
    std::string getAnimation(const std::string& name) const { return name + (data_ > 1 ? "_2" : "_1"); }
};
