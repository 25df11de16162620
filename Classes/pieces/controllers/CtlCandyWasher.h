#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/blockers/GameCandyWasher.h"

/// Counts the soap, and shuts the washers once the board has all the paper that the goal needs.
class CtlCandyWasher : public PieceController<CtlCandyWasher, GameCandyWasher> {
public:
    /// Returns whether the board has as much paper as the goal still needs, or the level has no such goal.
    static bool isPaperEnough();

    int getCurSoapNum() const { return count(&GameCandyWasher::isSoap); }
    /// Returns the number of washers.
    int getCurWasherNum() const { return count(&GameCandyWasher::isWasher); }
    /// Runs once per move.
    void washerRun();
};
