/*
 * Runs the bidding in rounds. The timer, the start or an interstitial makes the bidders ask for
 * tokens, the last answer or the timeout builds one JSON request from them, and the prices in the
 * reply go back to the bidders by the key of their unit before the auctions start. The bidders
 * hold the tokens until the request takes them. While a request or its retries are under way,
 * requesting_ keeps new rounds from starting, and the end of that request starts the timer again.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/AdServerBidPreloader.h"

#include <algorithm>
#include <iterator>
#include <set>
#include <utility>

#include "engine/app/MainThread.h"
#include "engine/schedule/Scheduler.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/AdServerBidFacebook.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/AdServerBidGoogle.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/AsyncPost.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdPreloader.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdRule.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/conversions/IDFATool.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/RequestProof.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

using orvAnalytics::OrvGoogleAnalytics;

namespace ad {
namespace {

constexpr int apiVersion = 301;
constexpr int statusOk = 200;

constexpr float requestInterval = 20;
/// A request waits no longer for tokens, however many bidders have yet to answer.
constexpr float tokenTimeout = 40;
constexpr float lastRetryDelay = 32;

int64_t now() {
    return TorvexTool::getInstance()->getCurTimeSec();
}

/// Adds the highest price that the player's device has without the service.
void addBestPrice(Json& request, const std::string& name, AdShowType showType) {
    AdAuction::LoadedAd best;
    if (const AdPreloader* const preloader = AdPreloader::shared(showType))
        best = preloader->getNowMaxPriceAd();
    request[name + "_price"] = best.price;
    request[name + "_platform"] = best.platform;
}

Json _packageFacebookPoints(Json points) {
    return {{"app_id", AdConfig::_facebookAppId},
            {"ifa", IDFATool::getInstance()->getIDFAForUnity()},
            {"coppa", 0},
            {"dnt", 0},
            {"buyer_uid", AdServerBidFacebook::getBidderToken()},
            {"placement_info", std::move(points)}};
}

/// A bidder that is loading its ad, or has one, needs no other price.
bool _isBidderAndAdapterReady(const AdBidder& bidder) {
    return bidder.getState() == AdBidderState::preloading || bidder.getState() == AdBidderState::adReady;
}

}  // namespace

AdServerBidPreloader* AdServerBidPreloader::getInstance() {
    static auto* const instance = new AdServerBidPreloader();
    return instance;
}

AdShowType AdServerBidPreloader::_getAdShowTypeFromGoogleBidType(int bidType) {
    const auto* const found = std::find_if(std::begin(kShowType2GbType), std::end(kShowType2GbType),
                                           [&](const auto& entry) { return entry.second == bidType; });
    return found != std::end(kShowType2GbType) ? found->first : AdShowType::unknown;
}

void AdServerBidPreloader::addAdServerBidder(AdServerBidder* bidder) {
    // A second bidder with the same unit key replaces the first, which is then no longer asked for
    // tokens.
    bidders_[bidder->getAdAdapter()->getAdKey()] = bidder;
}

// ---- When requests are made

void AdServerBidPreloader::startRequest() {
    _setRequestScheduler(RequestTiming::start);
}

void AdServerBidPreloader::notifyAdShow(AdShowType showType) {
    // The count goes back to 0 before the new round, so that its points for this show type are not
    // marked as repeated. Other types than interstitials start no round and wait for the next one.
    _onAdShowResetRequestIdx(showType);
    if (showType == AdShowType::interstitial)
        _setRequestScheduler(RequestTiming::interstitialShown);
}

void AdServerBidPreloader::notifyAdShowFailed(AdShowType showType) {
    _onAdShowResetRequestIdx(showType);
    if (showType == AdShowType::interstitial)
        _setRequestScheduler(RequestTiming::interstitialFailed);
}

void AdServerBidPreloader::_onAdShowResetRequestIdx(AdShowType showType) {
    requestsSinceShow_[showType] = 0;
}

bool AdServerBidPreloader::isFirstSendAfterShowAd(AdShowType showType) const {
    const auto requests = requestsSinceShow_.find(showType);
    // A type without an entry has had no request in this run, which counts as 0.
    return showType != AdShowType::unknown && (requests == requestsSinceShow_.end() || requests->second == 0);
}

void AdServerBidPreloader::_setRequestScheduler(RequestTiming timing) {
    // The timer is restarted first, so its next round comes a full interval after this one. In the
    // reverse order, a request posted within _generateBidToken() would have its stop of the timer
    // undone.
    _resetRequestScheduler();
    _generateBidToken(timing);
}

void AdServerBidPreloader::_resetRequestScheduler() {
    engine::mainScheduler().schedule(&AdServerBidPreloader::_schedulerCallback, this, requestInterval,
                                     engine::Scheduler::repeatForever, 0);
}

void AdServerBidPreloader::_stopRequestScheduler() {
    engine::mainScheduler().unschedule(&AdServerBidPreloader::_schedulerCallback, this);
}

void AdServerBidPreloader::_schedulerCallback(float) {
    _generateBidToken(RequestTiming::timer);
}

// ---- The request

void AdServerBidPreloader::_generateBidToken(RequestTiming timing) {
    const bool hasService = !TorvexAppConfig::getInstance()->getAdmobBidHost().empty();
    // The call is dropped, not postponed, if one of these conditions holds. requesting_ also stays
    // true during the waits between retries.
    if (!hasService || requesting_ || !retryPause_.isOver() || !TorvexPlatform::isNetworkAvailable())
        return;
    for (const auto& [key, bidder] : bidders_) {
        const AdAdapter& unit = *bidder->getAdAdapter();
        // A bidder that needs no price, still holds a token or is waiting for one ignores the call
        // and does not keep the callback. If no bidder takes it up, this call leads to no request.
        if (!AdRule::getInstance()->stopPreload(unit.getAdShowType(), unit.getAdType(), key))
            bidder->generateBidToken(timing, [this] { onTokenRequestEnded(); });
    }
    // One timeout serves the whole round. If it is already running it is not pushed back, so a
    // bidder that joins later has less than 40 seconds. If no bidder is waiting any more, there is
    // nothing to time.
    if (!_isAllGetTokenFinished() &&
        !engine::mainScheduler().isScheduled(&AdServerBidPreloader::onTokenTimeout, this))
        engine::mainScheduler().schedule(&AdServerBidPreloader::onTokenTimeout, this, 0, 0, tokenTimeout);
}

bool AdServerBidPreloader::_isAllGetTokenFinished() const {
    return std::none_of(bidders_.begin(), bidders_.end(),
                        [](const auto& entry) { return entry.second->isRequestingToken(); });
}

/// The last token starts the request.
void AdServerBidPreloader::onTokenRequestEnded() {
    if (!_isAllGetTokenFinished())
        return;
    // A timeout left running would cut the next round short, since _generateBidToken() does not
    // replace one that is scheduled.
    engine::mainScheduler().unschedule(&AdServerBidPreloader::onTokenTimeout, this);
    _request();
}

void AdServerBidPreloader::onTokenTimeout(float) {
    for (const auto& [key, bidder] : bidders_) {
        if (bidder->isRequestingToken())
            torvex::logErrorOnce("Ads: The network of {} has sent no token for the bid in {} seconds.",
                                 bidder->getAdAdapter()->getLogName(), tokenTimeout);
        // This runs the callback of a waiting bidder, so failing the last of them starts the
        // request with the tokens that did arrive. For the others it does nothing.
        bidder->getServerBidTokenFailed();
    }
}

void AdServerBidPreloader::_request() {
    // The tokens are used up even without a network, because they would be too old for the next request.
    const std::string body = _packagingOrvServerRequestParams();
    if (body.empty() || !TorvexPlatform::isNetworkAvailable())
        return;
    // Counting comes after the body is built, because the body holds the counts before this
    // request: the first one after an interstitial has the timing_type 0, the second has 1. A
    // request that is not sent is not counted.
    _addRequestIdx();
    _postRequest(body);
}

/// Returns "" if no bidder has a token.
std::string AdServerBidPreloader::_packagingOrvServerRequestParams() {
    std::map<std::string, Json> points;
    for (const auto& [key, bidder] : bidders_) {
        const AdAdapter& unit = *bidder->getAdAdapter();
        Json point = bidder->takePoint(!isFirstSendAfterShowAd(unit.getAdShowType()));
        // A null point means that the bidder had no token. The others are grouped by platform,
        // since each platform has its own field in the request.
        if (!point.is_null())
            points[unit.getPlatform()].push_back(std::move(point));
    }
    if (points.empty())
        return {};

    const TorvexAppConfig& config = *TorvexAppConfig::getInstance();
    const std::string userId = TorvexFile::getInstance()->getRandomUUID();
    // Read once, because the proof is made from the same user ID and time that the request states.
    // A second reading could fall into the next second and no longer match.
    const int64_t time = now();
    Json request{
        {"api_version", apiVersion},
        {"project_id", config.getFirebaseProjectId()},
        {"user_id", userId},
        {"bundle", TorvexPlatform::getPackageName()},
        {"bundle_version", std::to_string(TorvexPlatform::getAppVersion())},
        {"user_reg_timestamp", TorvexFile::getInstance()->getFirstLaunchSec()},
        {"timestamp", time},
        {"validation", makeRequestProof(config.getBiddingLetters(), userId, std::to_string(time))},
        {"request_index", requestIdx_.get()},
        {"timing_type", requestsSinceShow_[AdShowType::interstitial]},
        {"ua", TorvexPlatform::getHttpUserAgent()},
    };
    addBestPrice(request, "inter", AdShowType::interstitial);
    addBestPrice(request, "rv", AdShowType::video);
    addBestPrice(request, "banner", AdShowType::banner);
    // A platform without points gets no field at all, not an empty one.
    if (points.contains("admob"))
        request["google_bid_points"] = std::move(points["admob"]);
    if (points.contains("amazon"))
        request["amazon_bid_points"] = std::move(points["amazon"]);
    if (points.contains("facebook"))
        request["meta_placements"] = _packageFacebookPoints(std::move(points["facebook"]));
    return compactJsonText(request);
}

void AdServerBidPreloader::_addRequestIdx() {
    OrvGoogleAnalytics::getInstance()->onGoogbigRequest(
        {{"requet_index", requestIdx_.get()}, {"requet_session_idx", sessionRequestIdx_}});
    requestIdx_.add(1);
    sessionRequestIdx_++;
    // The counts rise for all three types, even if the request had no point for one of them.
    for (const AdShowType showType : {AdShowType::banner, AdShowType::interstitial, AdShowType::video})
        requestsSinceShow_[showType]++;
}

void AdServerBidPreloader::_postRequest(const std::string& body) {
    requesting_ = true;
    // The timer rests until the request has ended, so the next interval counts from the answer and
    // not from the sending. Retries come through here as well.
    _stopRequestScheduler();
    const TorvexAppConfig& config = *TorvexAppConfig::getInstance();
    asyncPost(config.getAdmobBidHost(), config.getAdmobBidPath() + '/' + config.getFirebaseProjectId(), body,
              [this, body, sendTime = now()](const engine::HttpResponse& response) {
                  _onRequestCompleted(response, body, sendTime);
              });
}

// ---- The answer

void AdServerBidPreloader::_onRequestCompleted(const engine::HttpResponse& response, const std::string& body,
                                               int64_t sendTime) {
    // Only the status decides. A reply with status 200 ends the retries even if its text turns out
    // to be of no use.
    const bool isAnswered = response.status == statusOk;
    if (isAnswered) {
        retryPause_.onSuccess();
        retryDelay_ = firstRetryDelay;
    } else {
        retryPause_.onFailure();
        // Retries follow after 2, 4, 8, 16 and 32 seconds. If the sixth attempt fails too, the
        // delay is 64 and the request is given up. The delay stays there until an answer resets
        // it, so later requests get one attempt each until then.
        if (retryDelay_ <= lastRetryDelay) {
            _retrySendRequest(body);
            return;
        }
    }
    requesting_ = false;
    _resetRequestScheduler();
    if (isAnswered)
        readReply(response.body, now() - sendTime);
}

// Sends the same body again, with its old timestamp and tokens, because the bidders have already
// given their tokens away.
void AdServerBidPreloader::_retrySendRequest(const std::string& body) {
    engine::mainScheduler().schedule([this, body](float) { _postRequest(body); }, this, 0, 0, retryDelay_,
                                     false, "Orv_ServerBidRetryRequestScheduler");
    retryDelay_ *= 2;
}

void AdServerBidPreloader::readReply(const std::string& text, int64_t elapsedSeconds) {
    Json reply;
    parseJsonText(text, &reply);
    const Json::array_t& results = jsonArray(reply, "results");
    OrvGoogleAnalytics::getInstance()->onGoogbigResponse(
        {{"code", statusOk}, {"elapsed", elapsedSeconds}, {"results_count", results.size()}});

    // Auctions start only after all results are read, and once for each show type. If three
    // interstitial units have new prices, they meet in one auction instead of the first one
    // winning alone.
    std::set<AdShowType> won;
    std::set<AdShowType> showing;
    for (const Json& result : results) {
        const auto found = bidders_.find(jsonString(result, "placement_id"));
        // Skips a result for an unknown unit, for a bidder that no longer needs a price, and one
        // that is not a win. A loss is still recorded, because onGotResponseResult() handles it
        // before it returns false.
        if (found == bidders_.end() || _isBidderAndAdapterReady(*found->second) ||
            !found->second->onGotResponseResult(result))
            continue;
        const AdAdapter& unit = *found->second->getAdAdapter();
        won.insert(unit.getAdShowType());
        // One winning unit on the screen holds back the auction of its whole show type, even if
        // other units of that type have won too. Banners are exempt.
        if (unit.isShowing() && unit.getAdShowType() != AdShowType::banner)
            showing.insert(unit.getAdShowType());
    }
    for (const AdShowType showType : won) {
        // The winner of an auction loads its ad at once, which a unit cannot do while it is on the screen.
        if (AdAuction* const auction = AdAuction::shared(showType); auction && !showing.contains(showType))
            auction->doAuction();
    }
}

}  // namespace ad
