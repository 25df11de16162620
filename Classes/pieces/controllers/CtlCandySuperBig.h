#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/animals/GameCandySuperBig.h"

/// Lets the giant animals crush what holds them up.
class CtlCandySuperBig : public PieceController<CtlCandySuperBig, GameCandySuperBig> {
public:
    /// Runs once per move.
    void overwhelmBelowCandy() {
        for (const auto& piece : getPieces())
            piece->checkOverwhelmData();
    }
};
