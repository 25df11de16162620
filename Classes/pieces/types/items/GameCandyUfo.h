#pragma once

#include <string>

#include "Classes/pieces/FigureCandy.h"

/// A candle that falls. A hit lights it, and a second hit by the end of the next move collects it; otherwise
/// it goes out. Its data word is 1 while it is lit, and counts the hits that it needs.
class GameCandyUfo : public FigureCandy {
public:
    GameCandyUfo();

    int getRealNum() const override { return isLit() ? 1 : 0; }
    /// Lets the candle burn for one move.
    void addstep();
    /// Returns the moves for which it has burned.
    int getStep() const { return steps_; }
    /// Puts the candle out, if it is lit.
    void poweroff();

private:
    void initUI() override;
    std::string getIdle() const override;
    void onTap(const Cell& cell) override;
    void beatSelf(bool delayed) override;
    bool isLit() const { return data_ == 1; }

    /// The moves that have ended since the candle was lit.
    int steps_ = 0;
};
