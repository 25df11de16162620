/*
 * Gives a piece with default traits, no picture and no hit reaction.
 */
#pragma once

#include "Classes/pieces/GameCandy.h"

// TODO: not written yet.
class GameCandyCandyjar : public GameCandy {
public:
    GameCandyCandyjar() : GameCandy({}) {}

private:
    void initUI() override {}
    void beatSelf(bool) override {}
};
