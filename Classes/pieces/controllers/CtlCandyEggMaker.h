#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/GameCandyEggMaker.h"

// TODO: not written yet.
class CtlCandyEggMaker : public PieceController<CtlCandyEggMaker, GameCandyEggMaker> {
public:
    void eggMakerRun() {}
};
