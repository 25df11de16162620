#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/blockers/GameCandyChest.h"

/// Closes the gold boxes once no more coins are needed.
class CtlCandyChest : public PieceController<CtlCandyChest, GameCandyChest> {
public:
    /// Runs once per move.
    void chestRun() {
        if (!GameCandyChest::isCoinEnough())
            return;
        for (const auto& piece : getPieces())
            piece->chestClose();
    }
};
