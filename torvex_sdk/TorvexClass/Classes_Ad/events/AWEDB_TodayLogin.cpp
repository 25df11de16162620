/*
 * Keeps the login count of the current day in the settings store, so that it survives a restart.
 * The constructor loads the stored values, treats the start as a resume, and then schedules a
 * repeating check that notices a new day while the app stays open. A pause records only the time,
 * and the next resume compares it with the clock to decide whether the return counts.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWEDB_TodayLogin.h"

#include "engine/app/MainThread.h"
#include "engine/schedule/Scheduler.h"
#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"

namespace ad::event {
namespace {

constexpr const char* lastDayIndexKey = "awedb_tl_2313_lastDayIndex";
constexpr const char* todayLoginCountKey = "awedb_tl_2313_todayLoginCount";
constexpr const char* lastPauseTimeKey = "awedb_tl_2313_lastPauseTime";

constexpr float checkInterval = 60;
constexpr int minAbsenceSeconds = 1200;

int stored(const char* key) {
    return engine::SettingsStore::getInstance()->getIntegerForKey(key, -1);
}

}  // namespace

AWEDB_TodayLogin::AWEDB_TodayLogin()
    : lastDayIndex_(stored(lastDayIndexKey)),
      todayLoginCount_(stored(todayLoginCountKey)),
      lastPauseTime_(stored(lastPauseTimeKey)) {
    onResume();
    engine::mainScheduler().schedule(&AWEDB_TodayLogin::_scheduleCheck, this, checkInterval,
                                     engine::Scheduler::repeatForever, 0);
}

void AWEDB_TodayLogin::onPause() {
    lastPauseTime_ = getTime();
    _saveData();
}

void AWEDB_TodayLogin::onResume() {
    if (!_updateLastDayIndex()) {
        // Without a stored pause there is no absence to measure, so the count is set to 1.
        // Otherwise a return after 1199 seconds adds nothing, and one after 1200 adds 1.
        if (lastPauseTime_ == -1)
            todayLoginCount_ = 1;
        else if (getTime() - lastPauseTime_ >= minAbsenceSeconds)
            todayLoginCount_++;
    }
    _saveData();
}

/// Returns whether a new day has begun, and then counts the player's first login on it.
bool AWEDB_TodayLogin::_updateLastDayIndex() {
    const int day = TorvexTool::getInstance()->getIntervalDayForFirstLaunch() - 1;
    // Any other index starts a new count, even a lower one than before.
    if (day == lastDayIndex_)
        return false;
    lastDayIndex_ = day;
    todayLoginCount_ = 1;
    return true;
}

void AWEDB_TodayLogin::_scheduleCheck(float /*dt*/) {
    if (_updateLastDayIndex())
        _saveData();
}

void AWEDB_TodayLogin::_saveData() const {
    engine::SettingsStore* const settings = engine::SettingsStore::getInstance();
    settings->setIntegerForKey(lastDayIndexKey, lastDayIndex_);
    settings->setIntegerForKey(todayLoginCountKey, todayLoginCount_);
    settings->setIntegerForKey(lastPauseTimeKey, lastPauseTime_);
}

}  // namespace ad::event
