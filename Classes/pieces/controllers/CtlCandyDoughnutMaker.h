#pragma once

#include "Classes/pieces/controllers/CtlCandyDoughnut.h"
#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/blockers/GameCandyDoughnutMaker.h"

/// Closes the doughnut makers once the board has all the doughnuts that the goal needs.
class CtlCandyDoughnutMaker : public PieceController<CtlCandyDoughnutMaker, GameCandyDoughnutMaker> {
public:
    /// Runs once per move.
    void doughnutMakerRun() {
        if (!CtlCandyDoughnut::getInstance()->isDoughnutEnough())
            return;
        for (const auto& piece : getPieces())
            piece->makerClose();
    }
};
