#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/GameCandyWasher.h"

// TODO: not written yet.
class CtlCandyWasher : public PieceController<CtlCandyWasher, GameCandyWasher> {
public:
    void washerRun() {}
    int getCurSoapNum() const { return 0; }
};
