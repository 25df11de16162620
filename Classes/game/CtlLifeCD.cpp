/*
 * Restores lives from a stored wall-clock start time instead of counting ticks. start() puts
 * update() on a one-second timer; update() turns the start time into elapsed seconds for
 * recoverLife(), which adds the lives due, moves the start time and then either sends out the time
 * left or calls stop(). The start time and stop flag live in PlayerData's LifeCD record, so each
 * change to it is followed by setLifeCD().
 */
#include "Classes/game/CtlLifeCD.h"

#include <algorithm>

#include "Classes/game/PlayerData.h"
#include "Classes/game/game.h"
#include "engine/app/Director.h"
#include "engine/app/MainThread.h"
#include "engine/base/Strings.h"
#include "engine/events/EventDispatcher.h"
#include "engine/schedule/Clock.h"
#include "engine/schedule/Scheduler.h"

namespace {

constexpr char timerKey[] = "SCHEDULE_KEY_LIFECD_UPDATE";

}  // namespace

void CtlLifeCD::start() {
    PlayerData* player = PlayerData::getInstance();
    if (running_ || player->getLife() >= PlayerData::maxLife)
        return;

    LifeCD* countdown = player->getLifeCD();
    const bool neverWritten = countdown->start == 0 && countdown->stop == 0;
    // A record with a start time and stop == 0 is a countdown left by an earlier run. It keeps its
    // start time, so the time away counts.
    if (countdown->stop == 1 || neverWritten) {
        *countdown = {.start = engine::wallMilliseconds(), .stop = 0};
        player->setLifeCD();
    }
    engine::mainScheduler().schedule([this](float) { update(); }, this, 1, false, timerKey);
    running_ = true;
}

void CtlLifeCD::stop() {
    engine::mainScheduler().unschedule(timerKey, this);
    // The flag makes the next start() begin a fresh countdown instead of counting from the old
    // start time.
    PlayerData::getInstance()->getLifeCD()->stop = 1;
    PlayerData::getInstance()->setLifeCD();
    running_ = false;
}

void CtlLifeCD::update() {
    LifeCD* const countdown = PlayerData::getInstance()->getLifeCD();
    const int64_t now = engine::wallMilliseconds();
    if (countdown->start > now) {
        // The clock has been set back, perhaps by years. No life would be due until it gets there again.
        countdown->start = now;
        PlayerData::getInstance()->setLifeCD();
    }
    recoverLife((now - countdown->start) / 1000);
}

void CtlLifeCD::recoverLife(int64_t elapsedSeconds) {
    PlayerData* player = PlayerData::getInstance();
    if (player->getLife() >= PlayerData::maxLife)
        return;

    const int64_t gained = elapsedSeconds / game::_game_cd_life;
    if (gained < 1) {
        sendTimeLeft();
        return;
    }

    // The minimum is taken in 64 bits, so a very long absence cannot overflow the int.
    const auto life = static_cast<int>(std::min<int64_t>(player->getLife() + gained, PlayerData::maxLife));
    // The remainder counts towards the next life. With a period of 1600 s, 3500 s would give 2
    // lives and a start time 300 s ago.
    player->getLifeCD()->start = engine::wallMilliseconds() - elapsedSeconds % game::_game_cd_life * 1000;
    // Store the lives before the countdown. If the process is killed in between, the player gets them twice
    // rather than not at all.
    player->setLife(life);
    player->setLifeCD();
    player->updatePowerFruitNum(PlayerData::maxLife - life);
    engine::Director::getInstance()->getEventDispatcher()->dispatchCustomEvent(EVENT_LIFE_CHANGE);

    if (life < PlayerData::maxLife) {
        sendTimeLeft();
    } else {
        stop();
    }
}

void CtlLifeCD::sendTimeLeft() const {
    std::string text = getCDStr();
    engine::Director::getInstance()->getEventDispatcher()->dispatchCustomEvent(EVENT_LIFE_CD_UPDATE, &text);
}

std::string CtlLifeCD::getCDStr() const {
    const int64_t elapsed = engine::wallMilliseconds() - PlayerData::getInstance()->getLifeCD()->start;
    const int64_t period = game::_game_cd_life * 1000LL;
    // The clamp gives 00:00 when a life is overdue, and at most a full period if the clock was set
    // back.
    return formatTimeWithSecond(std::clamp<int64_t>(period - elapsed, 0, period) / 1000);
}

deltaTime CtlLifeCD::getDeltaTime(int64_t seconds) {
    return {std::to_string(seconds / 3600), std::to_string(seconds / 60 % 60), std::to_string(seconds % 60)};
}

std::string CtlLifeCD::formatTimeWithSecond(int64_t seconds) {
    // For example, 3700 s gives "01:40".
    return engine::format("%02d:%02d", static_cast<int>(seconds / 60 % 60), static_cast<int>(seconds % 60));
}
