#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/GameCandyFilbert.h"

// TODO: not written yet.
class CtlCandyFilbert : public PieceController<CtlCandyFilbert, GameCandyFilbert> {
public:
    int checkNeedCreateFilbert() { return -1; }
    bool isMaxFilbertNum() const { return true; }
};
