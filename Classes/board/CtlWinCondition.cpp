/*
 * Keeps what is left of each goal in a list parallel to the goals of CtlLevelData, so an index
 * found in one serves for the other. Counted pieces and tile objects lower an entry at once and
 * send a flight or refresh the goal's cell. When no entry is above zero the level is marked as won
 * and input is blocked, but the ending starts only with a later call of checkPopGameWinLy(). From
 * there, timers on the board view lead through the wait for flights, the bonus banner, the
 * countdown of moves and the dialog.
 */
#include "Classes/board/CtlWinCondition.h"

#include <algorithm>

#include "Classes/board/BoardView.h"
#include "Classes/board/CellGoal.h"
#include "Classes/board/CtlCandyIdel.h"
#include "Classes/board/CtlGameInput.h"
#include "Classes/board/CtlGameScore.h"
#include "Classes/board/CtlMoveLimit.h"
#include "Classes/board/LevelScreen.h"
#include "Classes/board/LossHold.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/effects/CtlGamePool.h"
#include "Classes/effects/collect/ColEfxFactory.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/game.h"
#include "Classes/pieces/controllers/CtlCandyWasher.h"
#include "engine/app/Director.h"
#include "engine/events/EventDispatcher.h"

namespace {

constexpr WIN_CANDY alwaysFlying[] = {
    WIN_CANDY_DROP_1,     WIN_CANDY_DROP_2,     WIN_CANDY_DROP_3,     WIN_CANDY_DROP_4,   WIN_CANDY_DROP_5,
    WIN_CANDY_DROP_6,     WIN_CANDY_DROP_7,     WIN_CANDY_DROP_8,     WIN_CANDY_DOUGHNUT, WIN_CANDY_NEST,
    WIN_CANDY_PIGGY,      WIN_CANDY_GIFT,       WIN_CANDY_EGG,        WIN_CANDY_COIN,     WIN_CANDY_BALL,
    WIN_CANDY_DROP_BIG_1, WIN_CANDY_DROP_BIG_2, WIN_CANDY_DROP_BIG_3, WIN_CANDY_PEARL,
};

constexpr char waitForFlightsKey[] = "SCHEDULE_KEY_CHECK_WIN_CONDITION";
constexpr char moveScoreKey[] = "SCHEDULE_KEY_ADDMOVESCORE";

// The times of the win sequence, in seconds.
constexpr float flightPollInterval = 0.1f;
// After this time the count of flights is set to zero, so a flight that does not land cannot hold
// up the ending.
constexpr float longestWaitForFlights = 7;
constexpr float bonusDelay = 0.6f;
constexpr float bonusSeconds = 8.0f / 3;
constexpr float dialogDelay = 0.3f;
constexpr float secondsPerMove = 1.0f / 60;

/// Over the board, under the dialogs.
constexpr int bannerZOrder = 30;

// Each move that is left scores the first at once, and the second when the counter takes it off.
constexpr int bonusPerMove = 1750;
// Together with the part scored at once, a move is worth 1750 + 250 = 2000.
constexpr int bonusPerCountedMove = 250;

/// Returns the bonus for the moves that are left. The cells that no move is left for score as one group.
int bonusAtOnce() {
    const int moves = CtlMoveLimit::getInstance()->getMoveLimit();
    // With 60 tiles and 5 moves left, 55 cells score as a group. The clamp covers having more
    // moves than tiles.
    const int cells = std::max(game::_IG_TileMap->getTileNum() - moves, 0);
    return bonusPerMove * moves + CtlGameScore::scoreOfGroup(cells);
}

/// Stores the win with the score that the celebration will lead to.
void storeWin() {
    // Must run before the countdown, since it reads the moves that are still left. With 5 moves it
    // adds 5 * 1750 and the group's score, then 5 * 250 for the countdown to come.
    const CtlGameScore& score = *CtlGameScore::getInstance();
    const int total =
        score.getScore() + bonusAtOnce() + bonusPerCountedMove * CtlMoveLimit::getInstance()->getMoveLimit();
    game::_lyGame->recordWin(total, score.getStarOf(total));
}

}  // namespace

// The listeners are added here and not in init(), so starting another level does not add them
// twice. An event that comes while no goals are loaded finds the list empty and changes nothing.
CtlWinCondition::CtlWinCondition() {
    engine::EventDispatcher* const events = engine::Director::getInstance()->getEventDispatcher();
    events->addCustomEventListener(EVENT_ICEEATE_EATCANDY, this,
                                   [this](engine::EventCustom*) { updateGoalNum(WIN_CANDY_ICE_EAT, 1); });
    events->addCustomEventListener(EVENT_SOAP_MAKEBUBBLE, this,
                                   [this](engine::EventCustom*) { updateGoalNum(WIN_CANDY_PAPER, 1); });
}

void CtlWinCondition::init() {
    // Clears the goals and flags of the level before; otherwise the new counts would be appended
    // to the old ones.
    exit();
    for (const LevelGoal& goal : CtlLevelData::getInstance()->getWinCondition())
        remaining_.push_back(goal.count);
}

void CtlWinCondition::exit() {
    remaining_.clear();
    flightsInAir_ = {};
    heldUpBySoap_ = false;
    won_ = false;
    winStarted_ = false;
}

// ---- Goals

bool CtlWinCondition::needForceFly(WIN_CANDY kind) {
    return std::count(std::begin(alwaysFlying), std::end(alwaysFlying), kind) > 0;
}

int CtlWinCondition::getConditionIndex(WIN_CANDY kind) const {
    const auto& goals = CtlLevelData::getInstance()->getWinCondition();
    for (size_t i = 0; i < goals.size(); i++) {
        // If two goals had the same kind, the first would get all the counts.
        if (goals[i].kind == kind)
            return static_cast<int>(i);
    }
    return -1;
}

int CtlWinCondition::getRemaining(WIN_CANDY kind) const {
    const int index = getConditionIndex(kind);
    // The level may have the goal while the list is still empty, before init(), so the index is
    // checked against the list as well.
    return index >= 0 && index < std::ssize(remaining_) ? remaining_[index] : 0;
}

bool CtlWinCondition::areAllGoalsMet() const {
    // An empty list also passes this test, which is why checkAllConditionDone() rules that case
    // out first.
    return std::all_of(remaining_.begin(), remaining_.end(), [](int count) { return count <= 0; });
}

engine::Vec2 CtlWinCondition::getGoalPosition(int index) const {
    const CellGoal* const cell = game::_lyGame->getCellGoal(index);
    return cell ? cell->getParent()->convertToWorldSpace(cell->getPosition()) : engine::Vec2();
}

// ---- Counting

bool CtlWinCondition::checkCandyCondition(GameCandy* candy, bool fly) {
    const WIN_CANDY kind = candy->getGoalKind();
    const int needed = getRemaining(kind);
    if (needed < 1) {
        // The piece still flies off the board here, but the result stays false because it counts
        // for nothing.
        if (fly && needForceFly(kind))
            startFlight(candy, true);
        return false;
    }
    const int worth = candy->getRealNum();
    if (worth < 1)
        return false;

    const int index = getConditionIndex(kind);
    // The index is valid, as getRemaining() found a count above zero. A piece worth 3 for a goal
    // that needs 2 leaves 0, not -1.
    const int remaining = remaining_[index] = std::max(needed - worth, 0);
    if (fly)
        startFlight(candy, false);
    else if (CellGoal* const cell = game::_lyGame->getCellGoal(index))
        cell->showCollected(remaining);
    // The last soap may still lay paper, and checks for the win itself when that has landed.
    if (remaining == 0 && kind != WIN_CANDY_SOAP)
        checkAllConditionDone();
    return true;
}

void CtlWinCondition::startFlight(GameCandy* candy, bool forced) {
    ColEfx* const flight = ColEfxFactory::create(candy->getGoalKind());
    flight->setForceFly(forced);
    flight->startFlyAnim(candy);
}

bool CtlWinCondition::checkTileCondition(TileObj* object, WIN_CANDY kind) {
    if (getRemaining(kind) < 1)
        return false;
    // An object always counts as one, unlike a piece, which can be worth more.
    const int remaining = --remaining_[getConditionIndex(kind)];
    ColEfxFactory::create(kind)->startFlyAnim(object, kind, true);
    if (remaining > 0)
        return true;
    // Soap on the board may still raise the paper goal, if there is one.
    heldUpBySoap_ =
        getConditionIndex(WIN_CANDY_PAPER) >= 0 && CtlCandyWasher::getInstance()->getCurSoapNum() > 0;
    if (!heldUpBySoap_)
        checkAllConditionDone();
    return true;
}

void CtlWinCondition::updateGoalNum(WIN_CANDY kind, int amount) {
    const int index = getConditionIndex(kind);
    // A won level ignores further changes, so a late event cannot reopen a goal.
    if (index < 0 || index >= std::ssize(remaining_) || won_)
        return;
    remaining_[index] += amount;
    if (CellGoal* const cell = game::_lyGame->getCellGoal(index))
        cell->updateConditionNum(remaining_[index]);
}

void CtlWinCondition::raiseGoalNum(int index, int amount) {
    CellGoal* const cell = game::_lyGame->getCellGoal(index);
    if (cell && index < std::ssize(remaining_) && remaining_[index] > 0)
        cell->raiseConditionNum(amount);
}

void CtlWinCondition::raiseGoalNumByCandy(const GameCandy* candy, int amount) {
    raiseGoalNum(getConditionIndex(candy->getGoalKind()), amount);
}

// ---- Winning

void CtlWinCondition::checkAllConditionDone() {
    if (remaining_.empty() || !areAllGoalsMet())
        return;
    // Only sets the flag; pieces may still be moving and flights may be in the air.
    won_ = true;
    CtlGameInput::getInstance()->enableInput(false, INPUT_CONTROL_GAME_WIN);
    game::_lyGame->enableSetting(false);
}

bool CtlWinCondition::checkPopGameWinLy() {
    // The moves of a clock may still be on their way to the counter, and earn a bonus as well.
    if (!won_ || winStarted_ || LossHold::isAny())
        return winStarted_;
    // Set before anything else, so that repeated calls return early and neither store the win nor
    // start the timers again.
    winStarted_ = true;
    // The celebration takes seconds, in which the process may be killed.
    storeWin();
    CtlCandyIdel::getInstance()->recoverNormalCandyPic();

    BoardView* const map = game::_IG_TileMap.get();
    map->scheduleOnce([](float) { ColEfx::resetEfxCount(); }, longestWaitForFlights,
                      "SCHEDULE_ONCE_FORCE_RESET_EFXCOL_START");
    const auto goOnOnceLanded = [this, map](float) {
        if (ColEfx::getEfxCount() > 0)
            return;
        // Stopped before going on, or the next poll would start the bonus a second time.
        map->unschedule(waitForFlightsKey);
        playBonusTime();
    };
    map->schedule(goOnOnceLanded, flightPollInterval, waitForFlightsKey);
    return true;
}

void CtlWinCondition::playBonusTime() {
    game::_IG_TileMap->doQuitAction();
    game::_lyGame->quitGameTools();
    const auto celebrate = [this](float) {
        CtlAudioMgr::getInstance()->stopMusic();
        QQplaySoundEffect("sound_bonustime.mp3");
        // Without a banner the sequence still goes on, since the dialog and the score do not
        // depend on it.
        if (QCoreLayer* const banner = CtlGamePool::getInstance()->getEfx("efx_BonusTime.lumora")) {
            game::_lyGame->addChild(banner, bannerZOrder);
            banner->iPlayAnimOnce("youwin");
        }
        game::_IG_TileMap->scheduleOnce([this](float) { showGameWinLayer(); }, bonusSeconds,
                                        "SCHEDULE_ONCE_LYGAMEWIN_SHOW");
        addBonusScore();
    };
    game::_IG_TileMap->scheduleOnce(celebrate, bonusDelay, "SCHEDULE_KEY_ONCE_PLAYBOUNSTIME");
}

void CtlWinCondition::addBonusScore() {
    // The bonus at once is worked out from the full number of moves, before the first tick takes
    // one off.
    CtlGameScore::getInstance()->addScore(bonusAtOnce());
    game::_IG_TileMap->schedule([this](float) { addMoveScore(); }, secondsPerMove, moveScoreKey);
}

void CtlWinCondition::addMoveScore() {
    // Checked before scoring, so with no moves left the first tick only stops the timer. Thirty
    // moves take about half a second, well within bonusSeconds.
    if (CtlMoveLimit::getInstance()->getMoveLimit() < 1) {
        game::_IG_TileMap->unschedule(moveScoreKey);
        return;
    }
    CtlGameScore::getInstance()->addScore(bonusPerCountedMove);
    CtlMoveLimit::getInstance()->reduceMoveNumScore();
}

void CtlWinCondition::showGameWinLayer() {
    // The stars are read when this timer fires, not when it is set, so they follow the score after
    // the countdown.
    game::_IG_TileMap->scheduleOnce(
        [](float) { game::_lyGame->onGameWin(CtlGameScore::getInstance()->getStar()); }, dialogDelay,
        "SCHEDULE_KEY_ONCE_SHOWGAMEWINLAYER");
}
