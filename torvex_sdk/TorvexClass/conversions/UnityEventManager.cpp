#include "torvex_sdk/TorvexClass/conversions/UnityEventManager.h"

#include <algorithm>
#include <utility>

#include <fmt/format.h>

#include "engine/app/MainThread.h"
#include "engine/schedule/Scheduler.h"
#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourceUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWEUtils.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/conversions/IDFATool.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/net/ServerRequest.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"

namespace {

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

engine::SettingsStore* settings() {
    return engine::SettingsStore::getInstance();
}

/// Returns whether Unity Ads has brought the player. Only then is an event kept until it is accepted.
bool isUnityPlayer() {
    return adsource::AdSourceUtils::getInstance()->getCurrentChannel() == "unityads";
}

/// Two sessions may have started in the same second, so only one of them is removed.
void removeOne(std::vector<int>* times, int time) {
    const auto found = std::find(times->begin(), times->end(), time);
    if (found != times->end())
        times->erase(found);
}

}  // namespace

UnityEventManager* UnityEventManager::GetUnityEventManager() {
    static auto* const instance = new UnityEventManager();
    return instance;
}

UnityEventManager::UnityEventManager()
    : campaignId_(settings()->getStringForKey(campaignIdKey)),
      gamerId_(settings()->getStringForKey(gamerIdKey)),
      gameId_(settings()->getStringForKey(gameIdKey)),
      sessions_(ad::event::string2Vector<int>(settings()->getStringForKey(sessionsKey))),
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

bool UnityEventManager::send(const std::string& parameters, int time,
                             const std::function<void(bool)>& callback) const {
    constexpr const char* server = "unity_ads";
    const bool hasServer = !TorvexAppConfig::getInstance()->getServerAddress(server).empty();
    const std::string advertisingId = IDFATool::getInstance()->getIDFAForUnity();
    if (!hasServer || advertisingId.empty() || campaignId_.empty() || gamerId_.empty() || gameId_.empty())
        return false;

    const std::string path = fmt::format(
        "/v1/events?aid={}&tracking_enabled=1&campaign_id={}&game_id={}&platform=android&store_id={}&{}&ts={}"
        "&install_ts={}&was_conversion_attributed=1&gamer_id={}",
        advertisingId, campaignId_, gameId_, TorvexPlatform::getPackageName(), parameters, time,
        settings()->getIntegerForKey(installTimeKey), gamerId_);
    requestFromServer(server, path, [callback](const std::string* reply) { callback(reply != nullptr); });
    return true;
}

// ---- Sessions

void UnityEventManager::SendSessionEventByAuto() {
    if (IDFATool::getInstance()->getIDFAForUnity().empty())
        return;
    const int time = getTime();
    if (isUnityPlayer()) {
        sessions_.push_back(time);
        saveUnityEventRecordSession();
    }
    SendSessionEvent(time);
}

void UnityEventManager::scanUnityEventLogSend() {
    // There are many if the service was out of reach for months. The newest go first, since it may refuse old
    // ones for good, and the others follow with the next scans.
    constexpr size_t maxSending = 10;
    for (auto time = sessions_.rbegin(); time != sessions_.rend() && sendingSessions_.size() < maxSending;
         ++time) {
        if (std::find(sendingSessions_.begin(), sendingSessions_.end(), *time) == sendingSessions_.end())
            SendSessionEvent(*time);
    }
}

void UnityEventManager::SendSessionEvent(int time) {
    const bool isSent = send("event=session", time, [this, time](bool accepted) {
        removeOne(&sendingSessions_, time);
        if (accepted) {
            removeOne(&sessions_, time);
            saveUnityEventRecordSession();
        }
    });
    if (isSent)
        sendingSessions_.push_back(time);
}

void UnityEventManager::saveUnityEventRecordSession() const {
    std::string text;
    for (const int time : sessions_)
        text += std::to_string(time) + "*";
    settings()->setStringForKey(sessionsKey, text);
}

// ---- Ad revenue

void UnityEventManager::UnityPurchaseEventCountEcpm(float ecpm) {
    pendingEcpm_ += ecpm;
    settings()->setFloatForKey(pendingEcpmKey, pendingEcpm_);
}

void UnityEventManager::scanUnityEventRevenue() {
    engine::mainScheduler().schedule([this](float) { reportRevenue(); }, this, reportInterval, false,
                                     "UnityEventManager_ScheduleCountTimeForAdRevenueEvent");
}

void UnityEventManager::reportRevenue() {
    if (pendingEcpm_ > 0 && getTime() - lastCut_ >= cutInterval)
        cutRevenue();
    if (!isSendingRevenue_ && !revenue_.empty())
        SendAdRevenueEvent(revenue_.begin()->first, revenue_.begin()->second);
}

void UnityEventManager::cutRevenue() {
    constexpr float showsPerEcpm = 1000;
    lastCut_ = getTime();
    settings()->setIntegerForKey(lastCutKey, lastCut_);
    const float revenue = std::exchange(pendingEcpm_, 0.f) / showsPerEcpm;
    settings()->setFloatForKey(pendingEcpmKey, pendingEcpm_);
    if (isUnityPlayer()) {
        revenue_[lastCut_] = revenue;
        saveUnityEventRecordAdRevenue();
    }
}

void UnityEventManager::SendAdRevenueEvent(int time, float revenue) {
    const std::string parameters = fmt::format("event=ad_revenue&value={:.6g}&currency=USD", revenue);
    isSendingRevenue_ = send(parameters, time, [this, time](bool accepted) {
        isSendingRevenue_ = false;
        if (accepted) {
            revenue_.erase(time);
            saveUnityEventRecordAdRevenue();
        }
    });
}

void UnityEventManager::readUnityEventRecordAdRevenue() {
    Json records;
    parseJsonText(settings()->getStringForKey(revenueKey), &records);
    for (const Json& record : jsonArray(records)) {
        if (jsonAt(record, 0).is_number() && jsonAt(record, 1).is_number())
            revenue_[jsonInt(record, 0)] = static_cast<float>(jsonDouble(record, 1));
    }
}

void UnityEventManager::saveUnityEventRecordAdRevenue() const {
    Json records = Json::array();
    for (const auto& [time, revenue] : revenue_)
        records.push_back(Json::array({time, revenue}));
    settings()->setStringForKey(revenueKey, spacedJsonText(records));
}
