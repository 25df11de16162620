#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/GameCandyDoughnutMaker.h"

// TODO: not written yet.
class CtlCandyDoughnutMaker : public PieceController<CtlCandyDoughnutMaker, GameCandyDoughnutMaker> {
public:
    void doughnutMakerRun() {}
};
