#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/items/GameCandyDiamond.h"

/// Turns the windmills through the colours of the level's first spawn rule.
class CtlCandyDiamond : public PieceController<CtlCandyDiamond, GameCandyDiamond> {
public:
    /// Gives each windmill the next of those colours. It runs once per move.
    void startCandyDiamond();
};
