#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/GameCandyChest.h"

// TODO: not written yet.
class CtlCandyChest : public PieceController<CtlCandyChest, GameCandyChest> {
public:
    void chestRun() {}
};
