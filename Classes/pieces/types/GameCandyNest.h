#pragma once

#include "Classes/pieces/GameCandy.h"

// TODO: not written yet.
class GameCandyNest : public GameCandy {
public:
    GameCandyNest() : GameCandy({}) {}

private:
    void initUI() override {}
    void beatSelf(bool) override {}
};
