#pragma once

#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/RefPtr.h"
#include "engine/base/Trackable.h"
#include "torvex_sdk/TorvexClass/analytics/EventProperties.h"
#include "torvex_sdk/TorvexClass/net/RetryPause.h"
#include "torvex_sdk/TorvexClass/statistics/LevelClock.h"
#include "torvex_sdk/TorvexClass/statistics/user/UnsentRecords.h"

namespace gtuser2 {

class GTDataDay;
class GTDataUser;

/// Counts what the player does on each day, and sends that to the statistics server. The settings store keeps
/// the counters, which are saved at each change.
///
/// A day is one of the local calendar, and day 0 is that of the first login. The record has room for 730 of
/// them. Outside of these, nothing is counted or sent. Main thread only, and setup() must come first.
class GTUser : public engine::Trackable {
public:
    static GTUser* getInstance();

    /// Loads the record and counts a use of the app. Nothing is sent yet, except for the purchases and props
    /// that the server has not accepted before.
    void setup(int userGroup);
    /// Must be called when the player leaves the game and returns. A return after more than two minutes
    /// counts as another use.
    void onPause();
    void onResume();

    // ---- Levels. Each call reports to analytics, and sends the record. The properties are those of the
    // analytics event.

    void addStartLevel(int level);
    /// `moves` is passed on to analytics.
    void addWinLevel(int level, int moves, const EventProperties& properties);
    void addFailLevel(int level, const EventProperties& properties);
    void addReplayLevel(int level, const EventProperties& properties);
    void addQuitLevel(int level, const EventProperties& properties);
    /// Sets the highest level that the player has reached. It is sent with the record, but not stored in it.
    void setMaxLv(int level);

    // ---- Ads, counted by placement

    /// An ad is about to be shown, if one is ready.
    void shouldDisplayPlacement(const std::string& page);
    /// Takes back a shouldDisplayPlacement() while there is a network.
    void cancelDisplayPlacement(const std::string& page);
    void hasDisplayPlacement(const std::string& page, bool houseAd);
    void clickPlacement(const std::string& page);
    /// Counts a house ad that hasDisplayPlacement() was not told about.
    void torvexDisplayPlacement(const std::string& page);
    /// Returns how often these placements were to show an ad so far, and how often of that there was a
    /// network.
    std::pair<int, int> getInterShouldShowCount(const std::vector<std::string>& pages);

    // ---- Gems, props and purchases

    void userCostGem(int count);
    void userGotGem(int count);
    /// Adds gems, or spends them if `change` is negative.
    void userAlterGem(int change);
    /// Records a purchase with the props that it brought, as a map from the id of a prop to its number. The
    /// server knows what the other numbers mean.
    void purchase(int pltid, int productId, float price, int level, const std::map<int, int>& gained, int ci1,
                  int ci2);
    /// Records that the number of a prop has changed by `change`, and what the player got for it.
    void updatePropNum(int pltid, int propId, int change, int level, const std::map<int, int>& gained,
                       int ci1, int ci2);

    // ---- Numbers of the game's own, which are sent with the record. Their positions are 1 to 25, of which
    // the SDK uses those from 20 on. Any other position is ignored.

    /// Returns 0 for a position that does not exist.
    int getCustomInt(int position) const;
    void customInt(int position, int value);
    /// Sets only the positions from 3 on.
    void setCustomInt(int position, int value);
    /// Does the same, but leaves it to the next change to save and send the number.
    void setCustomIntAndNoAtOnceSendToServer(int position, int value);
    /// These may be called often: the record is saved and sent once, in the next frame.
    void setCustomInt3(int value);
    void setCustomInt4(int value);
    /// Unlike these two, this saves and sends the record at once.
    void setCustomInt5(int value) { setCustomInt(5, value); }
    // These add to a number, which is saved and sent at once.
    void customInt3add(int change) { setCustomInt(3, getCustomInt(3) + change); }
    void customInt4add(int change) { setCustomInt(4, getCustomInt(4) + change); }
    void customInt5add(int change) { setCustomInt(5, getCustomInt(5) + change); }
    /// Set numbers in a second set, which takes any key. The second form skips values of 0.
    void updateCustomIntDic(int key, int value);
    void updateCustomIntDic(const std::map<int, int>& entries);

    /// Set a text that is sent with the record, or add to it. Single quotes are removed.
    void dbgInfo(const std::string& text);
    void appendDbgInfo(const std::string& text);

    // ---- What the record says

    int getUserGroup() const;
    int getUserTotalUseCount() const;
    /// Returns on how many days the app was used.
    int getUserTotalUseDays() const;
    float getUserTotalPaySum() const;
    int getUserTotalPayCount() const;
    int getUserTotalCostGems() const;
    int getUserTotalGotGems() const;
    /// Returns the seconds played on all days.
    int getTotalGameTime();
    /// Returns today's number, or -1 if nothing is counted today.
    int getTodayIndex();
    /// Returns the seconds played today.
    int getTodayGameTime();
    /// Return the seconds played on a day and how often the app was used then, or 0 for a day without a
    /// record.
    int getSomeDayGameTime(int day) const;
    int getSomeDayUseCount(int day) const;
    /// Returns whether levels were started or ended more than once on that day.
    bool isOneDayUserLoginAndPlay(int day) const;

    // ---- The server

    /// Saves the record, and sends it if that is due. Nearly all of the calls above do this themselves.
    void _sendDataToServer();
    /// Asks the statistics server for an answer, and passes it on. It is GameToolNet's word for a failure if
    /// there is none.
    void neworkIsOk(const std::function<void(const std::string&)>& callback);
    /// Excludes a device from the statistics, from the next setup() on.
    void addStatisticsBlacklist(const std::string& deviceId) { statisticsBlacklist_.push_back(deviceId); }
    /// Returns whether setup() has found this device in the blacklist.
    bool isInStatisticsBlacklist() const { return inStatisticsBlacklist_; }

private:
    GTUser();
    ~GTUser() override;

    bool _loadCurrentDayIndex();
    void _checkOnResumeTimeCount();
    void _addGameCount();
    void addPlayTime();
    void endLevel(int level, int endState, int moves, const EventProperties& properties);
    void _saveLastLevelInfo(int level, int endState);
    bool storeCustomInt(int position, int value);
    void sendInNextFrame();
    void _testSendCustomIntForGameCount();

    void _checkIsUpdatedOldUserSubmitCount();
    void _initTodaySendCount();
    void _saveTodaySendCount(int count);

    void storeTotals() const;
    nlohmann::json makeUpload(const std::vector<int>& days) const;
    std::vector<int> _takeSendDayIndex() const;
    nlohmann::json _makeSendDaysData(const std::vector<int>& days) const;
    void onUploadAccepted(const std::string& text, int today, const std::vector<int>& days);
    std::vector<int> addPropRecords(int pltid, const std::map<int, int>& gained, int level, int ci1, int ci2,
                                    std::vector<nlohmann::json>* records) const;
    static bool _isGTStatisticsUser();
    const GTDataDay* findDay(int day) const;

    engine::RefPtr<GTDataUser> userData_;  ///< empty until setup()
    engine::RefPtr<GTDataDay> today_;      ///< what _loadCurrentDayIndex() has found last

    int lastStartLevel_ = -1;
    int lastStartLevelState_ = 0;  ///< how it has ended, as in GTDataDay::LevelRecord
    LevelClock levelClock_;

    int playStart_ = 0;  ///< in steadySeconds(). The time since then is not in the record yet.

    // These are in seconds since 1970.
    int lastPauseTime_ = 0;
    int acceptedUploadTime_ = 0;

    std::string acceptedUploadText_;
    int todaySendCount_ = 0;  ///< how often the server has accepted the record today
    RetryPause retryPause_;   ///< of the record
    UnsentRecords unsentProps_{NET_ACT_PROP_RECORD, "user_data_gt_unsendList_prop_202"};
    UnsentRecords unsentPurchases_{NET_ACT_PURCHASE_RECORD, "user_data_gt_unsendList_purchase_203"};

    std::vector<std::string> statisticsBlacklist_;  ///< device ids
    bool inStatisticsBlacklist_ = false;
};

}  // namespace gtuser2
