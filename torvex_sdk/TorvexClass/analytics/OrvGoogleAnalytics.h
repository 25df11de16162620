#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"
#include "torvex_sdk/TorvexClass/analytics/AnaLogEventType.h"
#include "torvex_sdk/TorvexClass/analytics/EventProperties.h"

namespace orvAnalytics {

/// Sends every analytics event of the SDK and the game. Each event is checked against the event list
/// (OrvSdkEventConfig), numbered, and then passed on to the analytics service of the Java side and to the
/// event log (`orvlog`). Main thread only.
class OrvGoogleAnalytics {
public:
    /// How an attempt at a level has ended.
    enum class ANA_LEVEL_END_TYPE : int { won = 1, failed = 2, replayed = 3, quit = 4 };
    enum class ANA_AD_TYPE : int { banner = 1, interstitial = 2, video = 3 };

    using StringProperties = std::map<std::string, std::string>;

    /// Returns the only instance. The first call creates it, and sends the events of the app's start.
    static OrvGoogleAnalytics* getInstance();

    // ---- Any event

    /// Sends an event. With `checkConfig` it is dropped unless the event list activates its name. Nothing at
    /// all is sent from a device in the blacklist. Texts are cut after 10,000 bytes.
    void addOtherEventInfoAndSend(const std::string& name, ANA_LOG_EVENT_TYPE type,
                                  EventProperties properties, bool checkConfig);
    /// Sends an event under the name of its type, if the event list activates it.
    void addOtherEventInfoAndSend(ANA_LOG_EVENT_TYPE type, EventProperties properties);
    /// Returns the name of ANA_kUnknown for a number that is no type.
    static std::string _getEventNameWithEventType(ANA_LOG_EVENT_TYPE type);

    // ---- Custom events. Each property is sent with the prefix "orvctm_", and two are added: the event's
    // name and the first version of the app on this device. A property "event_name" or "firstver" replaces
    // the added one.

    /// Send the event if the event list activates its name.
    void _onOrvANACustomEvent(const std::string& name, const StringProperties& properties);
    void _onOrvANACustomEvent(const std::string& name, const EventProperties& properties);
    /// Send the event in any case.
    void onOrvANACustomEvent(const std::string& name, const StringProperties& properties);
    void onOrvANACustomEvent(const std::string& name, const EventProperties& properties);

    // ---- Value events, which tell the advertising services what a player is worth. The event list cannot
    // stop them.

    void onOrvAnalyticsEventNoParam(const std::string& name);
    /// `value` is in dollars.
    void onOrvAnalyticsEventPurchase(const std::string& name, float value);
    void sendRFcEvent(const std::string& name, EventProperties properties);
    void _sendTestLoginDayWeightWorthEvent();

    // ---- The app. The SDK calls these, but not for a pause that a full-screen ad causes.

    void onAppResume();
    void onAppPause();

    // ---- Levels

    void onLevelStart(int levelId);
    /// `levelTime` is in seconds. `moves` is sent only for a level that was won. A property in `extra`
    /// replaces one of the event's own.
    void onLevelEnd(int levelId, ANA_LEVEL_END_TYPE endType, int levelTime, int moves,
                    const EventProperties& extra);

    // ---- Ads

    /// An ad is about to be shown, if one is ready. `timing` is the name of its placement.
    void onAdShouldShow(ANA_AD_TYPE type, const std::string& timing, int level);
    void onInternetOKShouldShowAd(const std::string& adId);
    /// `price` is in dollars for a thousand shows. The event takes what the flow log of the ad's show type
    /// has collected, and empties it.
    void onAdShow(const std::string& adId, float price, ad::AdType adType, const std::string& adPlatform,
                  const std::string& timing, const std::string& encryptedCpm);
    /// Also sends what the flow log has collected, but leaves it there for the next show.
    void onAdShowFailed(ad::AdShowType showType, const std::string& failType);
    void onAdClicked(const std::string& adId);
    void onAdRequestEnd(const StringProperties& properties);
    void onGoogbigRequest(EventProperties properties);
    void onGoogbigResponse(EventProperties properties);
    void onFacebookBannerBid(int oldTime, int lastLevelTime);
    void onBannerShowOrRefresh(const std::string& adId, float ecpm, int showingTime, int oldTime,
                               int nowTime);
    /// Keep the price of the ad that was shown last.
    void setPrice(float price) { price_ = price; }
    float getPrice() const { return price_; }

    // ---- House ads. `placement` is a number as text.

    void onGetInternalAdConfig(const std::string& placement, const std::string& adId);
    void onDownloadInternalAd(const std::string& placement, const std::string& adId);
    void onInternalAdInterstitialShow(const std::string& placement, const std::string& adId, int result);
    void onMapInternalAdShow(const std::string& adId);
    void onLevelOverInternalAdTableShow(const std::string& adId);

    // ---- Where the player comes from. The last three send nothing if the value is the one that was sent
    // last.

    /// Only the first 98 characters of `subChannelFrom` are sent.
    void onAdSourceGot(const std::string& api, const std::string& channel, const std::string& subChannelFrom,
                       const std::string& subChannelCreative, const std::string& country, float price,
                       const std::string& campaignId, const std::string& deepLink);
    void onAdWorthCountryGot(const std::string& country);
    void onGotIPAndServerTime(const std::string& ip, int serverTime);
    void onGotUserIDFA(const std::string& idfa);

    // ---- Rewards and purchases. `items` maps the id of each item to how many of it change hands.

    void getReward(int timing, int levelId, const std::map<int, int>& items);
    void initPurchase(int sku, int timing, int levelId);
    void inAppPurchased(int sku, int levelId, int timing, const std::map<int, int>& items);
    void consume(int sku, int count, int levelId, const std::map<int, int>& items);
    void PaymentAction(int shopId, int timing, int action, int error);

    // ---- The blacklist

    /// Adds a device id to the blacklist. The device's own id counts only if it is there before the first
    /// getInstance().
    static void addAnalyticsBlacklist(const std::string& deviceId);
    /// Stops all further events of this run if the id is in the blacklist.
    void isInAnalyticsBlacklist(const std::string& deviceId);

private:
    OrvGoogleAnalytics() = default;

    void _init();
    void _registUser();
    void onAppStart();

    int logIndex_ = 0;    ///< the number of the last event that was sent, counted over all runs
    int adLogIndex_ = 0;  ///< the number of ads that were shown, counted over all runs
    float price_ = 0;
    int resumeTime_ = 0;  ///< in steadySeconds(), when the app has started, come back or paused last
    std::string savedUserIdfa_;
    bool inBlacklist_ = false;
};

}  // namespace orvAnalytics
