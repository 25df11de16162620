/*
 * Keeps sessions and ad revenue as records in the settings and reports each with one HTTP request.
 * A session is recorded and sent at once, while the values of shown ads add up until a timer cuts
 * them into a revenue record. Scans then send the records that are due, using the time of a record
 * as its identity from the request to the deletion. An accepted event loses its record, a refused
 * one rests for this run, and after other failures a pause holds back the scans.
 */
#include "torvex_sdk/TorvexClass/conversions/UnityEventManager.h"

#include <algorithm>
#include <utility>

#include <fmt/format.h>

#include "engine/app/MainThread.h"
#include "engine/net/HttpClient.h"
#include "engine/schedule/Scheduler.h"
#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourceUtils.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/conversions/IDFATool.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/net/ServerRequest.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/ListText.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"

namespace {

// Data of earlier runs is stored under these keys, so a renamed key would lose it.
constexpr const char* campaignIdKey = "UnityEventsSaveKey_CampaignId";
constexpr const char* gamerIdKey = "UnityEventsSaveKey_GameRid";
constexpr const char* gameIdKey = "UnityEventsSaveKey_GameId";
constexpr const char* installTimeKey = "UnityEventsSaveKey_InstallTime";
constexpr const char* sessionsKey = "UnityEventsSaveKey_SessionTsLog";
constexpr const char* pendingEcpmKey = "UnityEventsSaveKey_AdRevenueEcmpCount";
constexpr const char* lastCutKey = "UnityEventsSaveKey_AdRevenueOldTime";
constexpr const char* revenueKey = "UnityEventsSaveKey_AdRevenueTsLog";

/// How often the revenue is looked at, and how long at least it is collected for one record.
constexpr float reportInterval = 3;
constexpr int cutInterval = 300;

/// The most events of a kind that are stored, and that are on their way at once. There are many if the
/// service was out of reach for days.
constexpr size_t mostRecords = 200;
constexpr size_t mostSending = 10;

constexpr int statusOk = 200;

engine::SettingsStore* settings() {
    return engine::SettingsStore::getInstance();
}

/// Returns whether Unity Ads has brought the player. Only then is an event kept until it is accepted.
bool isUnityPlayer() {
    return adsource::AdSourceUtils::getInstance()->getCurrentChannel() == "unityads";
}

bool contains(const std::vector<int>& times, int time) {
    return std::find(times.begin(), times.end(), time) != times.end();
}

/// Returns whether this status of an answer is about the event, and not about the service.
bool isRefusal(int status) {
    constexpr int timeout = 408;
    constexpr int tooManyRequests = 429;
    // For example, 400 and 404 are refusals. 408, 429 and 503 are not, so the event stays due and
    // is tried again after the pause.
    return status >= 400 && status < 500 && status != timeout && status != tooManyRequests;
}

/// Two sessions may have started in the same second, so only one of them is removed.
void removeOne(std::vector<int>* times, int time) {
    const auto found = std::find(times->begin(), times->end(), time);
    if (found != times->end())
        times->erase(found);
}

}  // namespace

// Only the time comes from the caller. The ids and the install time are read anew for each event,
// so a stored record needs no more than its time, and for revenue its amount.
UnityEvent::UnityEvent(int time)
    : advertisingId(IDFATool::getInstance()->getIDFAForUnity()),
      storeId(TorvexPlatform::getPackageName()),
      timeStamp(time),
      installTime(settings()->getIntegerForKey(installTimeKey)) {}

UnityEventManager* UnityEventManager::GetUnityEventManager() {
    static auto* const instance = new UnityEventManager();
    return instance;
}

// The pending value and the time of the last cut are restored too, so a restart neither loses what
// was collected nor starts the five minutes anew.
UnityEventManager::UnityEventManager()
    : campaignId_(settings()->getStringForKey(campaignIdKey)),
      gamerId_(settings()->getStringForKey(gamerIdKey)),
      gameId_(settings()->getStringForKey(gameIdKey)),
      sessions_(string2Vector<int>(settings()->getStringForKey(sessionsKey))),
      pendingEcpm_(settings()->getFloatForKey(pendingEcpmKey)),
      lastCut_(settings()->getIntegerForKey(lastCutKey)) {
    readUnityEventRecordAdRevenue();
}

void UnityEventManager::SaveActData(const std::string& campaignId, const std::string& gamerId,
                                    const std::string& gameId) {
    campaignId_ = campaignId;
    gamerId_ = gamerId;
    gameId_ = gameId;
    settings()->setStringForKey(campaignIdKey, campaignId);
    settings()->setStringForKey(gamerIdKey, gamerId);
    settings()->setStringForKey(gameIdKey, gameId);
}

std::string UnityEventManager::formatUrl(const UnityEvent& event, const std::string& parameters) const {
    const char* const idName = event.platform == "android" ? "aid" : "ifa";
    // Without an id the whole parameter is left out, and the query starts with "tracking_enabled".
    const std::string id =
        event.advertisingId.empty() ? "" : fmt::format("{}={}&", idName, event.advertisingId);
    const std::string path = fmt::format(
        "/v1/events?{}tracking_enabled={}&campaign_id={}&game_id={}&platform={}&store_id={}&{}&ts={}"
        "&install_ts={}&was_conversion_attributed={}&gamer_id={}",
        id, event.trackingEnabled, campaignId_, gameId_, event.platform, event.storeId, parameters,
        event.timeStamp, event.installTime, event.wasConversionAttributed, gamerId_);
    return TorvexAppConfig::getInstance()->getServerUrl("unity_ads", path);
}

bool UnityEventManager::hasAddress() const {
    // The empty path serves only to ask whether the configuration names the service at all.
    return !campaignId_.empty() && !gamerId_.empty() && !gameId_.empty() &&
           !TorvexAppConfig::getInstance()->getServerUrl("unity_ads", "").empty();
}

bool UnityEventManager::isServiceReady() const {
    return pause_.isOver() && hasAddress() && !IDFATool::getInstance()->getIDFAForUnity().empty();
}

// The limit counts each kind on its own and binds only the scans. A new session is sent without
// this test, even if 10 are already on their way.
bool UnityEventManager::isDue(const Progress& progress, int time) {
    return progress.sending.size() < mostSending && !contains(progress.sending, time) &&
           !contains(progress.refused, time);
}

void UnityEventManager::send(const std::string& url, int time, Progress* progress,
                             DeleteRecord deleteRecord) {
    if (!hasAddress())
        return;
    // Noted before the request starts, so that the next scan does not send the same event twice.
    // The pointer stays valid because it points into the manager, which is never destroyed.
    progress->sending.push_back(time);
    engine::HttpRequest request;
    request.url = url;
    // If the player has left, no frame runs, and the process may be killed before the callback. The next run
    // must not report the event again.
    request.statusCallback = [=, this](int status) {
        // Only the record is touched here, under its mutex. `progress` has no lock, so its changes
        // are left to the callback below.
        if (status == statusOk)
            (this->*deleteRecord)(time);
    };
    request.callback = [=, this](const engine::HttpResponse* response) {
        removeOne(&progress->sending, time);
        if (response->status == statusOk) {
            pause_.onSuccess();
        } else if (isRefusal(response->status)) {
            // This list is not stored, which is why the next run tries the event again. The record
            // itself remains.
            progress->refused.push_back(time);
            torvex::logErrorOnce("Unity Ads has refused an event: status {} {:.200}", response->status,
                                 response->body);
        } else {
            logFailedRequest(url, *response);
            pause_.onFailure();
        }
    };
    engine::HttpClient::getInstance()->send(std::move(request));
}

// ---- Sessions

void UnityEventManager::SendSessionEventByAuto() {
    const SessionEvent_st event(getTime());
    if (event.advertisingId.empty())
        return;
    // Recorded before it is sent. An answer that came first would find no record to delete, and
    // the session would be reported again later. If the ids of the install are still unknown,
    // send() does nothing and a later scan finds the record.
    setNewEventRecordSession(event.timeStamp);
    SendSessionEvent(event);
}

void UnityEventManager::scanUnityEventLogSend() {
    // The lock keeps a deletion on another thread from invalidating the iterators. The mutex is
    // not recursive, so nothing that the loop calls directly may add or delete a record.
    const std::lock_guard lock(recordsMutex_);
    if (sessions_.empty() || !isServiceReady())
        return;
    for (auto time = sessions_.rbegin(); time != sessions_.rend(); ++time) {
        // With 12 records and none on their way, the newest 10 are sent and the other 2 wait for a
        // later scan. Of two sessions with the same second, the second one waits until the first
        // is answered.
        if (isDue(sessionProgress_, *time))
            SendSessionEvent(SessionEvent_st(*time));
    }
}

std::string UnityEventManager::FormatSessionUrl(const SessionEvent_st& event) const {
    return formatUrl(event, "event=session");
}

void UnityEventManager::SendSessionEvent(const SessionEvent_st& event) {
    send(FormatSessionUrl(event), event.timeStamp, &sessionProgress_,
         &UnityEventManager::deleteRecordAboutSession);
}

void UnityEventManager::setNewEventRecordSession(int time) {
    if (!isUnityPlayer())
        return;
    const std::lock_guard lock(recordsMutex_);
    sessions_.push_back(time);
    while (sessions_.size() > mostRecords)
        sessions_.erase(sessions_.begin());
    saveUnityEventRecordSession();
}

// The session of a player from another channel has no record. Then nothing is removed, and the
// same list is saved again.
void UnityEventManager::deleteRecordAboutSession(int time) {
    const std::lock_guard lock(recordsMutex_);
    removeOne(&sessions_, time);
    saveUnityEventRecordSession();
}

// The caller must hold `recordsMutex_`. Each time is followed by a star, so 1700000000 and
// 1700000050 become "1700000000*1700000050*".
void UnityEventManager::saveUnityEventRecordSession() const {
    std::string text;
    for (const int time : sessions_)
        text += std::to_string(time) + "*";
    settings()->setStringForKey(sessionsKey, text);
}

// ---- Ad revenue

void UnityEventManager::UnityPurchaseEventCountEcpm(float ecpm) {
    pendingEcpm_ += ecpm;
    // Stored after each ad, so that the sum survives if the process is killed before the next cut.
    settings()->setFloatForKey(pendingEcpmKey, pendingEcpm_);
}

void UnityEventManager::scanUnityEventRevenue() {
    engine::mainScheduler().schedule([this](float) { reportRevenue(); }, this, reportInterval, false,
                                     "UnityEventManager_ScheduleCountTimeForAdRevenueEvent");
}

void UnityEventManager::reportRevenue() {
    // A cut before the channel is known would lose the money: the pending value is cleared, but
    // setNewEventRecordAdRevenue() stores nothing unless the channel is Unity Ads.
    if (pendingEcpm_ > 0 && secondsSince(lastCut_) >= cutInterval &&
        adsource::AdSourceUtils::getInstance()->isChannelKnown())
        cutRevenue();
    // Locked only now, because cutRevenue() takes the same mutex on its way to the new record.
    const std::lock_guard lock(recordsMutex_);
    if (revenue_.empty() || !isServiceReady())
        return;
    for (auto record = revenue_.rbegin(); record != revenue_.rend(); ++record) {
        if (isDue(revenueProgress_, record->first))
            SendAdRevenueEvent(PurchaseEvent_st(record->first, record->second));
    }
}

void UnityEventManager::cutRevenue() {
    constexpr float showsPerEcpm = 1000;
    lastCut_ = getTime();
    settings()->setIntegerForKey(lastCutKey, lastCut_);
    // Each value is the price of a thousand shows, so one show earns a thousandth of it. Two ads
    // with 12 and 8 leave 20 pending, which makes 0.02 dollars. The sum is cleared before the
    // record is stored, so that the same money is not counted twice.
    const float revenue = std::exchange(pendingEcpm_, 0.f) / showsPerEcpm;
    settings()->setFloatForKey(pendingEcpmKey, pendingEcpm_);
    setNewEventRecordAdRevenue(lastCut_, revenue);
}

std::string UnityEventManager::FormatAdRevenueUrl(const PurchaseEvent_st& event) const {
    return formatUrl(event,
                     fmt::format("event=ad_revenue&value={:.6g}&currency={}", event.revenue, event.currency));
}

void UnityEventManager::SendAdRevenueEvent(const PurchaseEvent_st& event) {
    send(FormatAdRevenueUrl(event), event.timeStamp, &revenueProgress_,
         &UnityEventManager::deleteRecordAboutAdRevenue);
}

void UnityEventManager::setNewEventRecordAdRevenue(int time, float revenue) {
    if (time < 1 || !isUnityPlayer())
        return;
    const std::lock_guard lock(recordsMutex_);
    // The other one may be on its way, so this cannot be added to it.
    while (revenue_.contains(time))
        time++;
    revenue_[time] = revenue;
    // The map is sorted by time, so its first entry is the oldest.
    while (revenue_.size() > mostRecords)
        revenue_.erase(revenue_.begin());
    saveUnityEventRecordAdRevenue();
}

void UnityEventManager::deleteRecordAboutAdRevenue(int time) {
    const std::lock_guard lock(recordsMutex_);
    revenue_.erase(time);
    saveUnityEventRecordAdRevenue();
}

void UnityEventManager::readUnityEventRecordAdRevenue() {
    Json records;
    parseJsonText(settings()->getStringForKey(revenueKey), &records);
    // A record without two numbers at its start is skipped, and the others are still read. No lock
    // is taken, as this runs only in the constructor.
    for (const Json& record : jsonArray(records)) {
        if (jsonAt(record, 0).is_number() && jsonAt(record, 1).is_number())
            revenue_[jsonInt(record, 0)] = static_cast<float>(jsonDouble(record, 1));
    }
}

// The caller must hold `recordsMutex_`. The text is an array of pairs, each with the time first
// and the dollars second, as the reader expects them.
void UnityEventManager::saveUnityEventRecordAdRevenue() const {
    Json records = Json::array();
    for (const auto& [time, revenue] : revenue_)
        records.push_back(Json::array({time, revenue}));
    settings()->setStringForKey(revenueKey, spacedJsonText(records));
}
