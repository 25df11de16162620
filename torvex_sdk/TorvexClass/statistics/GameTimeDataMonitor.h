#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/base/Trackable.h"

/// Records how long the game was played on each day, and how many sessions were begun. Days are counted in
/// two ways, both from 0 on the day of the first launch: a launch day is 24 hours long and begins at the time
/// of day of the first launch, and a UTC day begins at midnight in UTC. Operations with the argument `utc`
/// ask for UTC days if it is true, and for launch days otherwise.
///
/// A session ends when the player stays away for more than an hour, and with the launch day. Main thread
/// only.
class GameTimeDataMonitor : public engine::Trackable {
public:
    /// Returns the monitor, which is created on first use and never destroyed. It counts from then on.
    static GameTimeDataMonitor* getInstance();

    // ---- The game calls these when it leaves the screen, when it comes back, and when a level or a shot
    //      starts or ends.

    void onApplicationPause();
    void onApplicationResume();
    void onLeverStartOrEnd();

    // ---- Today

    /// Begins a new day if it has come. The monitor does so itself every five seconds, and on each return to
    /// the game. Whoever acts on a new day calls this first, or may be told about yesterday.
    void _updateSystemDay();

    int getCurDay() const { return launchDays_.today; }
    int getCurDayUTC() const { return utcDays_.today; }
    int getTodayPlayTimeSecUTC() const { return getPlayTimeInDaySec(utcDays_.today, true); }

    // ---- Single days

    /// Returns the seconds that were played on a day, or -1 if the record has no such day.
    int getPlayTimeInDaySec(int day, bool utc) const;
    /// Return whether the game was played on a day.
    bool isLoginDay(int day) const { return getPlayTimeInDaySec(day, false) > 0; }
    bool isLoginDayUTC(int day) const { return getPlayTimeInDaySec(day, true) > 0; }
    /// Returns the day on which the game was left for the last time before this run. If it never was, the
    /// result is negative and stands for no day.
    int getLastLoginDay(bool utc) const;
    /// Return the last day of play before today and its seconds, or today's if there is none.
    std::pair<int, int> getTheDayAndTimeBeforeToday() const { return lastPlayedDay(launchDays_); }
    std::pair<int, int> getTheDayAndTimeBeforeTodayUTC() const { return lastPlayedDay(utcDays_); }

    // ---- All days

    /// Returns the number of days on which the game was played. Today always counts.
    int getTotalLoginDays(bool utc) const;
    /// Returns on how many days the game was played for ten minutes or more.
    int getActiveLoginDays(bool utc) const;
    /// Returns on how many days the game was played for more than `minutes`.
    int getDaysOverMinutes(int minutes, bool utc) const;
    /// Ranks yesterday's time among the days before today that had ten minutes or more, from 0 for the
    /// longest to 100 for the shortest. Returns 100 if yesterday was not one of them.
    double getRankPercentForLastDay(bool utc) const;

    // ---- Ranges of days, which include both ends. These return -1 if the record does not cover the range,
    //      and 0 if the last day is before the first.

    /// Returns the number of days on which the game was played.
    int loginDaysBetween(int first, int last, bool utc) const;
    /// Return the length of the longest series of launch days on which the game was played, in the second
    /// case for at least `minutes`.
    int continuousLoginDayBetween(int first, int last) const;
    int continuousLoginDayOverTimeBetween(int first, int last, int minutes) const;

    // ---- Sessions

    /// Returns when the current session began, in seconds since 1970.
    int getCurrentSessionStartTime() const { return sessionStart_; }
    /// Returns a name for the current session, such as "12_3" for the third one of day 12.
    std::string getCurrentSessionId() const;
    int getTodaySessionCount() const;
    int getTotalSessionCount() const;
    /// Returns how many days before today the last session was, or 0 if it was today or this is the first
    /// one.
    int getIntervalDayForLastSession() const;

private:
    /// The record for one way to count days.
    struct PlayDays {
        std::vector<int> seconds;  ///< by day, up to today at least
        int today;
    };

    GameTimeDataMonitor();

    const PlayDays& days(bool utc) const { return utc ? utcDays_ : launchDays_; }
    static std::pair<int, int> lastPlayedDay(const PlayDays& days);
    static void recover(int unsavedSeconds, int day, PlayDays* days);

    bool covers(int first, int last, bool utc) const;
    int longestSeries(int first, int last, int leastSeconds) const;

    void tick();
    void checkSession();
    void save() const;

    PlayDays launchDays_;
    PlayDays utcDays_;
    std::vector<int> sessionCounts_;  ///< by launch day, up to today at least
    int sessionStart_ = 0;            ///< in seconds since 1970
    int lastPause_;                   ///< the last one before this run, in seconds since 1970; 0 if none
};
