#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/monsters/GameCandyMonster.h"

/// Counts down the rest of the knights that have raised their shields.
class CtlCandyMonster : public PieceController<CtlCandyMonster, GameCandyMonster> {
public:
    /// Runs once per move.
    void startCandyMonster() {
        for (const auto& piece : getPieces())
            piece->passRestingMove();
    }
};
