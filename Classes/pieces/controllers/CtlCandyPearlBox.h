#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/items/GameCandyPearlBox.h"

/// Opens and shuts the shells.
class CtlCandyPearlBox : public PieceController<CtlCandyPearlBox, GameCandyPearlBox> {
public:
    /// Returns the number of shells on the board.
    int getCurPearBoxNum() const { return getCount(); }

    /// Runs once per move.
    void startCandyPearlBox() {
        for (const auto& piece : getPieces())
            piece->switchStatus();
    }
};
