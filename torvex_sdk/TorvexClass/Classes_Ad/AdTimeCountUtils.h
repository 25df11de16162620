#pragma once

#include <cstdint>
#include <optional>

namespace ad {

/// Counts the seconds that the game has spent in the foreground, in all runs. Main thread only.
class AdTimeCountUtils {
public:
    /// Returns the counter, which lives until destroyInstance(). The first call begins a foreground period.
    static AdTimeCountUtils* getInstance();

    /// These end and begin a foreground period. The total is stored at its end.
    void onAppPause();
    void onAppResume();

    void setLevelStartTime();
    /// Must be called when a level ends. If time ran backwards since its start, this is reported to
    /// analytics.
    void countLevelStartTime();

    /// Returns the seconds in the foreground, up to now.
    int64_t getInGameTimeTotalNow() const;
    /// Returns the seconds of all foreground periods that have ended.
    static int64_t getInGameTimeTotal();
    /// Adds seconds to them, and stores the sum.
    static void addInGameTimeTotal(int64_t seconds);
    /// Begins the current foreground period anew. What it has lasted so far is not counted.
    void setInGameTimeStart();
    /// Returns the seconds of the last level that took longer than 5, or 30 before the first.
    int getLastLevelTime() const { return lastLevelTime_; }

    /// Starts or stops the clock that tells how long a banner has been on the screen.
    void setFacebookShowTime(bool on);
    /// Returns its seconds in the foreground, or 9999999 while it is stopped.
    int getFacebookShowTime() const;

    /// Destroys the counter. The next call of getInstance() makes a new one.
    static void destroyInstance();

private:
    AdTimeCountUtils();

    int64_t periodStart_;  ///< seconds since 1970
    bool paused_ = false;

    int levelStart_ = 0;  ///< in seconds of the game's foreground time, like bannerStart_
    int lastLevelTime_ = 30;
    std::optional<int64_t> bannerStart_;  ///< nullopt while the banner's clock is stopped
};

}  // namespace ad
