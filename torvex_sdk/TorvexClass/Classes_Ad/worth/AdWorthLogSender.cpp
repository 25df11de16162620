#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthLogSender.h"

#include <utility>

#include "engine/net/HttpClient.h"
#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace ad {
namespace {

// Keys in the settings store.
constexpr char registeredKey[] = "adwls_w10";
constexpr char indexKey[] = "adwls_w11";
constexpr char countryKey[] = "adwls_w12";  ///< that of the last record

/// What a record is about.
enum RecordId {
    userRegistered = 1,
    countryFound = 2,
    levelStarted = 3,
    adLoadEnded = 4,
    adShown = 5,
    adClicked = 6,
    installAttributed = 7,
    adShouldShow = 8,
    appResumed = 9,
    appPaused = 10,
    addressFound = 11,
};

enum LoadResult { loaded = 1, failedWithFlag = 2, failed = 3 };
/// These differ from the numbers of AdShowType.
enum AdPlace { banner = 1, interstitial = 2 };

std::string record(RecordId id, Json members = Json::object()) {
    members["id"] = static_cast<int>(id);
    const std::string text = spacedJsonText(members);
    torvex::sdkLog().debug("Ads: {}", text);
    return text;
}

}  // namespace

AdWorthLogSender* AdWorthLogSender::getInstance() {
    static auto* const instance = new AdWorthLogSender();
    return instance;
}

std::string AdWorthLogSender::onAppPause() {
    return record(appPaused);
}

std::string AdWorthLogSender::onAppResume() {
    return record(appResumed);
}

std::string AdWorthLogSender::onLevelStart(int level) {
    return record(levelStarted, {{"level_id", level}});
}

std::string AdWorthLogSender::onAdLoadSuccessed(const std::string& adKey) {
    return record(adLoadEnded, {{"ad_id", adKey}, {"result", loaded}});
}

std::string AdWorthLogSender::onAdLoadFailed(const std::string& adKey, bool flag,
                                             const std::string& message) {
    if (flag)
        return record(adLoadEnded, {{"ad_id", adKey}, {"result", failedWithFlag}});
    return record(adLoadEnded, {{"ad_id", adKey}, {"result", failed}, {"err_msg", message}});
}

std::string AdWorthLogSender::onAdShow(const std::string& adKey) {
    return record(adShown, {{"ad_id", adKey}});
}

std::string AdWorthLogSender::onAdClicked(const std::string& adKey) {
    return record(adClicked, {{"ad_id", adKey}});
}

std::string AdWorthLogSender::onAdShouldShow_Banner() {
    return record(adShouldShow, {{"ad_type", banner}});
}

std::string AdWorthLogSender::onAdShouldShow_Interstitial() {
    return record(adShouldShow, {{"ad_type", interstitial}});
}

std::string AdWorthLogSender::onAdWorthCountryGot(const std::string& country) {
    auto* const settings = engine::SettingsStore::getInstance();
    const std::string last = settings->getStringForKey(countryKey);
    if (!last.empty() && last == country)
        return {};
    settings->setStringForKey(countryKey, country);
    return record(countryFound, {{"country", country}});
}

std::string AdWorthLogSender::onAdSourceGot(const std::string& api, const std::string& channel,
                                            const std::string& subChannelFrom,
                                            const std::string& subChannelCreative, const std::string& country,
                                            float price, const std::string& info) {
    return record(installAttributed, {{"api", api},
                                      {"channel", channel},
                                      {"sub_channel_from", subChannelFrom},
                                      {"sub_channel_creative", subChannelCreative},
                                      {"country", country},
                                      {"price", price},
                                      {"info", info}});
}

std::string AdWorthLogSender::onGotIPAndServerTime(const std::string& ip, int /*serverTime*/) {
    return record(addressFound, {{"ip", ip}});
}

std::string AdWorthLogSender::_registUser() {
    constexpr int sdkVersion = 4;
    auto* const settings = engine::SettingsStore::getInstance();
    if (settings->getBoolForKey(registeredKey))
        return {};
    settings->setBoolForKey(registeredKey, true);
    TorvexFile* const file = TorvexFile::getInstance();
    return record(userRegistered, {{"first_ver", file->getFirstVersionCode()},
                                   {"first_login_time", file->getFirstLaunchSec()},
                                   {"sdk_ver", sdkVersion}});
}

int AdWorthLogSender::_logIndex() {
    constexpr int lastIndex = 2147483645;
    auto* const settings = engine::SettingsStore::getInstance();
    const int previous = settings->getIntegerForKey(indexKey);
    const int index = previous < lastIndex ? previous + 1 : 0;
    settings->setIntegerForKey(indexKey, index);
    return index;
}

void AdWorthLogSender::_postDataToServer(const std::string& url, const std::string& body,
                                         const std::function<void()>& onSuccess,
                                         const std::function<void()>& onFailure) {
    engine::HttpRequest request;
    request.method = engine::HttpRequest::Method::Post;
    request.url = url;
    request.body = body.c_str();
    request.callback = [onSuccess, onFailure](const engine::HttpResponse* response) {
        const bool isAccepted = response->status == 200 && response->body == "ok";
        if (const auto& callback = isAccepted ? onSuccess : onFailure)
            callback();
    };
    engine::HttpClient::getInstance()->send(std::move(request));
}

}  // namespace ad
