#include "Classes/board/CtlGameLose.h"

#include <utility>

#include "Classes/UI/level/LyGame.h"
#include "Classes/board/CtlGameInput.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/CtlMoveLimit.h"
#include "Classes/board/CtlWinCondition.h"
#include "Classes/board/MonsterFeeding.h"
#include "Classes/board/ctlCandyReroll.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/game.h"
#include "Classes/pieces/controllers/CtlCandyClock.h"
#include "Classes/pieces/controllers/CtlCandyFilbertBig.h"
#include "Classes/pieces/controllers/CtlCandySuperBig.h"

namespace {

constexpr float dialogDelay = 0.5f;

bool areMovesOnTheirWay() {
    return CtlCandyClock::getInstance()->hasMovesOnTheirWay() && !CtlLevelData::getInstance()->isTimeLevel();
}

/// The board is at rest while these hits wait, but they may still meet a goal.
bool areHitsOnTheirWay() {
    return isFeedingMonster() || CtlCandyFilbertBig::getInstance()->isAnyRearing() ||
           CtlCandySuperBig::getInstance()->isAnyAttacking();
}

}  // namespace

bool CtlGameLose::checkPopGameLoseLy() {
    if (CtlMoveLimit::getInstance()->getMoveLimit() < 1 && !areMovesOnTheirWay() && !areHitsOnTheirWay())
        setGameLose(ctlCandyReroll::canOfferMove() ? LoseKind::OutOfMoves : LoseKind::NoMove);
    return loseStarted_;
}

void CtlGameLose::setGameLose(LoseKind kind) {
    if (CtlWinCondition::getInstance()->isGameWin() || std::exchange(loseStarted_, true))
        return;
    CtlGameInput::getInstance()->enableInput(false, INPUT_CONTROL_GAME_LOSE_MOVELIMIT);
    game::_lyGame->enableSetting(false);
    CtlAudioMgr::getInstance()->stopMusic();
    QQplaySoundEffect("sound_game_lose.mp3");
    game::_lyGame->scheduleOnce([kind](float) { game::_lyGame->onGameLose(kind); }, dialogDelay,
                                "SCHEDULE_ONCE_KEY_ONGAMELOSE");
}

void CtlGameLose::resetLost() {
    loseStarted_ = false;
    CtlGridMap::getInstance()->requestMoveCheck();
}
