#pragma once

#include <string>

/// What the statistics, the ads and the hot update ask about the player, the running session and the device.
/// Only the session's own two times live here; everything else is asked from whoever knows it. The main
/// thread only.
class TorvexUserData {
public:
    static TorvexUserData* getInstance();

    // ---- The session

    /// When this run was launched, in seconds since 1970, or -1 before the SDK has started.
    int getCurLoginGameTimeSec() const { return curLoginGameTimeSec_; }
    void setCurLoginGameTimeSec(int seconds) { curLoginGameTimeSec_ = seconds; }
    /// The seconds played in this run. They grow at the end of a level and when the game is left.
    int getCurPlayGameTimeSec() const { return curPlayGameTimeSec_; }
    void addCurPlayGameTimeSec(int seconds) { curPlayGameTimeSec_ += seconds; }
    /// Returns when the current level was entered, in seconds since 1970.
    int getCurEnterLevelTimeSec() const;

    // ---- The player

    int getCurLevel() const;
    void setCurLevel(int level);
    int getMaxLevel() const;
    int getPlayNumForLevel(int level) const;
    int getLoginGameNum() const;
    int getFirstLaunchSec() const;
    int getGameTotalTimeSec() const;
    int getLevelTotalTimeSec() const;

    // ---- The app and the device

    int getAppVersion() const;
    int getFirstAppVersion() const;
    /// Returns true until the app is updated.
    bool getIsFirstInstallVersion() const;
    std::string getDeviceName() const;
    std::string getDeviceResolution() const;
    std::string getAndroidVersion() const;
    std::string getCurrentLanguageCode() const;
    std::string getCountryCode() const;

private:
    TorvexUserData() = default;

    int curLoginGameTimeSec_ = -1;
    int curPlayGameTimeSec_ = 0;
};
