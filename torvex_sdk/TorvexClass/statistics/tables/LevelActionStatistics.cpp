#include "torvex_sdk/TorvexClass/statistics/tables/LevelActionStatistics.h"

#include "torvex_sdk/TorvexClass/statistics/GameTimeDataMonitor.h"
#include "torvex_sdk/TorvexClass/statistics/tables/LevelActionTable.h"
#include "torvex_sdk/TorvexClass/statistics/tables/TableQuery.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"

LevelActionStatistics* LevelActionStatistics::getInstance() {
    static auto* const instance = new LevelActionStatistics();
    return instance;
}

LevelActionStatistics::LevelActionStatistics() {
    prepareLevelActionTable();
    recoverLevelActions();
}

void LevelActionStatistics::levelActionHandle(int levelType, int levelId, LEVEL_STATE state) {
    if (levelId < 1)
        return;
    if (state == LEVEL_STATE_START) {
        running_ = LevelAction{.levelType = levelType, .levelId = levelId, .startTime = getTime()};
        clock_.start();
        storeLevelAction(*running_);
    } else if (running_) {
        storeLevelAction(endedNow(state));
        running_.reset();
    }
}

/// Returns the running attempt as it is if it ends now.
LevelAction LevelActionStatistics::endedNow(int endState) const {
    LevelAction action = *running_;
    action.endTime = getTime();
    action.endState = endState;
    action.playTime = clock_.getSeconds();
    return action;
}

void LevelActionStatistics::onPause() {
    if (running_)
        keepLevelAction(endedNow(LevelAction::paused));
}

std::vector<LevelAction> LevelActionStatistics::getLastLevelAction(int count) const {
    return readLevelActions(
        "WHERE end_state != 0 AND level_id > 0 AND level_id < 10000 AND play_time > 20 "
        "ORDER BY start_time DESC LIMIT ?;",
        {int64_t{count}});
}

std::vector<LevelAction> LevelActionStatistics::_queryLevelAction(int fromLevel, int toLevel) const {
    return readLevelActions("WHERE level_id BETWEEN ? AND ? ORDER BY start_time;",
                            {int64_t{fromLevel}, int64_t{toLevel}});
}

int LevelActionStatistics::getTotalLevelPlayTime() const {
    return queryInt("SELECT SUM(play_time) FROM level_action;");
}

int LevelActionStatistics::getTotalLevelPlayTime(int fromLevel, int toLevel) const {
    return queryInt("SELECT SUM(play_time) FROM level_action WHERE level_id BETWEEN ? AND ?;",
                    {int64_t{fromLevel}, int64_t{toLevel}});
}

int LevelActionStatistics::getLevelCountInDay() const {
    const int64_t today = utcMidnight();
    return queryInt(
        "SELECT COUNT(*) FROM level_action WHERE end_state IN (2, 3) AND start_time >= ? AND start_time < ?;",
        {today, today + secondsPerDay});
}

int LevelActionStatistics::getSessionLevelCount() const {
    // An attempt whose start is still to come was played before the clock was set back. It would count in
    // every session until then.
    return queryInt(
        "SELECT COUNT(*) FROM level_action WHERE end_state IN (2, 3) AND start_time BETWEEN ? AND ?;",
        {int64_t{GameTimeDataMonitor::getInstance()->getCurrentSessionStartTime()}, int64_t{getTime()}});
}

int LevelActionStatistics::getLevelFinishedDays() const {
    return queryInt("SELECT COUNT(DISTINCT start_time / 86400) FROM level_action WHERE end_state IN (2, 3);");
}

int LevelActionStatistics::getTotalLevelOpenNum(int64_t from, int64_t to) const {
    return queryInt("SELECT COUNT(*) FROM level_action WHERE start_time BETWEEN ? AND ?;", {from, to});
}

int LevelActionStatistics::getTotalLevelFinishNum(int64_t from, int64_t to) const {
    return queryInt("SELECT COUNT(*) FROM level_action WHERE start_time BETWEEN ? AND ? AND end_state = 2;",
                    {from, to});
}

int LevelActionStatistics::getTotalLevelFinishDistinctNum(int64_t from, int64_t to) const {
    return queryInt(
        "SELECT COUNT(DISTINCT level_id) FROM level_action WHERE start_time BETWEEN ? AND ? AND end_state = "
        "2;",
        {from, to});
}

void LevelActionStatistics::testRecreateTable() {
    recreateLevelActionTable();
}
