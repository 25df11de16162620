#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "torvex_sdk/TorvexClass/statistics/LevelClock.h"
#include "torvex_sdk/TorvexClass/statistics/LevelState.h"

/// One attempt at a level. The times are in seconds since 1970.
struct LevelAction {
    /// The end state of an attempt that was saved while the game was in the background.
    static constexpr int paused = 0;

    int levelType = 0;
    int levelId = 0;
    int startTime = 0;  ///< identifies the attempt
    int endTime = 0;    ///< 0 while it is played
    int endState = LEVEL_STATE_START;
    int playTime = 0;  ///< in seconds, without the time in the background
};

/// Keeps a row for each attempt at a level, in the table "level_action". What the database does not take is
/// kept in the settings store until the next run. A query that fails answers 0. Main thread only.
class LevelActionStatistics {
public:
    /// Returns the instance, which is created on first use and never destroyed.
    static LevelActionStatistics* getInstance();

    /// Records that an attempt starts or ends. Ignores levels below 1, and an end without a start. An attempt
    /// that is being played when another one starts stays without an end.
    void levelActionHandle(int levelType, int levelId, LEVEL_STATE state);
    /// Saves the attempt that is being played, since the app may be killed in the background.
    void onPause();

    /// Returns the seconds played in the levels from `fromLevel` to `toLevel`.
    int getTotalLevelPlayTime(int fromLevel, int toLevel) const;

    // These count what was won or lost: the attempts of this session, and the UTC days with any.
    int getSessionLevelCount() const;
    int getLevelFinishedDays() const;

    // These count what was started between two times, both included: all attempts, and the different levels
    // that were won.
    int getTotalLevelOpenNum(int64_t from, int64_t to) const;
    int getTotalLevelFinishDistinctNum(int64_t from, int64_t to) const;

    /// Returns the last attempts that took more than 20 seconds, newest first. A negative count means all.
    std::vector<LevelAction> getLastLevelAction(int count) const;
    /// Returns the attempts at the levels from `fromLevel` to `toLevel`, oldest first.
    std::vector<LevelAction> _queryLevelAction(int fromLevel, int toLevel) const;
    /// Returns the seconds played in all levels.
    int getTotalLevelPlayTime() const;
    /// Counts the attempts of today in UTC that were won or lost.
    int getLevelCountInDay() const;
    /// Counts the attempts that were started between two times, both included, and won.
    int getTotalLevelFinishNum(int64_t from, int64_t to) const;

    /// Deletes all rows, by making the table anew. For tests.
    void testRecreateTable();

private:
    LevelActionStatistics();

    LevelAction endedNow(int endState) const;

    std::optional<LevelAction> running_;
    LevelClock clock_;  ///< of the running attempt
};
