/*
 * Builds a piece with default traits whose initUI and beatSelf do nothing.
 */
#pragma once

#include "Classes/pieces/GameCandy.h"

// TODO: not written yet.
class GameCandyEggMaker : public GameCandy {
public:
    GameCandyEggMaker() : GameCandy({}) {}

private:
    void initUI() override {}
    void beatSelf(bool) override {}
};
