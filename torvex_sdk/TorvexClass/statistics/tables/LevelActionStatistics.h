#pragma once

/// Keeps a row for each attempt at a level. It is not implemented yet.
class LevelActionStatistics {
public:
    static LevelActionStatistics* getInstance() {
        static auto* const instance = new LevelActionStatistics();
        return instance;
    }

    /// Saves the attempt that is being played.
    void onPause() {}

    /// Returns how many levels were won or lost in this session.
    int getSessionLevelCount() const { return 0; }
    /// Returns on how many days a level was won or lost.
    int getLevelFinishedDays() const { return 0; }

private:
    LevelActionStatistics() = default;
};
