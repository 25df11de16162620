#pragma once

#include "Classes/pieces/GameCandy.h"

// TODO: not written yet.
class GameCandyNest : public GameCandy {
public:
    GameCandyNest() : GameCandy({}) {}

    /// Returns the colour of the bird that is leaving.
    CANDY_COLOR getBeatColor() const { return CANDY_COLOR_NONE; }

private:
    void initUI() override {}
    void beatSelf(bool) override {}
};
