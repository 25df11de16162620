/*
 * Builds a piece with default traits whose initUI and beatSelf do nothing.
 */
#pragma once

#include "Classes/pieces/GameCandy.h"

// TODO: not written yet.
class GameCandyMelonBig : public GameCandy {
public:
    GameCandyMelonBig() : GameCandy({}) {}

private:
    void initUI() override {}
    void beatSelf(bool) override {}
};
