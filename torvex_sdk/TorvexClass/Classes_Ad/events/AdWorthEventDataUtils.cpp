/*
 * Keeps the figures about ad worth, play time and shows that the event conditions compare.
 * Reported worth is weighted for each registered worth key, added to that key's total and unsent
 * worth, and then added unweighted to the record of the day. Worth is held in thousandths of a
 * dollar, and the methods ending in USD convert it. Keys gather nothing until they are registered,
 * usually by initAllWorthKey(). Play time and show counts are snapshots that stay the same until
 * updateCommonValue() runs again.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventDataUtils.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <numeric>
#include <string_view>

#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthStatistic.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTUser.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/ListText.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace ad::event {
namespace {

constexpr const char* dailyWorthKey = "adwdu_daily_worth";
constexpr const char* shouldShowKey = "adwedu_inter_ad_should_show_count";
constexpr const char* onlineShouldShowKey = "adwedu_inter_ad_net_should_show_count";
constexpr const char* showKey = "adwedu_inter_ad_show_count";
constexpr const char* interPre20AvgEcpmKey = "adwedu_pre_20_inter_avg_ecpm";
constexpr const char* purchaseKey = "AdWorthEventDataUtils_Purchase_increase_value";
/// Each holds 1 if the player has at least the rating 1, 2 or 3.
constexpr const char* userWorthLevelKeys[] = {"ud_key_adShowInter_total5", "ud_key_adShowInter_totalx3",
                                              "ud_key_adShowInter_totalx8"};

/// The first days have a record of their own, but only a week of them is added up.
constexpr int lastRecordedDay = 7;
// Days count from 0, so the record has up to eight entries, for days 0 to 7, while the sum covers
// days 0 to 6.
constexpr int summedDays = 7;

engine::SettingsStore* settings() {
    return engine::SettingsStore::getInstance();
}

int storedCount(const char* key) {
    return settings()->getIntegerForKey(key);
}

void increase(const char* key) {
    settings()->setIntegerForKey(key, storedCount(key) + 1);
}

/// Returns the storage key of an index. Keys 1, 2 and so on end in 2, 3 and so on.
std::string _getRenameIntKey(const std::string& base, int index) {
    // Index 0 keeps the bare name and index 6 gets the suffix 7. Adding 1LL keeps the largest int
    // from overflowing.
    return index == 0 ? base : base + std::to_string(index + 1LL);
}

std::string unsentWorthKey(int key) {
    return _getRenameIntKey("adwdu_213_oldTotal", key);
}

std::string timeStampKey(int key) {
    return _getRenameIntKey("oldInGameTotalTimeName", key);
}

/// Holds how far ahead of the play time the moment of a time key was when it was set.
std::string timeLeadKey(int key) {
    return "adwedu_time_lead_" + std::to_string(key);
}

std::string _getTotalSentWorthKey(int key) {
    return "adwedu_total_send_worth_" + std::to_string(key);
}

std::string sentWorthLevelKey(int key) {
    return "adwedu_sended_worth_level_" + std::to_string(key);
}

template <typename Map>
typename Map::mapped_type valueOf(const Map& map, const typename Map::key_type& key) {
    // A missing key gives 0 or an empty table and, unlike operator[], is not inserted. That
    // matters for unsentWorths_, where having an entry is what makes a key gather worth.
    const auto found = map.find(key);
    return found != map.end() ? found->second : typename Map::mapped_type();
}

/// Returns a table that a condition refers to. One that does not exist is logged, and empty.
template <typename Table>
Table findTable(const std::map<std::string, Table>& tables, const std::string& name,
                std::string_view complaint) {
    if (!tables.contains(name))
        torvex::sdkLog().error("{} {}", complaint, name);
    return valueOf(tables, name);
}

}  // namespace

void sendFacebookPurchaseDebugGTData(int key, float total) {
    constexpr int recordedKey = 393;
    constexpr int position = 24;
    // Totals of other keys are ignored, so the caller can pass every key without a test of its
    // own.
    if (key == recordedKey)
        gtuser2::GTUser::getInstance()->setCustomInt(position, jsonInt(total));
}

AdWorthEventDataUtils* AdWorthEventDataUtils::getInstance() {
    // The instance is never deleted, so it stays usable while other statics are destroyed at exit.
    // Nothing that the constructor calls may come back here, as re-entering the initialisation of
    // a local static is undefined.
    static auto* const instance = new AdWorthEventDataUtils();
    return instance;
}

AdWorthEventDataUtils::AdWorthEventDataUtils()
    : googleToken_(TorvexAppConfig::getInstance()->getGoogleS2SDeviceToken()),
      googleLinkId_(TorvexAppConfig::getInstance()->getGoogleS2SLinkId()),
      dailyWorths_(string2Vector<float>(settings()->getStringForKey(dailyWorthKey))) {
    _initCountAdshowNumForEvent();
    updateCommonValue();
    adShowWindow_.restore();
    _copyWorthKeyToNewKeyWorkOnlyOnce();
}

// ---- What others report

void AdWorthEventDataUtils::onPause() {
    // A paused app may be killed without further notice, and adding to the window stores nothing
    // by itself.
    adShowWindow_.save();
    todayLogin_.onPause();
}

void AdWorthEventDataUtils::onResume() {
    todayLogin_.onResume();
}

void AdWorthEventDataUtils::updatetLastStartLevelTimeStampSeconds() {
    lastLevelSeconds_ = TorvexTool::getInstance()->getIntervalSecForFirstLaunch();
}

void AdWorthEventDataUtils::addUserOldTotalAdWorthNum(float worth) {
    _addUserOldTotalWorth(worth);
    _updateInterAvgEcpmUSDPre20();
}

void AdWorthEventDataUtils::addUserOldTotalIAPPrice(float usd) {
    // Purchases arrive in dollars but are gathered in thousandths like ad worth, so 4.99 is added
    // as 4990.
    _addUserOldTotalWorth(usd * 1000);
}

void AdWorthEventDataUtils::_addUserOldTotalWorth(float worth) {
    // setUnsentWorth() writes to the same map during this loop. That is allowed because it only
    // assigns to a key that exists already, which leaves the iterators valid.
    for (const auto& [key, unsent] : unsentWorths_) {
        const float weighted = weighting_._weightTheWorth(key, worth);
        // The total grows by the whole weighted worth. The unsent worth grows only by what the
        // range of the key lets through, which is judged by the total before and after.
        const float before = getTotalWorth(key);
        const float after = before + weighted;
        settings()->setFloatForKey(_getTotalSentWorthKey(key).c_str(), after);
        sendFacebookPurchaseDebugGTData(key, after);
        setUnsentWorth(key, unsent + weighting_._rangeByTotalSentWorth(key, weighted, before, after));
    }
    _updateDailyWorth(worth);
}

void AdWorthEventDataUtils::_updateDailyWorth(float worth) {
    const int day = TorvexTool::getInstance()->getIntervalDayForFirstLaunchUTC();
    if (day < 0 || day > lastRecordedDay)
        return;
    const auto index = static_cast<size_t>(day);
    // Days without worth are filled with 0: if only day 0 is recorded, worth on day 3 extends the
    // list to four entries. The maximum keeps the list from shrinking if the clock goes back.
    dailyWorths_.resize(std::max(dailyWorths_.size(), index + 1));
    dailyWorths_[index] += worth;
    settings()->setStringForKey(dailyWorthKey, vector2StringNoParen(dailyWorths_));
}

void AdWorthEventDataUtils::_updateInterAvgEcpmUSDPre20() {
    constexpr int maxShows = 20;
    const AdWorthStatistic* const statistic = AdWorthStatistic::getInstance();
    const int shows = statistic->adShow(AdShowType::interstitial);
    // The lower bound prevents a division by zero. After the twentieth show the stored average is
    // no longer touched, so it keeps describing the early shows.
    if (shows >= 1 && shows <= maxShows) {
        settings()->setFloatForKey(interPre20AvgEcpmKey,
                                   statistic->adWorth(AdShowType::interstitial) / static_cast<float>(shows));
    }
}

void AdWorthEventDataUtils::updatePurchaseIncreaseValue(float usd) {
    // Negative amounts are ignored, so the sum only grows until
    // clearPurchaseIncreaseAfterEventSend() resets it.
    if (usd >= 0)
        settings()->setFloatForKey(purchaseKey, settings()->getFloatForKey(purchaseKey) + usd);
}

void AdWorthEventDataUtils::clearPurchaseIncreaseAfterEventSend() {
    settings()->setFloatForKey(purchaseKey, 0);
}

void AdWorthEventDataUtils::_initCountAdshowNumForEvent() {
    userWorthLevel_ = 0;
    // A rating sets its own key and those below it, so the last key that is set decides. With the
    // first two set, the rating is 2.
    for (size_t i = 0; i < std::size(userWorthLevelKeys); i++) {
        if (storedCount(userWorthLevelKeys[i]) > 0)
            userWorthLevel_ = static_cast<int>(i) + 1;
    }
}

void AdWorthEventDataUtils::countAdshowNumForEvent() {
    constexpr int ratedShow = 19;
    constexpr int minShows = 10;
    const AdWorthStatistic* const statistic = AdWorthStatistic::getInstance();
    // The rating is made once, when the count is exactly 19, so this has to be called while the
    // statistic stands at that show. A rating restored from storage also ends the matter.
    if (userWorthLevel_ > 0 || statistic->adShowExceptTorvex(AdShowType::interstitial) != ratedShow)
        return;
    const int high = statistic->adInterstitialShowNum(AdWorthLevel::high);
    const int middle = statistic->adInterstitialShowNum(AdWorthLevel::middle);
    // With 10 high shows the rating is 3. With 4 high and 7 middle ones, together 11, it is 2.
    // With fewer than 10 of both together, it is 1.
    userWorthLevel_ = high >= minShows ? 3 : high + middle >= minShows ? 2 : 1;
    for (int i = 0; i < userWorthLevel_; i++)
        settings()->setIntegerForKey(userWorthLevelKeys[i], 1);
}

void AdWorthEventDataUtils::interShouldShow() {
    increase(shouldShowKey);
    // Offline moments raise only the first counter, so the quotient of the two in
    // getUserNetworkingRate() is the share of moments with a network.
    if (TorvexPlatform::isNetworkAvailable())
        increase(onlineShouldShowKey);
}

void AdWorthEventDataUtils::interShow() {
    increase(showKey);
}

// ---- Figures about the player

void AdWorthEventDataUtils::updateCommonValue() {
    gamePlaySeconds_ = TorvexFile::getInstance()->getGameTotalTimeSec() +
                       TorvexTool::getInstance()->getIntervalTimeForStart("GameTotalTime");
    const AdWorthStatistic* const statistic = AdWorthStatistic::getInstance();
    // getAdShowNum() uses the value of AdShowType as the index, so the order here must follow that
    // enum.
    adShowNums_ = {statistic->adShow(AdShowType::banner),
                   statistic->adShowExceptTorvex(AdShowType::interstitial),
                   statistic->adShow(AdShowType::video)};
}

int AdWorthEventDataUtils::getAdShowNum(AdShowType showType) const {
    const auto index = static_cast<size_t>(showType);
    // A negative value turns into a huge index through the cast and gives 0, like any other type
    // that has no entry.
    return index < adShowNums_.size() ? adShowNums_[index] : 0;
}

float AdWorthEventDataUtils::getInterPre20AvgEcpm() const {
    return settings()->getFloatForKey(interPre20AvgEcpmKey);
}

float AdWorthEventDataUtils::getInterShowRate() const {
    const int shouldShow = storedCount(shouldShowKey);
    // The result -1 tells "no occasion yet" apart from a true rate of 0. getUserNetworkingRate()
    // returns 0 in that case instead.
    return shouldShow >= 1 ? static_cast<float>(storedCount(showKey)) / static_cast<float>(shouldShow) : -1;
}

float AdWorthEventDataUtils::getUserNetworkingRate() const {
    const int shouldShow = storedCount(shouldShowKey);
    return shouldShow >= 1
               ? static_cast<float>(storedCount(onlineShouldShowKey)) / static_cast<float>(shouldShow)
               : 0;
}

bool AdWorthEventDataUtils::isHaveEventRecordForFirstDay20Mins() const {
    return storedCount("isHaveEventRecordForFirstDay20Mins") > 0;
}

float AdWorthEventDataUtils::getSumOfTheDailyValue() const {
    const int today = TorvexTool::getInstance()->getIntervalDayForFirstLaunchUTC();
    const auto recorded = static_cast<int>(dailyWorths_.size());
    // Today counts as well, hence the 1. On day 2 with two entries, two are added up; from day 6
    // on, at most seven are. A clock before the first launch gives no days instead of a negative
    // number.
    const int days = std::clamp(today + 1, 0, std::min(summedDays, recorded));
    return std::accumulate(dailyWorths_.begin(), dailyWorths_.begin() + days, 0.0f);
}

float AdWorthEventDataUtils::getSumOfTheDailyValueComponentsUSD() const {
    const int today = TorvexTool::getInstance()->getIntervalDayForFirstLaunchUTC();
    // Today is among the days left: day 0 gives 7, day 5 gives 2, and day 6 or later gives 1, so
    // the divisor is never 0. A sum of 14000 on day 5 results in 7 dollars.
    const int daysLeft = summedDays - std::min(today, summedDays - 1);
    return getSumOfTheDailyValue() / static_cast<float>(daysLeft) / 1000;
}

// ---- The worth keys and time keys

void AdWorthEventDataUtils::initAllWorthKey(const std::set<int>& keys) {
    for (const int key : keys) {
        // The entry registers the key, so that later worth reaches it. Negative keys, such as the
        // -1 of a missing setting, are left out.
        if (key >= 0)
            unsentWorths_[key] = settings()->getFloatForKey(unsentWorthKey(key).c_str());
    }
}

void AdWorthEventDataUtils::initAllTimeKey(const std::set<int>& keys) {
    for (const int key : keys) {
        if (key < 0)
            continue;
        const int stored = settings()->getIntegerForKey(timeStampKey(key).c_str());
        // A valid moment is at most the current play time plus the lead it was stored with. If 600
        // was set at play time 500, the lead is 100. Should the next run start at 450, the limit
        // is 550 and the moment moves there, still 100 seconds ahead. This needs a fresh
        // gamePlaySeconds_. The sum is 64 bits wide so that it cannot overflow, and it fits an int
        // where it replaces the larger stored value.
        const int64_t latest =
            int64_t{gamePlaySeconds_} + settings()->getIntegerForKey(timeLeadKey(key).c_str());
        timeStamps_[key] = stored;
        // A run that was killed has lost some play time, and older versions of the app counted a clock that
        // was set forward as play time. What is to happen some time after such a moment would wait for too
        // long.
        if (stored > latest)
            updateTimeStampSec(key, static_cast<int>(latest));
    }
}

/// Carries the worth of key 0 over to key 6, once for each installation.
void AdWorthEventDataUtils::_copyWorthKeyToNewKeyWorkOnlyOnce() {
    constexpr const char* doneKey = "isHaveCopyWorthKey0To6";
    if (settings()->getIntegerForKey(doneKey) == 1)
        return;
    // Key 0 is read from storage because no keys are loaded yet at construction. The fraction is
    // cut off, so 12.7 becomes 12. The mark is set last, so an interrupted copy is repeated.
    setUnsentWorth(6, std::trunc(settings()->getFloatForKey(unsentWorthKey(0).c_str())));
    settings()->setIntegerForKey(doneKey, 1);
}

void AdWorthEventDataUtils::setUnsentWorth(int key, float worth) {
    if (key < 0)
        return;
    // Memory and storage change together, so loading a key again gives the same worth. A key that
    // was not registered starts to gather from here on.
    unsentWorths_[key] = worth;
    settings()->setFloatForKey(unsentWorthKey(key).c_str(), worth);
}

float AdWorthEventDataUtils::getTotalWorth(int key) const {
    return settings()->getFloatForKey(_getTotalSentWorthKey(key).c_str());
}

float AdWorthEventDataUtils::getUnsendWorthUSD(int key) const {
    // A key that is not registered reads as 0 even if worth is stored for it.
    return valueOf(unsentWorths_, key) / 1000;
}

void AdWorthEventDataUtils::updataUnsendWorthUSD(int key, float usd) {
    // The amount replaces the unsent worth and is not added to it: 2.5 dollars are kept as 2500.
    setUnsentWorth(key, usd * 1000);
}

void AdWorthEventDataUtils::updataWorthMinusIntervalUSD(int key, float usd) {
    // The result may fall below zero. Taking 1.2 dollars from 3000 leaves 1800, but taking them
    // from 1000 leaves -200.
    setUnsentWorth(key, valueOf(unsentWorths_, key) - usd * 1000);
}

int AdWorthEventDataUtils::getLastTimeStampSec(int key) const {
    return valueOf(timeStamps_, key);
}

void AdWorthEventDataUtils::updateTimeStampSec(int key, int playSeconds) {
    if (key < 0)
        return;
    timeStamps_[key] = playSeconds;
    settings()->setIntegerForKey(timeStampKey(key).c_str(), playSeconds);
    // The lead is 0 for a moment that has passed. At play time 100, the moment 160 is stored with
    // the lead 60 and the moment 90 with 0. initAllTimeKey() needs it to tell a moment set ahead
    // on purpose from lost play time.
    settings()->setIntegerForKey(timeLeadKey(key).c_str(),
                                 std::max(playSeconds, gamePlaySeconds_) - gamePlaySeconds_);
}

float AdWorthEventDataUtils::getV3SendedWorthLevel(int key) const {
    return settings()->getFloatForKey(sentWorthLevelKey(key).c_str());
}

void AdWorthEventDataUtils::setV3SendedWorthLevel(int key, float level) {
    settings()->setFloatForKey(sentWorthLevelKey(key).c_str(), level);
}

// ---- What the configuration of the events hands over

void AdWorthEventDataUtils::clearAllKeysWhenRestart() {
    // Only memory is emptied, and the stored figures remain. Until the keys are initialised again,
    // reported worth reaches none of them and counts only for the day.
    unsentWorths_.clear();
    timeStamps_.clear();
    weighting_.clear();
    worthLevels_.clear();
}

std::map<int, int> AdWorthEventDataUtils::getSpecificDayMinPlayMinutesConfig(const std::string& name) const {
    // The caller gets a copy, which a later change of the configuration does not affect. An
    // unknown name gives an empty table and a line in the log.
    return findTable(minPlayMinutes_, name, "不存在的 specificDayMinPlayMinutes key!");
}

std::map<int, float> AdWorthEventDataUtils::getPlayTimeRatioOfDay1Config(const std::string& name) const {
    return findTable(playTimeRatios_, name, "不存在的 playTimeRatioOfDay1 key!");
}

}  // namespace ad::event
