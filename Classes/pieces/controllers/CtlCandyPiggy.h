#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/GameCandyPiggy.h"

// TODO: not written yet.
class CtlCandyPiggy : public PieceController<CtlCandyPiggy, GameCandyPiggy> {
public:
    void startCandyPiggy() {}
};
