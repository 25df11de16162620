#pragma once

#include "Classes/board/CtlWinCondition.h"
#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/items/GameCandyDoughnut.h"

/// Counts the doughnuts on the board, for the makers.
class CtlCandyDoughnut : public PieceController<CtlCandyDoughnut, GameCandyDoughnut> {
public:
    int getCurDoughnutNum() const { return getCount(); }
    /// Returns whether the board has as many doughnuts as the goal still needs, or the level has no such
    /// goal.
    bool isDoughnutEnough() const {
        return getCurDoughnutNum() >= CtlWinCondition::getInstance()->getRemaining(WIN_CANDY_DOUGHNUT);
    }
};
