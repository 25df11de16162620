#include "torvex_sdk/TorvexClass/AdSource/AdSourceUtils.h"

#include <algorithm>

#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourceData.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourceNetStates.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourcePlatformUtils.h"
#include "torvex_sdk/TorvexClass/AdSource/Referrer.h"
#include "torvex_sdk/TorvexClass/AdSource/S2SReply.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthLogSender.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/conversions/AdMobResponseEvent.h"
#include "torvex_sdk/TorvexClass/conversions/GoogleAdsSenders.h"
#include "torvex_sdk/TorvexClass/conversions/IDFATool.h"
#include "torvex_sdk/TorvexClass/conversions/UnityEventManager.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/net/EndpointClient.h"
#include "torvex_sdk/TorvexClass/net/GameToolNet.h"
#include "torvex_sdk/TorvexClass/net/ServerReply.h"
#include "torvex_sdk/TorvexClass/statistics/retained/TorvexRetained.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"
#include "torvex_sdk/TorvexClass/tools/UrlEncodeHelper.h"

namespace adsource {
namespace {

/// The names of campaigns have some dozen characters, but in a link each of them may take nine bytes.
constexpr size_t maxTextLength = 1000;

AdSourceData* data() {
    return AdSourceData::getInstance();
}

AdSourceNetStates* requests() {
    return AdSourceNetStates::getInstance();
}

/// Returns whether a source may be asked: it has not given its final answer, and is not being asked.
bool isDue(AdSourceFromType source, ADSOURCE_NET_TYPE request) {
    return !data()->isSourceRequestFinished(source) && requests()->isNetNeedSend(request);
}

/// Notes that a source has given its final answer.
void finish(AdSourceFromType source, ADSOURCE_NET_TYPE request) {
    requests()->onNetStateChanged(request, NET_STATE_DONE);
    data()->setSourceReuestFinished(source);
}

/// Returns what follows the server's address.
std::string toQuery(const Json& content) {
    return "&data=[" + UrlEncodeHelper::url_encode(spacedJsonText(content)) + "]&test=1";
}

/// Sends `content` to one of the maker's servers. `onReply` receives any text, also after a failure.
void send(ADSOURCE_NET_TYPE request, NET_ACT act, const Json& content,
          const GameToolNet::ReplyCallback& onReply) {
    constexpr int retries = 3;
    constexpr int retryDelay = 5;
    requests()->onNetStateChanged(request, NET_STATE_SENDING);
    GameToolNet::getInstance()->sendHttp(act, toQuery(content), onReply, retries, retryDelay);
}

/// Notes that one of the maker's servers has not accepted a request, and logs what it has said.
void fail(ADSOURCE_NET_TYPE request, NET_ACT act, const std::string& reply) {
    requests()->onNetStateChanged(request, NET_STATE_FAILED);
    if (reply != GameToolNet::networkFail)
        torvex::logErrorOnce("The attribution is refused by {}: {:.200}",
                             GameToolNet::getInstance()->getUrl(act), reply);
}

/// Cuts texts that are longer than those of real campaigns. Anybody can write a link that leads to an
/// install.
AdSource withShortTexts(AdSource source) {
    for (std::string* const text : {&source.channel, &source.subChannelFrom, &source.subChannelCreative,
                                    &source.country, &source.campaignId, &source.fbDeeplink})
        text->resize(std::min(text->size(), maxTextLength));
    return source;
}

/// Returns everything that the sources have told, with so many bytes of each text. The server knows each
/// value by its place.
Json describeSources(int serverDate, const std::string& advertisingId, const AdSource& best,
                     size_t textLength) {
    Json values = Json::array({serverDate, TorvexFile::getInstance()->getRandomUUID(), advertisingId});
    const auto addText = [&](const std::string& text) { values.push_back(text.substr(0, textLength)); };
    const auto add = [&](const AdSource& source) {
        addText(source.subChannelFrom);
        addText(source.subChannelCreative);
        addText(source.country);
        values.push_back(source.price);
    };
    addText(best.channel);
    add(best);
    values.insert(values.end(), {"", "", "", ""});
    add(data()->getSource(FROM_FACEBOOK_API));
    const AdSource s2s = data()->getSource(FROM_S2S_API);
    addText(s2s.channel);
    add(s2s);
    add(data()->getSource(FROM_GOOGLE_REFERRER_BROADCAST));
    add(data()->getSource(FROM_GOOGLE_REFERRER));
    values.push_back("");
    return values;
}

}  // namespace

AdSourceUtils* AdSourceUtils::getInstance() {
    static auto* const instance = new AdSourceUtils();
    return instance;
}

AdSourceUtils::AdSourceUtils() : maxPrioritySource_(data()->getMaxPrioritySource()) {}

bool AdSourceUtils::isChannelKnown() const {
    return data()->isSourceRequestFinished(FROM_S2S_API) ||
           (!maxPrioritySource_.channel.empty() &&
            maxPrioritySource_.getPriority() >= AdSource::getPriorityByFromType(FROM_S2S_API));
}

void AdSourceUtils::requestAllSource() {
    if (!AdSourceData::isInstallAttributed())
        return;
    const int priority = maxPrioritySource_.getPriority();
    if (isDue(FROM_FACEBOOK_API, NET_FACEBOOK_API)) {
        requests()->onNetStateChanged(NET_FACEBOOK_API, NET_STATE_SENDING);
        AdSourcePlatformUtils::callFacebookApi();
    }
    callGoogleS2SAPI();
    callS2SApi();
    if (isDue(FROM_GOOGLE_REFERRER, NET_GOOGLE_REFERRER_API)) {
        requests()->onNetStateChanged(NET_GOOGLE_REFERRER_API, NET_STATE_SENDING);
        AdSourcePlatformUtils::callGoogleReferrerApi();
    }
    if (priority < AdSource::getPriorityByFromType(FROM_GOOGLE_REFERRER_BROADCAST))
        AdSourcePlatformUtils::requestGoogleReferrerBroadcast();
    if (priority < AdSource::getPriorityByFromType(FROM_FACEBOOK_CONTENT_PROVIDER))
        AdSourcePlatformUtils::callFacebookContentProvider();
}

void AdSourceUtils::receiveAdSource(const std::string& name, const AdSource& received) {
    if (!AdSourceData::isInstallAttributed())
        return;
    const AdSource source = withShortTexts(received);
    data()->saveAdSource(source);
    ad::AdWorthLogSender::getInstance()->onAdSourceGot(name, source.channel, source.subChannelFrom,
                                                       source.subChannelCreative, source.country,
                                                       source.price, "");
    orvAnalytics::OrvGoogleAnalytics::getInstance()->onAdSourceGot(
        name, source.channel, source.subChannelFrom, source.subChannelCreative, source.country, source.price,
        source.campaignId, source.getProcessedFbDeeplink());

    if (_updateMaxPrioritySource(source)) {
        if (!source.country.empty())
            ad::AdWorthUtils::getInstance()->refreshOnCountryChanged(source.country);
        AdSourcePlatformUtils::sendUserRetain();
    }
    ignoreS2SUser();
    data()->setLogSynched(false);
    TorvexRetained::getInstance()->resetSendDay();
    TorvexRetained::getInstance()->handSendRequest();
}

/// A source that names a channel wins against those that name none, in whatever order they answer. Of two
/// that are equally reliable, the first stays.
bool AdSourceUtils::_isNeedUpdateSource(const AdSource& candidate, const AdSource& current) {
    if (candidate.channel.empty() != current.channel.empty())
        return current.channel.empty();
    return candidate.getPriority() > current.getPriority();
}

bool AdSourceUtils::_updateMaxPrioritySource(const AdSource& candidate) {
    if (!_isNeedUpdateSource(candidate, maxPrioritySource_))
        return false;
    maxPrioritySource_ = candidate;
    data()->saveMaxPrioritySource(candidate);
    return true;
}

// ---- Answers of the Java side

void AdSourceUtils::platformCallback_onGoogleReferrerApiGot(const std::string& referrer) {
    finish(FROM_GOOGLE_REFERRER, NET_GOOGLE_REFERRER_API);
    receiveGoogleReferrer("google_ref_api", referrer);
}

void AdSourceUtils::platformCallback_onGoogleReferrerBroadcastGot(const std::string& referrer) {
    receiveGoogleReferrer("broadcast", referrer);
}

void AdSourceUtils::receiveGoogleReferrer(const std::string& name, const std::string& referrer) {
    AdSource source{.fromType = FROM_GOOGLE_REFERRER, .channel = parseGoogleReferrerBoradcast(referrer)};
    if (source.channel == "facebook")
        parseFacebookApiReferrer(referrer, &source);
    receiveAdSource(name, source);
}

void AdSourceUtils::platformCallback_onFacebookApiGot(const std::string& referrer) {
    finish(FROM_FACEBOOK_API, NET_FACEBOOK_API);
    if (referrer.empty() || referrer == "null")
        return;
    AdSource source{.fromType = FROM_FACEBOOK_API, .channel = "facebook"};
    parseFacebookApiReferrer(referrer, &source);
    receiveAdSource("facebook_api", source);

    constexpr int64_t endOf2024 = 1'735'660'799;  // in China
    if (TorvexAppConfig::getInstance()->isTestOpen("log_facebook_event_to_firebase", false) &&
        TorvexTool::getInstance()->getCurTimeSec() <= endOf2024)
        engine::SettingsStore::getInstance()->setBoolForKey("Torvex_awec_is_facebook_user", true);
}

void AdSourceUtils::platformCallback_onFacebookContentProvider(const std::string& campaignId,
                                                               const std::string& subChannelFrom) {
    receiveAdSource("facebook_content_provider", {.fromType = FROM_FACEBOOK_CONTENT_PROVIDER,
                                                  .channel = "facebook",
                                                  .subChannelFrom = subChannelFrom,
                                                  .campaignId = campaignId});
}

void AdSourceUtils::platformCallback_adJustCallBack(const std::string& channel,
                                                    const std::string& subChannelFrom,
                                                    const std::string& subChannelCreative, float price) {
    receiveAdSource("adjust_api", {.fromType = FROM_ADJUST,
                                   .channel = channel,
                                   .subChannelFrom = subChannelFrom,
                                   .subChannelCreative = subChannelCreative,
                                   .price = price});
}

// ---- The maker's attribution service

void AdSourceUtils::callS2SApi() {
    const std::string advertisingId = IDFATool::getInstance()->getAttributionId();
    if (!isDue(FROM_S2S_API, NET_S2S_API) || advertisingId.empty())
        return;
    orvAnalytics::OrvGoogleAnalytics::getInstance()->onGotUserIDFA(advertisingId);
    data()->addAndSaveLog("callS2SApi_start");
    const Json content = {{"ia", advertisingId},
                          {"pn", TorvexPlatform::getPackageName()},
                          {"ud", TorvexFile::getInstance()->getRandomUUID()}};
    send(NET_S2S_API, NET_ACT_SOURCE_S2S, content, [this](const std::string& reply) { readS2SReply(reply); });
}

void AdSourceUtils::readS2SReply(const std::string& text) {
    const S2SReply reply(text);
    if (!reply.isAccepted) {
        fail(NET_S2S_API, NET_ACT_SOURCE_S2S, text);
        return;
    }
    // The request stays under way, so that a service which cannot be understood is not asked again in this
    // run.
    if (!reply.isComplete) {
        // The answer itself may have the player's ids.
        torvex::logErrorOnce(
            "The attribution service has answered with something else than 6 or 9 short texts.");
        return;
    }

    if (!reply.source.channel.empty())
        receiveAdSource("s2s", reply.source);
    engine::SettingsStore::getInstance()->setIntegerForKey("UnityEventsSaveKey_InstallTime",
                                                           reply.installTime);
    UnityEventManager* const unity = UnityEventManager::GetUnityEventManager();
    unity->SaveActData(reply.source.campaignId, reply.unityGamerId, reply.unityGameId);
    unity->SendSessionEventByAuto();
    data()->addAndSaveLog("callS2SApi_finish", text);
    finish(FROM_S2S_API, NET_S2S_API);
}

void AdSourceUtils::ignoreS2SUser() {
    const std::string channel = data()->getSource(FROM_S2S_API).channel;
    const std::string advertisingId = IDFATool::getInstance()->getAttributionId();
    if (data()->isIgnoreS2SRequestSent() || !requests()->isNetNeedSend(NET_IGNORE_S2S) ||
        maxPrioritySource_.getPriority() <= AdSource::getPriorityByFromType(FROM_S2S_API) ||
        channel.empty() || advertisingId.empty())
        return;
    data()->addAndSaveLog("ignoreS2SUser_start");
    const Json content = {{"cn", channel}, {"ia", advertisingId}, {"pn", TorvexPlatform::getPackageName()}};
    send(NET_IGNORE_S2S, NET_ACT_SOURCE_IGNORE_USER, content, [](const std::string& reply) {
        data()->addAndSaveLog("ignoreS2SUser_finish", reply);
        if (!isRequestAccepted(reply)) {
            fail(NET_IGNORE_S2S, NET_ACT_SOURCE_IGNORE_USER, reply);
            return;
        }
        requests()->onNetStateChanged(NET_IGNORE_S2S, NET_STATE_DONE);
        data()->onIgnoreS2SRequestSent();
    });
}

// ---- Google Ads

void AdSourceUtils::callGoogleS2SAPI() {
    constexpr int maxCalls = 4;
    const TorvexAppConfig* const config = TorvexAppConfig::getInstance();
    if (!config->isRequestGoogleS2S() || !AdSourceData::isInstallAttributed() ||
        googleS2SCallCount_ >= maxCalls || !isDue(FROM_GOOGLE_S2S, NET_GOOGLE_S2S))
        return;
    const std::string token = config->getGoogleS2SDeviceToken();
    const std::string linkId = config->getGoogleS2SLinkId();
    requests()->onNetStateChanged(NET_GOOGLE_S2S, NET_STATE_SENDING);
    SendFirstOpenEvent(token, linkId,
                       [](AdMobResponseEvent* response) { getInstance()->googleS2SAPICallback(*response); });
}

void AdSourceUtils::googleS2SAPICallback(const AdMobResponseEvent& response) {
    googleS2SCallCount_++;
    if (response.GetResultType() == S2S_RESULT_ERROR) {
        requests()->onNetStateChanged(NET_GOOGLE_S2S, NET_STATE_FAILED);
        return;
    }
    finish(FROM_GOOGLE_S2S, NET_GOOGLE_S2S);
    if (response.GetResultType() == S2S_RESULT_ATTRIBUTED)
        receiveAdSource("google_s2s_api", {.fromType = FROM_GOOGLE_S2S,
                                           .channel = response.GetChannel(),
                                           .subChannelFrom = response.GetSubchannel(),
                                           .subChannelCreative = response.GetMaterial(),
                                           .country = response.GetCountry(),
                                           .price = response.GetPrice()});
}

// ---- The upload

void AdSourceUtils::sendLogs() {
    if (data()->isLogSynched())
        return;
    if (!requests()->isNetNeedSend(NET_SEND_LOGS)) {
        // What the caller wants to be sent may be missing from the upload that is under way.
        data()->setLogSynched(false);
        return;
    }
    const std::string advertisingId = IDFATool::getInstance()->getIDFAForUnity();
    if (advertisingId.empty())
        return;
    const int serverDate = TorvexRetained::getServerLoginDate();
    if (serverDate == 0) {
        AdSourcePlatformUtils::requestServerDate();
        return;
    }

    Json content;
    for (size_t textLength = maxTextLength; textLength > 0; textLength /= 2) {
        content = {{"i", describeSources(serverDate, advertisingId, maxPrioritySource_, textLength)},
                   {"p", TorvexPlatform::getPackageName()}};
        if (toQuery(content).size() <= longestUrlData)
            break;
    }
    send(NET_SEND_LOGS, NET_ACT_SOURCE_LOG, content,
         [changes = data()->getLogChanges()](const std::string& reply) {
             if (!isRequestAccepted(reply)) {
                 fail(NET_SEND_LOGS, NET_ACT_SOURCE_LOG, reply);
                 return;
             }
             requests()->onNetStateChanged(NET_SEND_LOGS, NET_STATE_DONE);
             if (data()->getLogChanges() == changes)
                 data()->setLogSynched(true);
         });
}

}  // namespace adsource
