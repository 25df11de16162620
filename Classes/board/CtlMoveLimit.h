#pragma once

#include "Classes/game/Singleton.h"

/// Counts the level's moves, and keeps the level screen's label up to date.
class CtlMoveLimit : public Singleton<CtlMoveLimit> {
public:
    /// Takes the number of moves from CtlLevelData.
    void init();
    void exit() {}

    /// Returns the moves that are left.
    int getMoveLimit() const { return left_; }
    /// Returns the moves that the player has made.
    int getUseMoveLimit() const { return used_; }

    /// Spends a move, and warns the player when ten or five are left. Does nothing when none is left.
    void reduceMoveNum();
    /// Takes off a move that is turned into score after a win. It does not count as made.
    void reduceMoveNumScore();
    /// Adds moves. Does nothing in a time level.
    void addMoveLimit(int moves);

private:
    int left_ = 0;
    int used_ = 0;
};
