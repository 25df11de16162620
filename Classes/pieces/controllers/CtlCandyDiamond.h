#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/GameCandyDiamond.h"

// TODO: not written yet.
class CtlCandyDiamond : public PieceController<CtlCandyDiamond, GameCandyDiamond> {
public:
    void startCandyDiamond() {}
};
