#pragma once

#include "Classes/pieces/controllers/CtlCandyEgg.h"
#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/blockers/GameCandyEggMaker.h"

/// Closes the mushroom trees once the board has all the mushrooms that the goal needs.
class CtlCandyEggMaker : public PieceController<CtlCandyEggMaker, GameCandyEggMaker> {
public:
    /// Runs once per move.
    void eggMakerRun() {
        if (!CtlCandyEgg::getInstance()->isEggEnough())
            return;
        for (const auto& piece : getPieces())
            piece->eggMakerClose();
    }
};
