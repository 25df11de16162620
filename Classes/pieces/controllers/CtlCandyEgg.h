#pragma once

#include "Classes/board/CtlWinCondition.h"
#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/items/GameCandyEgg.h"

/// Counts the mushrooms on the board, for the trees.
class CtlCandyEgg : public PieceController<CtlCandyEgg, GameCandyEgg> {
public:
    int getCurEggNum() const { return getCount(); }
    /// Returns whether the board has as many mushrooms as the goal still needs, or the level has no such
    /// goal.
    bool isEggEnough() const {
        return getCount() >= CtlWinCondition::getInstance()->getRemaining(WIN_CANDY_EGG);
    }
};
