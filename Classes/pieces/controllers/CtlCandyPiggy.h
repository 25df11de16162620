#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/monsters/GameCandyPiggy.h"

/// Lets the green ghosts wander.
class CtlCandyPiggy : public PieceController<CtlCandyPiggy, GameCandyPiggy> {
public:
    /// Runs once per move.
    void startCandyPiggy() {
        for (const auto& piece : getPieces())
            piece->moveToNext();
    }
};
