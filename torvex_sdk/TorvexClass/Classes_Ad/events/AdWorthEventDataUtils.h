#pragma once

#include <array>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWEDB_TodayLogin.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdShowWindow.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/WorthWeighting.h"

namespace ad::event {

/// The figures that conversion events depend on: what ads and purchases were worth, what of that was
/// reported, and how the player sees ads. They outlast the process. Main thread only.
///
/// Worth is counted in thousandths of a dollar, except where a name says USD. The configuration numbers the
/// worths and times that its events use. A worth key adds up what was earned since an event last took it away
/// ("unsent"). A time key holds a moment of the play time.
class AdWorthEventDataUtils {
public:
    static AdWorthEventDataUtils* getInstance();

    // ---- What others report

    /// Must be called when the player leaves the game and returns.
    void onPause();
    void onResume();
    /// Must be called when the player leaves a level, in spite of its name.
    void updatetLastStartLevelTimeStampSeconds();
    /// Adds what an ad was worth to all worth keys. AdWorthStatistic must have counted the ad already.
    void addUserOldTotalAdWorthNum(float worth);
    /// Adds a purchase, in dollars, to all worth keys.
    void addUserOldTotalIAPPrice(float usd);
    /// Adds a purchase, in dollars, to the stored sum of all purchases. A negative price is ignored.
    void updatePurchaseIncreaseValue(float usd);
    /// Rates the player when the 19th interstitial was shown, and at no other time. Must be called after each
    /// ad.
    void countAdshowNumForEvent();
    /// Adds an ad to those that getAdShowInfoInMins() reports.
    void addAdShowInfoInMins(AdType type, float worth) { adShowWindow_.add(type, worth); }
    /// These count the interstitials that were to be shown, and those that were.
    void interShouldShow();
    void interShow();

    // ---- Figures about the player

    /// Takes over the play time and the numbers of ads, which stay as they are between two calls.
    void updateCommonValue();
    /// Returns the seconds that were played in all runs.
    int getGamePlaySeconds() const { return gamePlaySeconds_; }
    /// Returns how many ads of a type were shown in all runs, without the maker's own interstitials.
    int getAdShowNum(AdShowType showType) const;
    /// Returns the rating from 0 to 3. It stays 0 until the 19th interstitial.
    int getUserWorthLevel() const { return userWorthLevel_; }
    /// Returns what an interstitial was worth on average while there were no more than 20.
    float getInterPre20AvgEcpm() const;
    /// Returns how many of the interstitials that were to be shown were shown, as a part of 1, or -1 if there
    /// were none.
    float getInterShowRate() const;
    /// Returns for how many of them the device was online, as a part of 1, or 0 if there were none.
    float getUserNetworkingRate() const;
    /// Returns whether the last level was left at least that long after the first launch.
    bool checkUserRetuenAfterHours(int hours) const { return lastLevelSeconds_ >= hours * 3600; }
    int getTodayLoginCount() const { return todayLogin_.getTodayLoginCount(); }
    /// Returns what was earned on the first seven days.
    float getSumOfTheDailyValue() const;
    /// Returns that in dollars, divided by the number of days that are left of the seven, including today.
    float getSumOfTheDailyValueComponentsUSD() const;
    /// Returns whether the player has played for 20 minutes on the first day, as far as older versions of the
    /// app have recorded it.
    bool isHaveEventRecordForFirstDay20Mins() const;
    /// Returns the number of ads that were shown since the last getAdShowInfoInMins().
    int getAdShowNumInMins() const { return adShowWindow_.getCount(); }
    /// Returns these ads as the properties of an analytics event. Empty if there were none.
    std::map<std::string, std::string> getAdShowInfoInMins() { return adShowWindow_.takeReport(); }

    // ---- The worth keys and time keys. A key that was not initialised reads as 0. A negative one cannot be
    // ---- changed.

    /// These read the stored figures of the keys. Only the keys that they were given gather worth. A moment
    /// that lies further ahead than when it was set is brought back to that distance.
    void initAllWorthKey(const std::set<int>& keys);
    void initAllTimeKey(const std::set<int>& keys);

    float getUnsendWorthUSD(int key) const;
    void updataUnsendWorthUSD(int key, float usd);
    void updataWorthMinusIntervalUSD(int key, float usd);
    void updataWorthClear(int key) { updataUnsendWorthUSD(key, 0); }

    /// A moment, given in seconds of play in all runs. An event may set one that lies ahead.
    int getLastTimeStampSec(int key) const;
    void updateTimeStampSec(int key, int playSeconds);

    /// The worth level that was last reported for a worth key, or 0 if none was.
    float getV3SendedWorthLevel(int key) const;
    void setV3SendedWorthLevel(int key, float level);

    // ---- The account with which conversions are reported to Google Ads

    const std::string& getGoogleS2SDeviceToken() const { return googleToken_; }
    const std::string& getGoogleS2SLinkId() const { return googleLinkId_; }

    // ---- What the configuration of the events hands over

    /// Forgets the worth keys, time keys, weights and worth levels, but not what is stored. Must be called
    /// before the configuration is read again.
    void clearAllKeysWhenRestart();

    WorthWeighting& getWeighting() { return weighting_; }

    void addWorthLevel(float level) { worthLevels_.push_back(level); }
    const std::vector<float>& getWorthLevels() const { return worthLevels_; }

    /// Tables by day, which conditions refer to by name. A table that does not exist is logged, and empty.
    void addSpecificDayMinPlayMinutesConfigs(const std::string& name, const std::map<int, int>& minutes) {
        minPlayMinutes_[name] = minutes;
    }
    bool hasSpecificDayMinPlayMinutesConfig(const std::string& name) const {
        return minPlayMinutes_.contains(name);
    }
    std::map<int, int> getSpecificDayMinPlayMinutesConfig(const std::string& name) const;
    void addPlayTimeRatioOfDay1Configs(const std::string& name, const std::map<int, float>& ratios) {
        playTimeRatios_[name] = ratios;
    }
    std::map<int, float> getPlayTimeRatioOfDay1Config(const std::string& name) const;

    // ---- Other operations

    /// Returns all that a worth key has gathered so far, whether it was sent or not.
    float getTotalWorth(int key) const;
    /// These forget the worth keys or the time keys, but not what is stored.
    void clearWorthKey() { unsentWorths_.clear(); }
    void clearTimeKey() { timeStamps_.clear(); }
    /// Sets the stored sum of all purchases to 0.
    void clearPurchaseIncreaseAfterEventSend();
    /// Forgets the ads that getAdShowInfoInMins() would report.
    void clearAdShowInfoInMins() { adShowWindow_.clear(); }
    /// Reads the stored rating again.
    void _initCountAdshowNumForEvent();

    // These are steps of the above.

    /// Adds what was earned to all worth keys, and to today's worth.
    void _addUserOldTotalWorth(float worth);
    /// Adds it only to today's worth, which is kept for the first eight days.
    void _updateDailyWorth(float worth);
    /// Calculates what getInterPre20AvgEcpm() returns, unless there were more than 20 interstitials.
    void _updateInterAvgEcpmUSDPre20();

private:
    AdWorthEventDataUtils();

    void _copyWorthKeyToNewKeyWorkOnlyOnce();
    void setUnsentWorth(int key, float worth);

    const std::string googleToken_;
    const std::string googleLinkId_;

    AWEDB_TodayLogin todayLogin_;
    AdShowWindow adShowWindow_;
    WorthWeighting weighting_;

    int gamePlaySeconds_ = 0;
    std::array<int, 3> adShowNums_{};  ///< by AdShowType
    int userWorthLevel_ = 0;
    int lastLevelSeconds_ = 0;  ///< from the first launch to the end of the last level

    std::map<int, float> unsentWorths_;  ///< by worth key
    std::map<int, int> timeStamps_;      ///< by time key
    std::vector<float> dailyWorths_;     ///< by UTC day since the first launch

    std::vector<float> worthLevels_;
    std::map<std::string, std::map<int, int>> minPlayMinutes_;
    std::map<std::string, std::map<int, float>> playTimeRatios_;
};

/// Tells the player's record the total of a worth key, if it is the one that the record has.
void sendFacebookPurchaseDebugGTData(int key, float total);

}  // namespace ad::event
