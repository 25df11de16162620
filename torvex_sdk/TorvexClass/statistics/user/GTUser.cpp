#include "torvex_sdk/TorvexClass/statistics/user/GTUser.h"

#include <algorithm>

#include <nlohmann/json.hpp>

#include "engine/app/MainThread.h"
#include "engine/schedule/Scheduler.h"
#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthLogSender.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/statistics/DeviceIdUtils.h"
#include "torvex_sdk/TorvexClass/statistics/tables/LocalEventLogDB.h"
#include "torvex_sdk/TorvexClass/statistics/user/DayNumbers.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTDataUser.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"

using engine::SettingsStore;
using orvAnalytics::OrvGoogleAnalytics;

namespace gtuser2 {
namespace {

// Keys in the settings store.
constexpr char sendDayKey[] = "user_date_gt_today_index";
constexpr char sendCountKey[] = "user_date_gt_today_send_to_server_count";
constexpr char submitCountsUpdatedKey[] = "user_date_gt_is_updated_hasSubmit";
constexpr char lastLevelKey[] = "user_data_gt_last_startLevel_201";
constexpr char lastLevelStateKey[] = "user_data_gt_last_startLevel_finishState_201";

/// Both the switch in "app.txt" and the timer have this name.
constexpr char useCountTimer[] = "log_custom_for_gt_use_count";
constexpr float useCountInterval = 60;
constexpr int useCountPosition = 22;

constexpr char nextFrameTimer[] = "send";

/// A longer break ends one use of the app and begins another.
constexpr int longestBreakSeconds = 120;

/// What a day counts for each state of a level.
constexpr int GTDataDay::*levelCounters[] = {
    &GTDataDay::levelStarts,  &GTDataDay::levelWins,  &GTDataDay::levelFails,
    &GTDataDay::levelReplays, &GTDataDay::levelQuits,
};

bool isFirstDayOfInstall() {
    return getTime() - TorvexFile::getInstance()->getFirstInstallTime() < secondsPerDay;
}

}  // namespace

GTUser* GTUser::getInstance() {
    static auto* const instance = new GTUser();
    return instance;
}

GTUser::GTUser() : userData_(engine::adopt(new GTDataUser())) {}

GTUser::~GTUser() = default;

void GTUser::setup(int userGroup) {
    userData_ = engine::create<GTDataUser>();
    today_ = nullptr;
    userData_->userGroup = userGroup;
    const std::string deviceId = DeviceIdUtils::getDeviceId();
    if (std::count(statisticsBlacklist_.begin(), statisticsBlacklist_.end(), deviceId) > 0) {
        inStatisticsBlacklist_ = true;
        TorvexFile::getInstance()->setGTStatisticsUser(false);
    }

    acceptedUploadTime_ = 0;
    lastPauseTime_ = 0;
    lastStartLevel_ = SettingsStore::getInstance()->getIntegerForKey(lastLevelKey, -1);
    lastStartLevelState_ = SettingsStore::getInstance()->getIntegerForKey(lastLevelStateKey);
    levelClock_ = {};
    _checkOnResumeTimeCount();
    _checkIsUpdatedOldUserSubmitCount();
    _initTodaySendCount();
    _testSendCustomIntForGameCount();
    userData_->save();
    if (_isGTStatisticsUser()) {
        unsentProps_.send(userData_->packageName, {});
        unsentPurchases_.send(userData_->packageName, {});
    }
}

/// Finds the record of today, which may have to be created. Returns false if there is no room for it, or if
/// the clock shows a day before the first login. Everything that counts something must call this first.
bool GTUser::_loadCurrentDayIndex() {
    const int day = todayTo19000101() - localDayTo19000101(userData_->firstLoginTime);
    if (day < 0 || day >= GTDataUser::DAY_SLOT_COUNT)
        return false;
    engine::RefPtr<GTDataDay>& slot = userData_->days[day];
    userData_->currentDayIndex = day;
    if (!slot) {
        slot = GTDataDay::create();
        _saveTodaySendCount(0);
    }
    today_ = slot;
    return true;
}

// ---- Uses and play time

void GTUser::onPause() {
    lastPauseTime_ = getTime();
    if (_loadCurrentDayIndex())
        today_->loginGame();
    _sendDataToServer();
    userData_->save();
}

void GTUser::onResume() {
    _checkOnResumeTimeCount();
    _sendDataToServer();
}

void GTUser::_checkOnResumeTimeCount() {
    const int now = getTime();
    if (lastPauseTime_ == 0 || now - lastPauseTime_ > longestBreakSeconds)
        _addGameCount();
    playStart_ = steadySeconds();
    lastPauseTime_ = now;
}

void GTUser::_addGameCount() {
    if (!_loadCurrentDayIndex())
        return;
    GTDataDay& today = today_->loginGame();
    ++today.useCount;
    today.interruptedLevels.push_back({lastStartLevel_, lastStartLevelState_});
    ++userData_->totalUseCount;
    userData_->saveToday();
    db::LocalEventLogDB::getInstance()->recordEventLog(db::GT_LOGIN);
}

/// Adds the time since the last call to the record. Nobody plays for a whole day, so such a time is dropped.
void GTUser::addPlayTime() {
    const int now = steadySeconds();
    const int seconds = now - playStart_;
    playStart_ = now;
    if (seconds < 1 || seconds >= secondsPerDay || !_loadCurrentDayIndex())
        return;
    today_->loginGame().gameSeconds += seconds;
    userData_->totalGameSeconds += seconds;
}

// ---- Levels

void GTUser::addStartLevel(int level) {
    ad::AdWorthLogSender::getInstance()->onLevelStart(level);
    OrvGoogleAnalytics::getInstance()->onLevelStart(level);
    if (!_loadCurrentDayIndex())
        return;
    GTDataDay& today = today_->loginGame();
    ++today.levelStarts;
    today.levels.push_back({level});
    _sendDataToServer();
    _saveLastLevelInfo(level, 0);
    levelClock_.start();
}

void GTUser::addWinLevel(int level, int moves, const EventProperties& properties) {
    endLevel(level, 1, moves, properties);
}

void GTUser::addFailLevel(int level, const EventProperties& properties) {
    endLevel(level, 2, 0, properties);
}

void GTUser::addReplayLevel(int level, const EventProperties& properties) {
    endLevel(level, 3, 0, properties);
}

void GTUser::addQuitLevel(int level, const EventProperties& properties) {
    endLevel(level, 4, 0, properties);
}

void GTUser::endLevel(int level, int endState, int moves, const EventProperties& properties) {
    const int seconds = levelClock_.stop();
    OrvGoogleAnalytics::getInstance()->onLevelEnd(
        level, static_cast<OrvGoogleAnalytics::ANA_LEVEL_END_TYPE>(endState), seconds, moves, properties);
    if (!_loadCurrentDayIndex())
        return;
    GTDataDay& today = today_->loginGame();
    ++(today.*levelCounters[endState]);
    if (level == lastStartLevel_) {
        if (!today.levels.empty()) {
            today.levels.back().endState = endState;
            today.levels.back().seconds = seconds;
        }
        _saveLastLevelInfo(level, endState);
    }
    _sendDataToServer();
}

void GTUser::_saveLastLevelInfo(int level, int endState) {
    lastStartLevel_ = level;
    lastStartLevelState_ = endState;
    SettingsStore::getInstance()->setIntegerForKey(lastLevelKey, level);
    SettingsStore::getInstance()->setIntegerForKey(lastLevelStateKey, endState);
}

void GTUser::setMaxLv(int level) {
    userData_->maxLevel = level;
}

// ---- Ads

void GTUser::shouldDisplayPlacement(const std::string& page) {
    TorvexFile::getInstance()->aASSN();
    if (!_loadCurrentDayIndex())
        return;
    ++today_->loginPlacement(page).shouldCount;
    if (TorvexPlatform::isNetworkAvailable()) {
        ++today_->loginPlacement(page).netShouldCount;
        OrvGoogleAnalytics::getInstance()->onInternetOKShouldShowAd(page);
    }
    userData_->saveToday();
}

void GTUser::cancelDisplayPlacement(const std::string& page) {
    if (!TorvexPlatform::isNetworkAvailable() || !_loadCurrentDayIndex())
        return;
    int& count = today_->loginPlacement(page).shouldCount;
    count = std::max(count - 1, 0);
    userData_->saveToday();
}

void GTUser::hasDisplayPlacement(const std::string& page, bool houseAd) {
    if (!_loadCurrentDayIndex())
        return;
    GTDataDay::AdPlacement& placement = today_->loginPlacement(page);
    ++placement.displayCount;
    if (houseAd)
        ++placement.torvexDisplayCount;
    userData_->saveToday();
}

void GTUser::clickPlacement(const std::string& page) {
    if (!_loadCurrentDayIndex())
        return;
    ++today_->loginPlacement(page).clickCount;
    userData_->saveToday();
}

void GTUser::torvexDisplayPlacement(const std::string& page) {
    if (!_loadCurrentDayIndex())
        return;
    ++today_->loginPlacement(page).torvexDisplayCount;
    userData_->saveToday();
}

std::pair<int, int> GTUser::getInterShouldShowCount(const std::vector<std::string>& pages) {
    std::pair<int, int> sums;
    if (!_loadCurrentDayIndex())
        return sums;
    for (int day = 0; day <= userData_->currentDayIndex; day++) {
        if (!userData_->days[day])
            continue;
        const auto& placements = userData_->days[day]->placements;
        for (const std::string& page : pages) {
            if (const auto found = placements.find(page); found != placements.end()) {
                sums.first += found->second.shouldCount;
                sums.second += found->second.netShouldCount;
            }
        }
    }
    return sums;
}

// ---- Gems

void GTUser::userCostGem(int count) {
    if (!_loadCurrentDayIndex())
        return;
    userData_->gemCount -= count;
    userData_->totalCostGem += count;
    today_->loginGame().costGems += count;
    _sendDataToServer();
}

void GTUser::userGotGem(int count) {
    if (!_loadCurrentDayIndex())
        return;
    userData_->gemCount += count;
    today_->loginGame();
    _sendDataToServer();
}

void GTUser::userAlterGem(int change) {
    if (change > 0)
        userGotGem(change);
    else if (change < 0)
        userCostGem(-change);
}

// ---- The game's own numbers and text

int GTUser::getCustomInt(int position) const {
    return position >= 1 && position <= GTDataUser::CUSTOM_INT_SLOT_COUNT
               ? userData_->customIntSlots[position - 1]
               : 0;
}

void GTUser::customInt(int position, int value) {
    if (!_loadCurrentDayIndex())
        return;
    if (position >= 1 && position <= GTDataUser::CUSTOM_INT_SLOT_COUNT)
        userData_->customIntSlots[position - 1] = value;
    today_->loginGame();
    _sendDataToServer();
}

/// Returns whether the number was stored.
bool GTUser::storeCustomInt(int position, int value) {
    if (position < 3 || position > GTDataUser::CUSTOM_INT_SLOT_COUNT || !_loadCurrentDayIndex())
        return false;
    userData_->customIntSlots[position - 1] = value;
    today_->loginGame();
    return true;
}

void GTUser::setCustomInt(int position, int value) {
    if (storeCustomInt(position, value))
        _sendDataToServer();
}

void GTUser::setCustomIntAndNoAtOnceSendToServer(int position, int value) {
    storeCustomInt(position, value);
}

void GTUser::setCustomInt3(int value) {
    if (storeCustomInt(3, value))
        sendInNextFrame();
}

void GTUser::setCustomInt4(int value) {
    if (storeCustomInt(4, value))
        sendInNextFrame();
}

void GTUser::sendInNextFrame() {
    if (!engine::mainScheduler().isScheduled(nextFrameTimer, this))
        engine::mainScheduler().schedule([this](float) { _sendDataToServer(); }, this, 0, 0, 0, false,
                                         nextFrameTimer);
}

void GTUser::updateCustomIntDic(int key, int value) {
    if (!_loadCurrentDayIndex())
        return;
    userData_->customIntDic[key] = value;
    today_->loginGame();
    _sendDataToServer();
}

void GTUser::updateCustomIntDic(const std::map<int, int>& entries) {
    std::map<int, int> changes = entries;
    std::erase_if(changes, [](const auto& entry) { return entry.second == 0; });
    if (changes.empty() || !_loadCurrentDayIndex())
        return;
    for (const auto& [key, value] : changes)
        userData_->customIntDic[key] = value;
    today_->loginGame();
    _sendDataToServer();
}

void GTUser::dbgInfo(const std::string& text) {
    if (!_loadCurrentDayIndex())
        return;
    userData_->dbg.clear();
    appendDbgInfo(text);
}

void GTUser::appendDbgInfo(const std::string& text) {
    userData_->dbg += text;
    std::erase(userData_->dbg, '\'');
    _sendDataToServer();
}

// ---- Answers

int GTUser::getUserGroup() const {
    return userData_->userGroup;
}

int GTUser::getUserTotalUseCount() const {
    return userData_->totalUseCount;
}

int GTUser::getUserTotalUseDays() const {
    return static_cast<int>(std::count_if(userData_->days.begin(), userData_->days.end(),
                                          [](const auto& day) { return day && day->loggedIn; }));
}

float GTUser::getUserTotalPaySum() const {
    return userData_->totalPay;
}

int GTUser::getUserTotalPayCount() const {
    return userData_->totalPayCount;
}

int GTUser::getUserTotalCostGems() const {
    return userData_->totalCostGem;
}

int GTUser::getUserTotalGotGems() const {
    return userData_->gemCount + userData_->totalCostGem;
}

int GTUser::getTotalGameTime() {
    return _loadCurrentDayIndex() ? userData_->totalGameSeconds : 0;
}

int GTUser::getTodayIndex() {
    return _loadCurrentDayIndex() ? userData_->currentDayIndex : -1;
}

int GTUser::getTodayGameTime() {
    return _loadCurrentDayIndex() ? today_->gameSeconds : 0;
}

/// Returns null for a day without a record, among them all days after today.
const GTDataDay* GTUser::findDay(int day) const {
    return day >= 0 && day <= userData_->currentDayIndex ? userData_->days[day].get() : nullptr;
}

int GTUser::getSomeDayGameTime(int day) const {
    const GTDataDay* const found = findDay(day);
    return found ? found->gameSeconds : 0;
}

int GTUser::getSomeDayUseCount(int day) const {
    const GTDataDay* const found = findDay(day);
    return found ? found->useCount : 0;
}

bool GTUser::isOneDayUserLoginAndPlay(int day) const {
    const GTDataDay* const found = findDay(day);
    if (!found || !found->loggedIn)
        return false;
    int events = 0;
    for (const auto counter : levelCounters)
        events += found->*counter;
    return events > 1;
}

// ---- The first day

/// Sends the number of uses each minute during the first day.
void GTUser::_testSendCustomIntForGameCount() {
    if (!TorvexAppConfig::getInstance()->isTestOpen(useCountTimer, true) || !isFirstDayOfInstall())
        return;
    const auto send = [this](float) {
        if (isFirstDayOfInstall())
            setCustomInt(useCountPosition, userData_->totalUseCount);
        else
            engine::mainScheduler().unschedule(useCountTimer, this);
    };
    engine::mainScheduler().schedule(send, this, useCountInterval, false, useCountTimer);
}

// ---- How often the record was sent

void GTUser::_initTodaySendCount() {
    SettingsStore* const settings = SettingsStore::getInstance();
    if (settings->getIntegerForKey(sendDayKey) == userData_->currentDayIndex)
        todaySendCount_ = settings->getIntegerForKey(sendCountKey);
    else
        _saveTodaySendCount(0);
}

void GTUser::_saveTodaySendCount(int count) {
    todaySendCount_ = count;
    SettingsStore::getInstance()->setIntegerForKey(sendDayKey, userData_->currentDayIndex);
    SettingsStore::getInstance()->setIntegerForKey(sendCountKey, count);
}

/// Earlier versions have marked the days that were sent with 1. They are not sent again.
void GTUser::_checkIsUpdatedOldUserSubmitCount() {
    SettingsStore* const settings = SettingsStore::getInstance();
    if (!_loadCurrentDayIndex() || settings->getBoolForKey(submitCountsUpdatedKey))
        return;
    const auto counts = userData_->submitCounts.begin();
    std::replace(counts, counts + userData_->currentDayIndex, 1, GTDataUser::enoughSubmits);
    settings->setBoolForKey(submitCountsUpdatedKey, true);
}

}  // namespace gtuser2
