/*
 * Builds a piece with default traits whose initUI and beatSelf do nothing.
 */
#pragma once

#include "Classes/pieces/GameCandy.h"

// TODO: not written yet.
class GameCandyMelon : public GameCandy {
public:
    GameCandyMelon() : GameCandy({}) {}

private:
    void initUI() override {}
    void beatSelf(bool) override {}
};
