/*
 * Gives a piece with default traits, no picture and no hit reaction.
 */
#pragma once

#include "Classes/pieces/GameCandy.h"

// TODO: not written yet.
class GameCandyCoco : public GameCandy {
public:
    GameCandyCoco() : GameCandy({}) {}

private:
    void initUI() override {}
    void beatSelf(bool) override {}
};
