#pragma once

#include "Classes/board/level/LevelRecord.h"
#include "bot/Session.h"

namespace bot {

/// How a level has ended.
struct Outcome {
    static constexpr int endless = 1000;

    bool won = false;
    /// The smallest limit with which the same moves would have won, or `endless` after a loss. Clocks that
    /// add moves are taken into account.
    int movesNeeded = endless;
    /// The score when the last goal was met, and with the bonus of the win.
    int scoreOfPlay = 0;
    int finalScore = 0;
};

/// Plays the task's level like a sensible player, without boosters, until its win or lose dialog is up, and
/// counts the result in the task. With a record, that takes the place of the level in the sample content.
/// The play depends only on the level and the seed. Throws a Fault if something is wrong.
Outcome playLevel(Session& session, Task& task, unsigned seed, const s_level_cfg* record = nullptr);

/// Returns the cell that such a player taps next: one that the tutorial lights, or else the best move.
Cell chooseTap(Session& session);

}  // namespace bot
