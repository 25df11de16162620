#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/GameCandyIceEat.h"

// TODO: not written yet.
class CtlCandyIceEat : public PieceController<CtlCandyIceEat, GameCandyIceEat> {
public:
    void candyIceEatRun() {}
};
