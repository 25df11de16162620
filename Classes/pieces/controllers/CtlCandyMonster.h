#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/GameCandyMonster.h"

// TODO: not written yet.
class CtlCandyMonster : public PieceController<CtlCandyMonster, GameCandyMonster> {
public:
    void startCandyMonster() {}
};
