#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/GameCandySnow.h"

// TODO: not written yet.
class CtlCandySnow : public PieceController<CtlCandySnow, GameCandySnow> {
public:
    void startCandySnow() {}
};
