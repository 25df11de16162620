/*
 * Builds the SDK's analytics events and sends them all through one function, the
 * addOtherEventInfoAndSend() with four parameters. The public functions turn their arguments into
 * named properties and choose a type or a name. The common function then applies the blacklist and
 * the event configuration, numbers the event, shortens long texts, adds the base properties and
 * hands the result to the Java side and the event log. The counters and the marks of what was
 * already sent are kept in the settings store, so that they outlast a restart.
 */
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <utility>
#include <vector>

#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdFlowLogHandle.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/StrategyConfigUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdPreloader.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"
#include "torvex_sdk/TorvexClass/analytics/OrvSdkEventConfig.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexUserData.h"
#include "torvex_sdk/TorvexClass/eventlog/EventLog.h"
#include "torvex_sdk/TorvexClass/java/TXASSERT.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/statistics/DeviceIdUtils.h"
#include "torvex_sdk/TorvexClass/statistics/tables/TorvexAdStatistics.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/Thousandths.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"

namespace orvAnalytics {
namespace {

// Keys in the settings store.
constexpr char logIndexKey[] = "ana20201231_logindex";
// Saved with each event that is sent, though only onAdShow() raises the number.
constexpr char adLogIndexKey[] = "ana20201231_adlogindex";
// Once this is true, neither ANA_kRegistUser nor ANA_kUpdateUser is sent again.
constexpr char registeredKey[] = "ana20201231_k1reg";
// Holds the country that was sent last, as the keys below do for the IDFA and the IP address. An
// equal value is not sent a second time.
constexpr char countryKey[] = "ana20201231_k2cou";
constexpr char startTimesKey[] = "kAppStartTimesKey";
constexpr char idfaKey[] = "orvAnalytics_saveUserIdfa";
constexpr char ipKey[] = "onGotIPAndServerTime_OrvANAEventLog";

constexpr size_t maxSubChannelLength = 98;
/// Servers and other apps write some of the texts. The longest real ones, lists of ad units, have a few
/// kilobytes.
constexpr size_t maxTextLength = 10'000;
/// The type of an event that is sent by sendRFcEvent(). It has no name of its own.
constexpr auto rfcEvent = static_cast<ANA_LOG_EVENT_TYPE>(140);

engine::SettingsStore& settings() {
    return *engine::SettingsStore::getInstance();
}

std::vector<std::string>& blacklist() {
    // Built at its first use, so ids can be added before the analytics exist.
    static std::vector<std::string> deviceIds;
    return deviceIds;
}

/// Adds the numbers of the preloader's current load, or only that of the session if there is no preloader.
void addRequestIndex(ad::AdShowType showType, EventProperties& properties) {
    // In session 7 without a preloader the text is "__7". The session number must have been set by
    // then, which onAdShowFailed() ensures before it calls this.
    const ad::AdPreloader* const preloader = ad::AdPreloader::shared(showType);
    properties["other_idx"] =
        preloader ? preloader->getOtherIdx() : "__" + std::to_string(ad::StrategyConfigUtils::_sessionNum);
}

void addFlowLog(ad::AdShowType showType, EventProperties& properties, bool clear) {
    // onAdShow() passes true for `clear`, because the flow ends with the ad on screen.
    // onAdShowFailed() passes false and leaves the texts for the show that may still follow.
    ad::AdFlowLogHandle::share(showType)->getAdFlowInfo(properties, ad::AdFlowLogHandle::maxFlowTexts, clear);
}

/// Adds the items as the text of a JSON object, unless there are none.
EventProperties withItems(EventProperties properties, const std::map<int, int>& items) {
    // The property is a text and not a nested object: two pieces of item 3 give {"3":2} as a
    // string. With no items the object would stay null and print as "null", so the property is
    // then left out.
    Json counts;
    for (const auto& [id, count] : items)
        counts[std::to_string(id)] = count;
    if (!items.empty())
        properties["items"] = compactJsonText(counts);
    return properties;
}

EventProperties _perprocessCustomEventProperties(const std::string& name, const EventProperties& properties) {
    // The event keeps its own name when it is sent, and the prefixed one travels as a property:
    // "AdShowFail" is accompanied by "ANA_kce_AdShowFail".
    EventProperties prepared{
        {"orvctm_firstver", std::to_string(TorvexUserData::getInstance()->getFirstAppVersion())},
        {"orvctm_event_name", "ANA_kce_" + name},
    };
    // The prefix keeps the caller's names apart from the base properties that are added later, so
    // "level" becomes "orvctm_level". A caller's "event_name" or "firstver" would replace the
    // entry set above.
    for (const auto& [key, value] : properties)
        prepared["orvctm_" + key] = value;
    return prepared;
}

}  // namespace

OrvGoogleAnalytics* OrvGoogleAnalytics::getInstance() {
    // A plain pointer, because entering a static's initialiser again while it is running would be
    // undefined. Here the inner call finds the pointer set and returns it.
    static OrvGoogleAnalytics* instance = nullptr;
    if (!instance) {
        // The events that _init() sends may lead back here, and have to find the instance.
        instance = new OrvGoogleAnalytics();
        instance->_init();
    }
    return instance;
}

void OrvGoogleAnalytics::_init() {
    // The counters are loaded before the first event, since each event raises the log index and
    // writes it back.
    logIndex_ = settings().getIntegerForKey(logIndexKey);
    adLogIndex_ = settings().getIntegerForKey(adLogIndexKey);
    _registUser();
    // The first onAppPause() measures from here, because no onAppResume() precedes it.
    resumeTime_ = steadySeconds();
    savedUserIdfa_ = settings().getStringForKey(idfaKey);
    TorvexPlatform::SetGoogleAnalyticsUserID(TorvexFile::getInstance()->getRandomUUID());
    // From here on a listed device sends nothing, and that includes the app start event below.
    isInAnalyticsBlacklist(DeviceIdUtils::getDeviceId());
    onAppStart();
}

void OrvGoogleAnalytics::_registUser() {
    if (settings().getBoolForKey(registeredKey))
        return;
    const TorvexUserData* const user = TorvexUserData::getInstance();
    const int firstVersion = user->getFirstAppVersion();
    // A first version equal to the running one means a new player. With a first version of 110 and
    // a running one of 120 the player was there before this mark existed, and is sent as an update
    // instead.
    const bool isNew = firstVersion == user->getAppVersion();
    addOtherEventInfoAndSend(
        isNew ? ANA_kRegistUser : ANA_kUpdateUser,
        {{"first_ver", firstVersion}, {"device_memory", TorvexPlatform::getTotalMemory()}});
    settings().setBoolForKey(registeredKey, true);
    if (isNew)
        _sendTestLoginDayWeightWorthEvent();
}

// ---- Any event

void OrvGoogleAnalytics::addOtherEventInfoAndSend(const std::string& name, ANA_LOG_EVENT_TYPE type,
                                                  EventProperties properties, bool checkConfig) {
    // The blacklist also holds for events that skip the configuration. A dropped event returns
    // before the counting, so it leaves no gap in the log indices.
    if (inBlacklist_ || (checkConfig && !OrvSdkEventConfig::isSendEvent(name)))
        return;
    ++logIndex_;
    // Written with each event and not at the end, so that the numbering continues even after the
    // process was killed. The ad index was raised by onAdShow() and is only saved here; if that
    // event was dropped, the next one that passes saves it.
    settings().setIntegerForKey(logIndexKey, logIndex_);
    settings().setIntegerForKey(adLogIndexKey, adLogIndex_);

    // Only texts are shortened: one of 12000 bytes keeps its first 10000. The reference from
    // get_ref() avoids copying a text just to measure it.
    for (auto& [key, value] : properties) {
        if (value.is_string() && value.get_ref<const std::string&>().size() > maxTextLength)
            value = jsonString(value).substr(0, maxTextLength);
    }
    // The check sees only the caller's properties, because the base ones are added after it. The
    // log index must be raised before they are, since it is one of them.
    OrvSdkEventConfig::checkBaseEventProperties(name, properties);
    OrvSdkEventConfig::addBaseEventProperties(properties, logIndex_);

    // Custom events go to the Java side only while the event log is off, so that nobody counts one twice.
    if (type != ANA_kCustomEvent || !orvlog::isLoggingOpen())
        TorvexPlatform::SendGoogleAnalyticsEventLog(name, compactJsonText(Json(properties)));
    // The event log gets each event that has come this far, custom or not, together with the type
    // by which it filters.
    orvlog::sendFirebaseEvent(name, type, properties);
}

void OrvGoogleAnalytics::addOtherEventInfoAndSend(ANA_LOG_EVENT_TYPE type, EventProperties properties) {
    // These events always depend on the configuration: unless it has activated the name, nothing
    // is sent.
    addOtherEventInfoAndSend(_getEventNameWithEventType(type), type, std::move(properties), true);
}

std::string OrvGoogleAnalytics::_getEventNameWithEventType(ANA_LOG_EVENT_TYPE type) {
    switch (type) {
#define NAME_OF_EVENT(name, number) \
    case name:                      \
        return #name;
        // Becomes one case for each entry of the list, such as ANA_kAdShow returning
        // "ANA_kAdShow". An event added to the list gets its name here without further work.
        ANA_LOG_EVENT_TYPES(NAME_OF_EVENT)
#undef NAME_OF_EVENT
    }
    // Reached only by a number outside the list, such as 140.
    return "ANA_kUnknown";
}

// ---- Custom events

void OrvGoogleAnalytics::_onOrvANACustomEvent(const std::string& name, const StringProperties& properties) {
    // Each string becomes a JSON string, after which both overloads share one path.
    _onOrvANACustomEvent(name, EventProperties(properties.begin(), properties.end()));
}

void OrvGoogleAnalytics::_onOrvANACustomEvent(const std::string& name, const EventProperties& properties) {
    addOtherEventInfoAndSend(name, ANA_kCustomEvent, _perprocessCustomEventProperties(name, properties),
                             true);
}

void OrvGoogleAnalytics::onOrvANACustomEvent(const std::string& name, const StringProperties& properties) {
    onOrvANACustomEvent(name, EventProperties(properties.begin(), properties.end()));
}

// Unlike the functions with the leading underscore, this passes false for the configuration check.
// These events are sent even if the configuration does not have their name; the blacklist still
// applies.
void OrvGoogleAnalytics::onOrvANACustomEvent(const std::string& name, const EventProperties& properties) {
    addOtherEventInfoAndSend(name, ANA_kCustomEvent, _perprocessCustomEventProperties(name, properties),
                             false);
}

// ---- Value events

void OrvGoogleAnalytics::onOrvAnalyticsEventNoParam(const std::string& name) {
    // The events sent from here share the type 94 and differ only in their names, so the number is
    // also sent as a property.
    EventProperties properties{{"event_type_int", static_cast<int>(ANA_kAdWorthEvent)}};
    // This one event also carries what is known about the ads shown in its minutes. It is
    // recognised by its text, so the caller has to pass the enumerator's exact name.
    if (name == _getEventNameWithEventType(ANA_kOrvGeneralEvent_5Mins_Ad_Shows)) {
        for (const auto& [key, value] :
             ad::event::AdWorthEventDataUtils::getInstance()->getAdShowInfoInMins())
            properties[key] = value;
    }
    addOtherEventInfoAndSend(name, ANA_kAdWorthEvent, std::move(properties), false);
}

void OrvGoogleAnalytics::onOrvAnalyticsEventPurchase(const std::string& name, float value) {
    // The amount is sent twice, under the SDK's own name and as `value`, which Google Analytics
    // reads as revenue together with `currency`.
    addOtherEventInfoAndSend(name, ANA_kAdWorthEvent,
                             {{"orv_ad_purchase", value}, {"currency", "USD"}, {"value", value}}, false);
}

void OrvGoogleAnalytics::sendRFcEvent(const std::string& name, EventProperties properties) {
    // The type serves the event log alone. It is not in the list, so the name has to come from the
    // caller.
    addOtherEventInfoAndSend(name, rfcEvent, std::move(properties), false);
}

void OrvGoogleAnalytics::_sendTestLoginDayWeightWorthEvent() {
    // Sent once for each new player, directly after the registration, with a value of 0.01 USD.
    onOrvAnalyticsEventPurchase(_getEventNameWithEventType(ANA_AdWorth001_kLoginDays_230601), 0.01F);
}

// ---- The app

void OrvGoogleAnalytics::onAppStart() {
    // _init() is the caller, so this counts processes and not returns from the background. The new
    // count is saved before it is sent: a stored 4 becomes 5, and 5 is reported.
    const int count = settings().getIntegerForKey(startTimesKey) + 1;
    settings().setIntegerForKey(startTimesKey, count);
    addOtherEventInfoAndSend(ANA_kAppStart, {{"app_start_time", count}});
}

void OrvGoogleAnalytics::onAppResume() {
    resumeTime_ = steadySeconds();
    addOtherEventInfoAndSend(ANA_kAppOnResume, {});
}

void OrvGoogleAnalytics::onAppPause() {
    const int now = steadySeconds();
    // The exchange returns the old start and sets the new one in a single step. A resume at 100
    // and a pause at 160 give 60 seconds; another pause at 200 without a resume gives 40 and not
    // 100, so no second is counted twice.
    const int seconds = now - std::exchange(resumeTime_, now);
    addOtherEventInfoAndSend(ANA_kAppOnPause, {{"session_time", seconds}});
}

// ---- Levels

void OrvGoogleAnalytics::onLevelStart(int levelId) {
    addOtherEventInfoAndSend(ANA_kLevelStart, {{"level_id", levelId}});
}

void OrvGoogleAnalytics::onLevelEnd(int levelId, ANA_LEVEL_END_TYPE endType, int levelTime, int moves,
                                    const EventProperties& extra) {
    EventProperties properties{
        {"level_id", levelId}, {"end_type", static_cast<int>(endType)}, {"level_time", levelTime}};
    // The number of moves is sent only for a win; for other results the property is absent and not
    // 0.
    if (endType == ANA_LEVEL_END_TYPE::won)
        properties["moves"] = moves;
    for (const auto& [key, value] : extra) {
        // The extra properties must not use a name that is already taken, because the assignment
        // below would replace the value. "moves" is taken only after a win.
        TXASSERT(!properties.contains(key), "错误： 存在重复的key");
        properties[key] = value;
    }
    addOtherEventInfoAndSend(ANA_kLevelEnd, std::move(properties));
}

// ---- Ads

void OrvGoogleAnalytics::onAdShouldShow(ANA_AD_TYPE type, const std::string& timing, int level) {
    addOtherEventInfoAndSend(ANA_kAdShouldShow,
                             {{"ad_type", static_cast<int>(type)}, {"timing", timing}, {"level", level}});
}

void OrvGoogleAnalytics::onInternetOKShouldShowAd(const std::string& adId) {
    addOtherEventInfoAndSend(ANA_kAdShouldShowNetOk, {{"ad_id", adId}});
}

void OrvGoogleAnalytics::onAdShow(const std::string& adId, float price, ad::AdType adType,
                                  const std::string& adPlatform, const std::string& timing,
                                  const std::string& encryptedCpm) {
    EventProperties properties{
        {"ad_id", adId},
        {"ecpm", toThousandths(price)},
        {"ad_type", static_cast<int>(adType)},
        {"ad_platform", adPlatform},
        {"timing", timing},
        {"fb_encrypted_cpm", encryptedCpm},
        {"ad_show_days", std::to_string(TorvexAdStatistics::getInstance()->queryAdShowDays())},
    };
    // Raised before the event is sent, because addOtherEventInfoAndSend() is what saves it.
    ++adLogIndex_;
    addFlowLog(ad::getAdShowTypeByAdType(adType), properties, true);
    addOtherEventInfoAndSend(ANA_kAdShow, std::move(properties));
}

void OrvGoogleAnalytics::onAdShowFailed(ad::AdShowType showType, const std::string& failType) {
    ad::StrategyConfigUtils::getInstance();  // sets the session's number and mark
    EventProperties properties{
        {"ad_show_type", ad::getAdshowTypeString(showType)},
        {"fail_type", failType},
        {"session_changed", ad::StrategyConfigUtils::_isNewSession},
    };
    addRequestIndex(showType, properties);
    addFlowLog(showType, properties, false);
    // Goes out as a custom event that the configuration has to activate, so the properties above
    // arrive with the "orvctm_" prefix.
    _onOrvANACustomEvent("AdShowFail", properties);
}

void OrvGoogleAnalytics::onAdClicked(const std::string& adId) {
    addOtherEventInfoAndSend(ANA_kAdClick, {{"ad_id", adId}});
}

void OrvGoogleAnalytics::onAdRequestEnd(const StringProperties& properties) {
    EventProperties sent(properties.begin(), properties.end());
    // Set after the copy, so it replaces a "country" that the caller may have passed.
    sent["country"] = ad::AdWorthUtils::getInstance()->findCountry();
    addOtherEventInfoAndSend(ANA_kOrvAdRequestEnd, std::move(sent));
}

void OrvGoogleAnalytics::onGoogbigRequest(EventProperties properties) {
    addOtherEventInfoAndSend(ANA_kGBidOrvServerRequest, std::move(properties));
}

void OrvGoogleAnalytics::onGoogbigResponse(EventProperties properties) {
    addOtherEventInfoAndSend(ANA_kGBidOrvServerResponse, std::move(properties));
}

void OrvGoogleAnalytics::onFacebookBannerBid(int oldTime, int lastLevelTime) {
    addOtherEventInfoAndSend(ANA_kOnFacebookBannerBid,
                             {{"old_time", oldTime}, {"last_lvl_time", lastLevelTime}});
}

void OrvGoogleAnalytics::onBannerShowOrRefresh(const std::string& adId, float ecpm, int showingTime,
                                               int oldTime, int nowTime) {
    // The price is sent as it comes, while onAdShow() converts its own with toThousandths(). The
    // two "ecpm" properties are therefore not in the same form.
    addOtherEventInfoAndSend(ANA_kOnBannerShowOrRefresh, {{"ad_id", adId},
                                                          {"ecpm", ecpm},
                                                          {"showing_time", showingTime},
                                                          {"showing_oldtime", oldTime},
                                                          {"showing_nowtime", nowTime}});
}

// ---- House ads

void OrvGoogleAnalytics::onGetInternalAdConfig(const std::string& placement, const std::string& adId) {
    // The placement is a number in the form of a text: "3" is sent as 3. atoi() gives 0 for a text
    // that does not begin with a number. The two functions below treat it in the same way.
    addOtherEventInfoAndSend(ANA_kInternalAdConfig,
                             {{"type", std::atoi(placement.c_str())}, {"ad_id", adId}});
}

void OrvGoogleAnalytics::onDownloadInternalAd(const std::string& placement, const std::string& adId) {
    addOtherEventInfoAndSend(ANA_kInternalAdDownload,
                             {{"type", std::atoi(placement.c_str())}, {"ad_id", adId}});
}

void OrvGoogleAnalytics::onInternalAdInterstitialShow(const std::string& placement, const std::string& adId,
                                                      int result) {
    addOtherEventInfoAndSend(ANA_kInternalAdInterstitialShow,
                             {{"type", std::atoi(placement.c_str())}, {"ad_id", adId}, {"result", result}});
}

void OrvGoogleAnalytics::onMapInternalAdShow(const std::string& adId) {
    addOtherEventInfoAndSend(ANA_kMapIconShow, {{"ad_id", adId}});
}

void OrvGoogleAnalytics::onLevelOverInternalAdTableShow(const std::string& adId) {
    addOtherEventInfoAndSend(ANA_kLevelOverIconTableShow, {{"ad_id", adId}});
}

// ---- Where the player comes from

void OrvGoogleAnalytics::onAdSourceGot(const std::string& api, const std::string& channel,
                                       const std::string& subChannelFrom,
                                       const std::string& subChannelCreative, const std::string& country,
                                       float price, const std::string& campaignId,
                                       const std::string& deepLink) {
    // A text of 98 bytes is sent whole, one of 99 loses its last byte. strlen() measures up to the
    // first null character, even if the string itself is longer.
    const bool isLong = std::strlen(subChannelFrom.c_str()) > maxSubChannelLength;
    addOtherEventInfoAndSend(
        ANA_kAdSourceGot,
        {{"api", api},
         {"channel", channel},
         {"sub_channel_from", isLong ? subChannelFrom.substr(0, maxSubChannelLength) : subChannelFrom},
         {"sub_channel_creative", subChannelCreative},
         {"country", country},
         {"price", toThousandths(price)},
         {"campaign_Id", campaignId},
         {"fb_deeplink", deepLink}});
}

void OrvGoogleAnalytics::onAdWorthCountryGot(const std::string& country) {
    const std::string sent = settings().getStringForKey(countryKey);
    // An empty stored value means that no country has been sent yet. The first one is then sent
    // whatever it is, and later ones only if they differ.
    if (!sent.empty() && sent == country)
        return;
    addOtherEventInfoAndSend(ANA_kUpdateCountry, {{"country", country}});
    settings().setStringForKey(countryKey, country);
}

void OrvGoogleAnalytics::onGotIPAndServerTime(const std::string& ip, int /*serverTime*/) {
    // Only a change is sent: the addresses A, A, B make two events. The server time plays no part
    // in this.
    if (settings().getStringForKey(ipKey) == ip)
        return;
    addOtherEventInfoAndSend(ANA_kGotIP, {{"ip", ip}});
    settings().setStringForKey(ipKey, ip);
}

void OrvGoogleAnalytics::onGotUserIDFA(const std::string& idfa) {
    // Compared with the member that _init() has loaded, so repeated calls do not read the settings
    // store.
    if (savedUserIdfa_ == idfa)
        return;
    savedUserIdfa_ = idfa;
    settings().setStringForKey(idfaKey, idfa);
    addOtherEventInfoAndSend(ANA_kGotUserIDFA, {{"user_idfa", idfa}});
}

// ---- Rewards and purchases

void OrvGoogleAnalytics::getReward(int timing, int levelId, const std::map<int, int>& items) {
    // The items are added only if there are some, so a reward without items has no "items"
    // property at all.
    addOtherEventInfoAndSend(ANA_GetRvReward, withItems({{"timing", timing}, {"level_id", levelId}}, items));
}

void OrvGoogleAnalytics::initPurchase(int sku, int timing, int levelId) {
    addOtherEventInfoAndSend(ANA_InitPurchase, {{"sku", sku}, {"timing", timing}, {"level_id", levelId}});
}

void OrvGoogleAnalytics::inAppPurchased(int sku, int levelId, int timing, const std::map<int, int>& items) {
    addOtherEventInfoAndSend(ANA_InAppPurchase,
                             withItems({{"sku", sku}, {"level_id", levelId}, {"timing", timing}}, items));
}

void OrvGoogleAnalytics::consume(int sku, int count, int levelId, const std::map<int, int>& items) {
    addOtherEventInfoAndSend(ANA_Consume,
                             withItems({{"sku", sku}, {"count", count}, {"level_id", levelId}}, items));
}

void OrvGoogleAnalytics::PaymentAction(int shopId, int timing, int action, int error) {
    addOtherEventInfoAndSend(ANA_PaymentAction,
                             {{"shop_id", shopId}, {"timing", timing}, {"action", action}, {"error", error}});
}

// ---- The blacklist

void OrvGoogleAnalytics::addAnalyticsBlacklist(const std::string& deviceId) {
    // An id has to be added before the first getInstance(), because _init() looks the device up
    // only once. Later additions have no effect until isInAnalyticsBlacklist() is called again.
    blacklist().push_back(deviceId);
}

void OrvGoogleAnalytics::isInAnalyticsBlacklist(const std::string& deviceId) {
    const std::vector<std::string>& ids = blacklist();
    // An empty id never matches, so a device whose id is not known yet is not taken for a listed
    // one. The mark is only ever set here and not cleared, so a later call with another id does
    // not switch the events on again.
    if (!deviceId.empty() && std::find(ids.begin(), ids.end(), deviceId) != ids.end())
        inBlacklist_ = true;
}

}  // namespace orvAnalytics
