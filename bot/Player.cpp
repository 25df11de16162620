#include "bot/Player.h"

#include <algorithm>

#include "Classes/UI/dialogs/LyGameLose.h"
#include "Classes/UI/dialogs/LyGameWin.h"
#include "Classes/UI/tutorial/TutorialNode.h"
#include "Classes/board/CtlGameScore.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/CtlMoveLimit.h"
#include "Classes/board/CtlWinCondition.h"
#include "Classes/effects/CtlGamePool.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/game.h"
#include "bot/MoveChooser.h"

namespace bot {

namespace {

/// A tap does nothing while a tutorial changes its step, or on a lit cell that it does not allow.
constexpr int mostTapsInVain = 100;
constexpr float secondsAfterTapInVain = 0.25f;

/// Loads what the loading screens have loaded on the way to a level.
void fillPools(int level) {
    CtlGamePool::getInstance()->initPool(level > 1 ? 1 : 0);
    if (level > 1)
        CtlGamePool::getInstance()->initPool();
}

/// Returns the fewest moves that were left before one of them.
int playMoves(Session& session) {
    int fewestLeft = CtlMoveLimit::getInstance()->getMoveLimit();
    for (int tapsInVain = 0; session.awaitTurn();) {
        session.beginStep();
        fewestLeft = std::min(fewestLeft, CtlMoveLimit::getInstance()->getMoveLimit());
        session.level().tap(chooseTap(session));
        if (!CtlGridMap::getInstance()->isGridMapStable()) {
            tapsInVain = 0;
            continue;
        }
        if (++tapsInVain == mostTapsInVain)
            throw Fault(game::_tutorial ? "the tutorial traps the player" : "the board takes no tap");
        session.level().wait(secondsAfterTapInVain);
    }
    return fewestLeft;
}

}  // namespace

Outcome playLevel(Session& session, Task& task, unsigned seed, const s_level_cfg* record) {
    fillPools(task.level);
    session.begin(task, seed);
    task.played++;
    session.beginStep();
    if (record)
        session.level().open(*record);
    else
        session.level().open(task.level);
    session.beginStep();
    session.level().skipIntro();
    const int moveLimit = CtlMoveLimit::getInstance()->getMoveLimit();
    const int fewestLeft = playMoves(session);

    session.beginStep();
    Outcome outcome{.won = CtlWinCondition::getInstance()->isGameWin(),
                    .scoreOfPlay = CtlGameScore::getInstance()->getScore()};
    if (outcome.won) {
        outcome.movesNeeded = moveLimit - fewestLeft + 1;
        session.await<LyGameWin>("the win dialog");
        // The win was stored before the bonus, with the score that this was to lead to.
        const int stored = PlayerData::getInstance()->getLevelMes(task.level)->score;
        if (stored != CtlGameScore::getInstance()->getScore())
            throw Fault("the win is stored with another score");
    } else {
        session.await<LyGameLose>("the lose dialog");
    }
    outcome.finalScore = CtlGameScore::getInstance()->getScore();
    (outcome.won ? task.won : task.lost)++;

    session.end();
    // This empties the pools. Effects draw random numbers when they are loaded, so full ones would change the
    // next play.
    session.checkPiles();
    return outcome;
}

Cell chooseTap(Session& session) {
    const std::vector<Cell>& lit = TutorialNode::_posList;
    if (game::_tutorial && !lit.empty())
        return lit[session.roll(lit.size())];
    return chooseMove(session.random());
}

}  // namespace bot
