#pragma once

/// Counts the time of play of each day. It is not implemented yet.
class GameTimeDataMonitor {
public:
    static GameTimeDataMonitor* getInstance() {
        static auto* const instance = new GameTimeDataMonitor();
        return instance;
    }

    void onLeverStartOrEnd() {}
    void onApplicationPause() {}
    void onApplicationResume() {}

    /// Returns the number of the day since the first launch, which was on day 0.
    int getCurDay() const { return 0; }
    int getTotalSessionCount() const { return 0; }
    /// Returns how many days ago the last session before this one was.
    int getIntervalDayForLastSession() const { return 0; }
    /// Returns on how many days the game was played for ten minutes or more.
    int getActiveLoginDays(bool /*utc*/) const { return 0; }

private:
    GameTimeDataMonitor() = default;
};
