#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/GameCandyToaster.h"

// TODO: not written yet.
class CtlCandyToaster : public PieceController<CtlCandyToaster, GameCandyToaster> {
public:
    void toastersClose() {}
};
