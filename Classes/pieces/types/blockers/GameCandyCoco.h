#pragma once

#include <string>

#include "Classes/pieces/FigureCandy.h"

/// A crate that stays where it is. Each hit takes one of its layers, which the data word counts. A coloured
/// crate is hit only by candies of its colour, and by effects.
class GameCandyCoco : public FigureCandy {
public:
    GameCandyCoco();

    int getRealNum() const override { return data_ == 1 ? 1 : 0; }

private:
    void initUI() override;
    std::string getIdle() const override;
    void onTap(const Cell& cell) override;
    void beatSelf(bool delayed) override;
    void shatter();
    /// Returns the name of the idle for the crate's colour and layers, with which its other animations end.
    std::string getLook() const;
};
