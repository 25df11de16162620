#pragma once

#include "Classes/board/CtlWinCondition.h"
#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/blockers/GameCandyToaster.h"

/// Closes the hives once no more bees are needed.
class CtlCandyToaster : public PieceController<CtlCandyToaster, GameCandyToaster> {
public:
    /// Runs once per move.
    void toastersClose() {
        if (CtlWinCondition::getInstance()->getRemaining(WIN_CANDY_TOAST) > 0)
            return;
        for (const auto& piece : getPieces())
            piece->toasterClose();
    }
};
