#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/blockers/GameCandySnow.h"

/// Lets the rabbits hop. A piece is registered while it has a rabbit.
class CtlCandySnow : public PieceController<CtlCandySnow, GameCandySnow> {
public:
    /// Runs once per move.
    void startCandySnow() {
        for (const auto& piece : getPieces())
            piece->rabbitRun();
    }
};
