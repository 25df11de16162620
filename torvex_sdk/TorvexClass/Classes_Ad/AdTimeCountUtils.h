#pragma once

#include <cstdint>

namespace ad {

/// Counts the seconds that the game has spent in the foreground, in all runs. Main thread only.
class AdTimeCountUtils {
public:
    /// Returns the counter. The first call begins a foreground period.
    static AdTimeCountUtils* getInstance();

    /// These end and begin a foreground period. The total is stored at its end.
    void onAppPause();
    void onAppResume();

    void setLevelStartTime();
    /// Must be called when a level ends. If time ran backwards since its start, this is reported to
    /// analytics.
    void countLevelStartTime();

private:
    AdTimeCountUtils();

    int64_t secondsInGame() const;

    int64_t periodStart_;  ///< seconds since 1970
    bool paused_ = false;
    int levelStart_ = 0;  ///< in seconds of the game's foreground time
};

}  // namespace ad
