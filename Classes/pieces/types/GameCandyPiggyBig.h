/*
 * Builds a piece with default traits whose initUI and beatSelf do nothing.
 */
#pragma once

#include "Classes/pieces/GameCandy.h"

// TODO: not written yet.
class GameCandyPiggyBig : public GameCandy {
public:
    GameCandyPiggyBig() : GameCandy({}) {}

private:
    void initUI() override {}
    void beatSelf(bool) override {}
};
