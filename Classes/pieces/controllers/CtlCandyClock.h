#pragma once

#include "Classes/pieces/controllers/PieceController.h"
#include "Classes/pieces/types/candies/GameCandyClock.h"

/// Counts the clocks down, and remembers that one has been cleared, which makes a tap free.
class CtlCandyClock : public PieceController<CtlCandyClock, GameCandyClock> {
public:
    void init() {
        PieceController::init();
        resetClockWinNum();
    }

    /// Counts each clock down by one. It runs once per move.
    void candyClockRun() {
        for (const auto& clock : getPieces())
            clock->reduceCloNum();
    }

    /// The moves of the clocks that have been cleared since the last tap was paid for.
    int getClockWinNum() const { return wonMoves_; }
    void addClockWinNum(int moves) { wonMoves_ += moves; }
    void resetClockWinNum() { wonMoves_ = 0; }

private:
    int wonMoves_ = 0;
};
