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

private:
    LevelActionStatistics() = default;
};
