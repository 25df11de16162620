/*
 * Builds a piece with default traits whose initUI and beatSelf do nothing.
 */
#pragma once

#include "Classes/pieces/GameCandy.h"

// TODO: not written yet.
class GameCandyPiggy : public GameCandy {
public:
    GameCandyPiggy() : GameCandy({}) {}

private:
    void initUI() override {}
    void beatSelf(bool) override {}
};
