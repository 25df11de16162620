#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/GameCandyUfo.h"

// TODO: not written yet.
class CtlCandyUfo : public PieceController<CtlCandyUfo, GameCandyUfo> {
public:
    void startCandyUfo() {}
};
