#pragma once

#include <string>

#include "Classes/pieces/FigureCandy.h"

/// A ghost that falls. A green one changes places with a neighbour in every move, until any hit stops it.
/// After that, only effects take its lives, and the last collects it.
///
/// The low four bits of the data word are its lives, and bit 4 makes it green.
class GameCandyPiggy : public FigureCandy {
public:
    GameCandyPiggy();

    int getRealNum() const override { return lives_ == 1 ? 1 : 0; }
    /// Changes places with a random neighbour that can fall, if the ghost is green and has one.
    void moveToNext();
    /// Returns true while the ghost is green, so that it wanders and a clear beside it hits it.
    bool canSwap() const { return green_; }

private:
    void initUI() override;
    std::string getIdle() const override;
    void onTap(const Cell& cell) override;
    void beatSelf(bool delayed) override;
    bool takesNeighborHit(const GameCandy& /*dying*/, const Cell& /*cell*/) override { return canSwap(); }
    void swapWith(GameCandy* partner);
    void playVoice() const;
    std::string getColorName() const { return green_ ? "green" : lives_ < 2 ? "white" : "purple"; }

    bool green_ = false;
    int lives_ = 1;
    /// From the hit that has stopped it to the next, it has the voice of a ghost with one life.
    bool startled_ = false;
};
