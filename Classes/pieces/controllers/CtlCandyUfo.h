#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/items/GameCandyUfo.h"

/// Lets the lit candles burn down.
class CtlCandyUfo : public PieceController<CtlCandyUfo, GameCandyUfo> {
public:
    /// Runs once per move.
    void startCandyUfo() {
        for (const auto& piece : getPieces())
            piece->addstep();
    }
};
