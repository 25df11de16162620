/*
 * Runs the end of a lost level. The board's own check, a direct call and a reshuffle all lead to
 * start(), which gives a win precedence, lets a loss begin only once and blocks input.
 * showGameLose() then plays the ending, and a scheduled callback hands the kind of loss to the
 * level screen.
 */
#include "Classes/board/CtlGameLose.h"

#include <utility>

#include "Classes/board/CtlGameInput.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/CtlMoveLimit.h"
#include "Classes/board/CtlWinCondition.h"
#include "Classes/board/LevelScreen.h"
#include "Classes/board/LossHold.h"
#include "Classes/board/ctlCandyReroll.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/game.h"
#include "Classes/pieces/types/candies/GameCandyClock.h"

namespace {

constexpr float dialogDelay = 0.5f;
constexpr float dialogDelayAfterClocks = 2.3f;

void openDialogAfter(float delay, LoseKind kind) {
    game::_lyGame->scheduleOnce([kind](float) { game::_lyGame->onGameLose(kind); }, delay,
                                "SCHEDULE_ONCE_KEY_ONGAMELOSE");
}

// Only clocks whose data has fallen below 1 ring. The sounds start at 0, 0.5 and 1 second, and the
// dialog follows 2.3 seconds after this call.
void ringClocks() {
    for (const CtlGrid& grid : CtlGridMap::getInstance()->getGrids()) {
        GameCandy* const candy = grid.getCandy();
        if (candy && candy->getType() == CANDY_TYPE_CLOCK && candy->getData() < 1)
            static_cast<GameCandyClock*>(candy)->showLoseAnim();
    }
    CtlAudioMgr* const audio = CtlAudioMgr::getInstance();
    audio->stopMusic();
    audio->playEffect("sound_clock_lose.mp3");
    audio->playEffectForDelay("sound_game_lose.mp3", 0.5f);
    audio->playEffectForDelay("sound_clock_lose_2.mp3", 1);
    openDialogAfter(dialogDelayAfterClocks, LoseKind::Clocks);
}

}  // namespace

bool CtlGameLose::checkPopGameLoseLy() {
    // With no moves left, the kind tells whether a reshuffle could still offer a move.
    if (CtlMoveLimit::getInstance()->getMoveLimit() < 1 && !LossHold::isAny())
        setGameLose(ctlCandyReroll::canOfferMove() ? LoseKind::OutOfMoves : LoseKind::NoMove);
    return loseStarted_;
}

void CtlGameLose::setGameLose(LoseKind kind) {
    start(kind, INPUT_CONTROL_GAME_LOSE_MOVELIMIT);
}

void CtlGameLose::gameLoseByReroll() {
    start(LoseKind::OutOfMoves, INPUT_CONTROL_GAME_LOSE_REROLL);
}

void CtlGameLose::start(LoseKind kind, const char* inputControl) {
    // Soap may have held up the win, but a level whose goals are all met is not lost. Where soap has yet to
    // lay the first paper, nothing was met.
    if (CtlWinCondition::getInstance()->isHeldUpBySoap())
        CtlWinCondition::getInstance()->checkAllConditionDone();
    // The order matters: after a win the exchange is not reached, so the flag stays clear.
    // Otherwise the flag is set, and its old value turns a second loss away.
    if (CtlWinCondition::getInstance()->isGameWin() || std::exchange(loseStarted_, true))
        return;
    // The reason depends on the caller, so whoever unblocks the input must remove the same one.
    CtlGameInput::getInstance()->enableInput(false, inputControl);
    game::_lyGame->enableSetting(false);
    showGameLose(kind);
}

void CtlGameLose::showGameLose(LoseKind kind) {
    if (kind == LoseKind::Clocks) {
        game::_lyGame->iPlayAnim(
            "end", [](float) { ringClocks(); }, "LYGAMELOSE_ANIM_CLOCK");
        return;
    }
    CtlAudioMgr::getInstance()->stopMusic();
    QQplaySoundEffect("sound_game_lose.mp3");
    openDialogAfter(dialogDelay, kind);
}

void CtlGameLose::resetLost() {
    // CtlGridMap::update() returns at once while this flag is set.
    loseStarted_ = false;
    CtlGridMap::getInstance()->requestMoveCheck();
}
