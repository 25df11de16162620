#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "torvex_sdk/TorvexClass/config/KeptValue.h"

/// Everything that the SDK remembers between runs: counters, flags, the times of the first launch, and small
/// texts. The Java side stores them; the members at the end name their keys. Nothing here reports an error:
/// what is not stored reads as 0, "" or false, unless its comment says otherwise.
///
/// It belongs to the main thread. Other threads may only read what is kept in a KeptInt or KeptText, and set
/// the device's id.
class TorvexFile {
public:
    static TorvexFile* getInstance();

    // ---- The install

    /// Returns true during the whole first run, and false in every later one.
    bool isFirstLaunchGame();
    /// Return when the game was launched first, in minutes or seconds since 1970. The first call of an
    /// install stores the current time.
    int getFirstLaunchMin();
    int getFirstLaunchSec();
    void saveCurTimeToFirstLaunchMin();
    void saveCurTimeToFirstLaunchSec();
    void setFirstLaunchMin(int minutes) { firstLaunchMin_.set(minutes); }
    void setFirstLaunchSec(int seconds) { firstLaunchSec_.set(seconds); }
    /// Returns the version code of the app that was launched first. The first call of an install stores the
    /// running one.
    int getFirstVersionCode();
    void saveFirstVersionCode();
    /// Returns when the app was installed, in seconds since 1970, as the phone tells.
    int getFirstInstallTime();
    /// Returns the user's id, 50 letters and digits. The first call of an install draws it, and must come
    /// from the main thread.
    std::string getRandomUUID();
    /// The device's id, which is empty until the Java side has delivered one.
    std::string getDeviceId() { return deviceId_.get(); }
    void setDeviceId(const std::string& id) { deviceId_.set(id); }
    /// Returns the country that belongs to the player's network address.
    std::string getIpCountryCode();
    /// Count the app's crashes. These live in the settings store, not on the Java side.
    void addCrashRecord();
    int getCrashTimes();

    // ---- Play

    int getLoginGameNum() { return loginGameNum_.get(); }
    void addLoginGameNum() { loginGameNum_.add(1); }
    int getGameTotalTimeSec() { return gameTotalTimeSec_.get(); }
    void addGameTotalTimeSec(int seconds) { gameTotalTimeSec_.add(seconds); }
    int getLevelTotalTimeSec() { return levelTotalTimeSec_.get(); }
    void addLevelTotalTimeSec(int seconds) { levelTotalTimeSec_.add(seconds); }
    int getCurLevel() { return curLevel_.get(); }
    void setCurLevel(int level) { curLevel_.set(level); }
    int getMaxLevel() { return maxLevel_.get(); }
    /// Raises the highest level. A lower one changes nothing.
    void setMaxLevel(int level);
    /// Count how often a level was started.
    int getPlayNumForLevel(int level);
    void addPlayNumForLevel(int level);
    int getLevelFailNum(int level) { return levelFailNum_.get(level); }
    void addLevelFailNum(int level) { levelFailNum_.add(level, 1); }
    int getLevelQuitNum(int level) { return levelQuitNum_.get(level); }
    void addLevelQuitNum(int level) { levelQuitNum_.add(level, 1); }
    /// Returns true until setFirstLevelState() was called for the three numbers. They are joined without a
    /// separator, so (1, 12, 3) and (11, 2, 3) are the same.
    bool getFirstLevelState(int a, int b, int c);
    void setFirstLevelState(int a, int b, int c);

    /// Count all level starts, all wins, and the placements that were allowed to show an ad.
    int gLSN() { return levelStartNum_.get(); }
    void aLSN() { levelStartNum_.add(1); }
    int gLFN() { return levelFinishNum_.get(); }
    void aLFN() { levelFinishNum_.add(1); }
    int gASSN() { return adSceneShowNum_.get(); }
    void aASSN() { adSceneShowNum_.add(1); }

    // ---- Ads

    int getTotalAdShowNum() { return totalAdShowNum_.get(); }
    void addTotalAdShowNum() { totalAdShowNum_.add(1); }
    int getTotalInterstitialAdClickNum() { return interstitialClickNum_.get(); }
    void addTotalInterstitialAdClickNum() { interstitialClickNum_.add(1); }
    int getTotalInterstitialAdClickNum_admob() { return interstitialClickNumAdmob_.get(); }
    void addTotalInterstitialAdClickNum_admob() { interstitialClickNumAdmob_.add(1); }
    int getTotalInterstitialAdClickNum_facebook() { return interstitialClickNumFacebook_.get(); }
    void addTotalInterstitialAdClickNum_facebook() { interstitialClickNumFacebook_.add(1); }
    int getTotalInterstitialAdValidClickNum() { return interstitialValidClickNum_.get(); }
    void addTotalInterstitialAdValidClickNum() { interstitialValidClickNum_.add(1); }
    int getTotalInterstitialAdValidClickNum_admob() { return interstitialValidClickNumAdmob_.get(); }
    void addTotalInterstitialAdValidClickNum_admob() { interstitialValidClickNumAdmob_.add(1); }
    int getTotalInterstitialAdValidClickNum_facebook() { return interstitialValidClickNumFacebook_.get(); }
    void addTotalInterstitialAdValidClickNum_facebook() { interstitialValidClickNumFacebook_.add(1); }
    int getTotalBannerAdClickNum() { return bannerClickNum_.get(); }
    void addTotalBannerAdClickNum() { bannerClickNum_.add(1); }
    /// The number of ads that were shown on a day.
    int getAdShowForDay(int day) { return adShowForDay_.get(day); }
    void setAdShowForDay(int day, int count) { adShowForDay_.set(day, count); }
    int getLevelAdClick(int level) { return levelAdClick_.get(level); }
    void setLevelAdClick(int level, int count) { levelAdClick_.set(level, count); }

    // ---- What has been reported already

    int getLastSendAdShowDay() { return lastSendAdShowDay_.get(); }
    void setLastSendAdShowDay(int day) { lastSendAdShowDay_.set(day); }
    bool getAdVipUserSend();
    void setAdVipUserSend();
    /// Returns 1 once the level's ad clicks were reported, and 0 before.
    int getLevelAdClickSend(int level) { return levelAdClickSend_.get(level); }
    void setLevelAdClickSendFinished(int level) { levelAdClickSend_.set(level, 1); }
    bool isSendScreenRecordFinished(int id);
    void setSendScreenRecordFinished(int id);
    /// Tell whether the behaviour reports have sent the device's description.
    bool isDeviceInfoSendFinished();
    void setDeviceInfoSendFinish(bool finished);
    /// Tell whether the level statistics have sent it. Setting it stores true, whatever the argument.
    bool isDeviceInfoSendFinished_levelStatistics() { return levelDeviceInfoSent_.get() != 0; }
    void setDeviceInfoSendFinish_levelStatistics(bool /*finished*/) { levelDeviceInfoSent_.set(1); }

    // ---- What was decided about this player. The states are 1, 0, or -1 while undecided.

    int getLevelStatisticsUserState() { return levelStatisticsUser_.get(); }
    void setLevelStatisticsUser(bool sampled) { levelStatisticsUser_.set(sampled); }
    int getGTStatisticsUserState() { return gtStatisticsUser_.get(); }
    void setGTStatisticsUser(bool sampled) { gtStatisticsUser_.set(sampled); }
    int getGT2StatisticsUserState() { return gt2StatisticsUser_.get(); }
    void setGT2StatisticsUser(bool sampled) { gt2StatisticsUser_.set(sampled); }
    int getIsEUCountryState() { return euCountryState_.get(); }
    void setIsEUCountryState(int state) { euCountryState_.set(state); }
    /// Whether the player came back on the second day; -2 while nothing is stored.
    int getIs2DayLoginUser() { return secondDayLoginUser_.get(); }
    void setIs2DayLoginUser(int state) { secondDayLoginUser_.set(state); }

    // ---- What the servers sent

    /// The server's ad configuration as JSON. Each version of the app has its own.
    std::string getServerConfig();
    void setServerConfig(const std::string& json);
    int getServerConfigAdVersion() { return serverConfigAdVersion_.get(); }
    void setServerConfigAdVersion(int version) { serverConfigAdVersion_.set(version); }
    /// The list of a house-ad placement, stored scrambled.
    std::string getAdDataArrayString(const std::string& placementId);
    void setAdDataArrayString(const std::string& placementId, const std::string& text);
    /// The packages of the apps that house ads have offered: a JSON array of names, stored scrambled.
    std::string getAdPackageSet();
    void setAdPackageSet(const std::string& text);
    /// Adds the names that the list does not have, and stores it once. The oldest names give way when there
    /// are too many. An unreadable list is replaced.
    void addAdPackages(const std::vector<std::string>& names);

private:
    TorvexFile();

    KeptText randomUUID_{"RandomUUID"};
    KeptText deviceId_{"UserDeviceId"};
    KeptInt firstLaunchMin_{"TorvexFirstLaunchMin"};
    KeptInt firstLaunchSec_{"TorvexFirstLaunchSec"};
    KeptInt firstVersionCode_{"StatisticsFirstVersionCode"};

    KeptInt loginGameNum_{"TorvexLoginGameNum"};
    KeptInt gameTotalTimeSec_{"TorvexGameTotalTimeSec"};
    KeptInt levelTotalTimeSec_{"TorvexLevelTotalTimeSec"};
    KeptInt curLevel_{"TorvexCurrentLevel"};
    KeptInt maxLevel_{"CurMaxLevel"};
    KeptInt levelStartNum_{"mLSN"};
    KeptInt levelFinishNum_{"mLFN"};
    KeptIntPerNumber playNumForLevel_{"PlayNumForLevel:{}"};
    KeptIntPerNumber levelFailNum_{"{}levelFailNum"};
    KeptIntPerNumber levelQuitNum_{"{}levelQuitNum"};

    KeptInt adSceneShowNum_{"mASSN"};
    KeptInt totalAdShowNum_{"TotalAdShowNum"};
    KeptInt interstitialClickNum_{"TotalInterstitialAdClickNum"};
    KeptInt interstitialClickNumAdmob_{"TotalInterstitialAdClickNum0"};
    KeptInt interstitialClickNumFacebook_{"TotalInterstitialAdClickNum1"};
    KeptInt interstitialValidClickNum_{"TotalInterstitialAdValidClickNum"};
    KeptInt interstitialValidClickNumAdmob_{"TotalInterstitialAdValidClickNum0"};
    KeptInt interstitialValidClickNumFacebook_{"TotalInterstitialAdValidClickNum1"};
    KeptInt bannerClickNum_{"TotalBannerAdClickNum"};
    KeptIntPerNumber adShowForDay_{"AdDayShowNum{}"};
    KeptIntPerNumber levelAdClick_{"{}LevelAdClick"};

    KeptInt lastSendAdShowDay_{"LastAdShowDay"};
    KeptInt levelDeviceInfoSent_{"isSendDeviceInfoFinished"};
    KeptIntPerNumber levelAdClickSend_{"{}IsLevelAdClickSend"};

    KeptInt levelStatisticsUser_{"isLevelStatisticsUserState", -1};
    KeptInt gtStatisticsUser_{"IsGTStatisticsUserState", -1};
    KeptInt gt2StatisticsUser_{"IsGT2StatisticsUserState", -1};
    KeptInt euCountryState_{"IsEUCountryState", -1};
    KeptInt secondDayLoginUser_{"Is2DayLoginUser", -2};

    KeptInt serverConfigAdVersion_{"TorvexServerConfigAdVersion"};

    // These are caches with rules of their own.
    std::optional<bool> isFirstLaunch_;
    bool adVipUserSend_ = false;
    bool deviceInfoSent_ = false;
    std::map<int, int> playNums_;  ///< by level; 0 is not read yet
};
