/*
 * Gives a piece with default traits that draws nothing and ignores hits.
 */
#pragma once

#include "Classes/pieces/GameCandy.h"

// TODO: not written yet.
class GameCandyCage : public GameCandy {
public:
    GameCandyCage() : GameCandy({}) {}

private:
    void initUI() override {}
    void beatSelf(bool) override {}
};
