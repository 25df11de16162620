/*
 * Takes one ad unit through bidding: a price is requested, the auction accepts or refuses it, and
 * a winner loads and shows its ad. The usual order is requestPrice(), notifyWin(), preloadAd() and
 * one of the show methods. Answers arrive as callbacks and move the bidder on through setState(),
 * which also sets the time limit of the new state. A bidder that misses its limit hangs up for a
 * while, during which a late answer still counts. Results go on to the price callback, the preload
 * listener or the show listener.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBidder.h"

#include <fmt/format.h>

#include <utility>

#include "engine/app/MainThread.h"
#include "engine/schedule/Scheduler.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdAuction.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdPreloader.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdPlatformUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthStatistic.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/RunOnce.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

using orvAnalytics::OrvGoogleAnalytics;

namespace ad {
namespace {

constexpr float priceTimeout = 40;
constexpr float hangUpTime = 100;

int64_t now() {
    return TorvexTool::getInstance()->getCurTimeSec();
}

/// Reports how long a load has taken.
void sendRequestTime(const AdAdapter& unit, bool success) {
    // The network's name is itself a property key. Its value joins priority, load time and result:
    // priority 2, a time of 5 and success give "2:5_1;".
    OrvGoogleAnalytics::StringProperties properties{
        {"type", "bid_preload"},
        {"adShowType", getAdshowTypeString(unit.getAdShowType())},
        {"time_req_start", std::to_string(unit.getRequestStartTime())},
        {unit.getPlatform(),
         fmt::format("{}:{}_{};", AdWorthStatistic::getInstance()->getPriority(unit.getAdKey()),
                     unit.getRequestTime(), success ? 1 : 0)},
    };
    // A network that has no ads of the configured type has no preloader either.
    if (const AdPreloader* const preloader = AdPreloader::shared(unit.getAdShowType()))
        properties["other_idx"] = preloader->getOtherIdx();
    OrvGoogleAnalytics::getInstance()->_onOrvANACustomEvent("RequestTime", properties);
}

}  // namespace

// ---- States

AdBidderState AdBidder::getState() const {
    // An ad can stop being ready without any callback. state_ then still says adReady, but callers
    // see idle, so a new price can be requested.
    return state_ == AdBidderState::adReady && !unit_->isReady() ? AdBidderState::idle : state_;
}

bool AdBidder::hasWon() const {
    const AdBidderState state = getState();
    return state == AdBidderState::preloading || state == AdBidderState::adReady;
}

// The other methods here change the state through this one, so that the time limit always fits the
// state. A preloadTimeout_ of 0 means that a load has no limit.
void AdBidder::setState(AdBidderState state) {
    float limit = 0;
    if (state == AdBidderState::requestingPrice)
        limit = priceTimeout;
    else if (state == AdBidderState::preloading)
        limit = preloadTimeout_;
    else if (state == AdBidderState::hangUp)
        limit = hangUpTime;

    state_ = state;
    engine::Scheduler& scheduler = engine::mainScheduler();
    if (limit > 0)
        scheduler.schedule(&AdBidder::onTimeLimit, this, 0, 0, limit);
    else
        scheduler.unschedule(&AdBidder::onTimeLimit, this);
}

// A missed limit leads to hangUp, in which no new price can be requested, and the end of hangUp
// leads to idle. After a request without an answer, the next one is thus possible after 40 and
// another 100 seconds.
void AdBidder::onTimeLimit(float) {
    switch (state_) {
        case AdBidderState::requestingPrice:
            torvex::logErrorOnce("Ads: The network of {} has sent no price in {} seconds.",
                                 unit_->getLogName(), priceTimeout);
            price_ = 0;
            endPriceRequest(AdFlowLogState::priceTimedOut, AdBidderState::hangUp, false);
            break;
        case AdBidderState::preloading:
            unit_->updateAdFlowState(AdFlowLogState::bidLoadTimedOut);
            // This also tells the auction that the load is over. Otherwise it would go on waiting
            // and start no new one.
            endPreload(AdBidderState::hangUp, false);
            break;
        default:
            price_ = 0;
            unit_->updateAdFlowState(AdFlowLogState::priceDropped);
            setState(AdBidderState::idle);
            AdPlatformUtils::destructCallback(unit_->getAdKey());
    }
}

std::string AdBidder::getStateString() const {
    switch (getState()) {
        case AdBidderState::idle:
            return "INIT";
        case AdBidderState::requestingPrice:
            return "REQUETING_PRICE";
        case AdBidderState::priceError:
            return "REQUEST_PRICE_ERROR";
        case AdBidderState::preloadError:
            return "PRELOAD_ERROR";
        case AdBidderState::priceReady:
            return "PRICE_READY";
        case AdBidderState::auctionWin:
            return "AUCTION_WIN";
        case AdBidderState::preloading:
            return "PRELOADING_AD";
        case AdBidderState::adReady:
            return "AD_READY";
        case AdBidderState::hangUp:
            return "HANG_UP";
    }
    return "";
}

// ---- Prices

int AdBidder::getRequestPriceTime() const {
    // The time runs on after the answer, so endPriceRequest() reads it as soon as the request
    // ends.
    return static_cast<int>(now() - priceRequestStart_);
}

bool AdBidder::isCanRequestPrice() const {
    // A bidder whose price is ready must first lose it, and one that hangs up must wait.
    // getState() is used so that an ad that is no longer ready does not block the request.
    const AdBidderState state = getState();
    return state == AdBidderState::idle || state == AdBidderState::priceError ||
           state == AdBidderState::preloadError;
}

void AdBidder::requestPrice(std::function<void()> callback) {
    // The callback is dropped here without being called.
    if (!isCanRequestPrice())
        return;
    auctionPrice_ = 0;
    statisticPrice_ = 0;
    priceRequestStart_ = now();
    // The callback and the state are set before the network is asked, since an answer during that
    // call would otherwise be overwritten. rawPrice_ keeps the previous price until then.
    priceCallback_ = std::move(callback);
    setState(AdBidderState::requestingPrice);
    unit_->updateAdFlowState(AdFlowLogState::priceRequested);
    AdPlatformUtils::bidQueryPrice(unit_->getAdKey());
}

void AdBidder::endPriceRequest(AdFlowLogState result, AdBidderState state, bool success) {
    unit_->updateAdFlowState(result);
    // Must be checked before setState(). A request that has just timed out is still in
    // requestingPrice here, so only an answer that comes during hangUp is logged as late.
    if (state_ == AdBidderState::hangUp)
        unit_->updateAdFlowState(AdFlowLogState::priceLate);
    setState(state);
    AdFlowLogHandle::share(unit_->getAdShowType())
        ->addRequestPriceRequestTime(unit_->getPlatform(), unit_->getAdKey(), getRequestPriceTime(), success);
    // Comes last, so that whatever the callback starts finds the new price and state.
    runOnce(priceCallback_);
}

// Sorts an answer into three cases. With a default of 2, a price of 2.5 becomes ready; 1.5 is
// dropped, and the bidder is idle again; 0 or less is an error. The last two still count as
// successful requests, because the network has answered.
void AdBidder::nativeCallbackOnPriceReady(float price) {
    if (hasWon())
        return;
    // Kept even if the price is too low, for getLastPrice(). In that case price_ is 0.
    rawPrice_ = price;
    setStatisticPrice(price);
    const bool isPrice = price > 0;
    if (isPrice && price >= AdWorthUtils::getInstance()->getBidderDefaultEcpm(unit_->getAdKey())) {
        price_ = price;
        endPriceRequest(AdFlowLogState::priceReady, AdBidderState::priceReady, true);
        return;
    }
    price_ = 0;
    // Must run before endPriceRequest(), which leaves the state priceReady, and without that state
    // no loss is reported.
    auctionLoss(0);  // in case an earlier price was ready
    if (isPrice)
        endPriceRequest(AdFlowLogState::priceDropped, AdBidderState::idle, true);
    else
        endPriceRequest(AdFlowLogState::priceFailed, AdBidderState::priceError, true);
}

void AdBidder::nativeCallbackOnPriceError() {
    if (hasWon())
        return;
    price_ = 0;
    rawPrice_ = 0;
    endPriceRequest(AdFlowLogState::priceFailed, AdBidderState::priceError, false);
}

void AdBidder::nativeCallbackOnGotEncryptCPM(const std::string& encryptedCpm) {
    // Stored even if the bidder has already won and the price itself is then ignored.
    encryptedCpm_ = encryptedCpm;
    nativeCallbackOnPriceReady(AdWorthUtils::getInstance()->getAmazonPrice(encryptedCpm));
}

// Makes a price ready without a request: it is not compared with the default, nothing is logged,
// and no callback runs.
void AdBidder::acceptPrice(float price) {
    price_ = price;
    rawPrice_ = price;
    setStatisticPrice(price);
    setState(AdBidderState::priceReady);
}

void AdBidder::setStatisticPrice(float price) {
    // For Facebook the statistics count the nearest step of the ladder, so 1 counts as 0.91. The
    // price that competes in the auction is not rounded.
    statisticPrice_ = isAdTypeFacebookAd(unit_->getAdType()) ? AdAuction::getStatisticPrice(price) : price;
}

// ---- The auction

void AdBidder::auctionLoss(float price) {
    // This lets decide() call it for every bidder: a winner is already past this state. A bidder
    // that loses is idle, and its price is gone until it requests a new one.
    if (state_ != AdBidderState::priceReady)
        return;
    setState(AdBidderState::idle);
    notifyLoss(price);
}

void AdBidder::notifyWin() {
    if (state_ != AdBidderState::priceReady)
        return;
    setState(AdBidderState::auctionWin);
    notifyWin(auctionPrice_);
}

void AdBidder::notifyWin(float price) {
    AdPlatformUtils::bidNotifyWin(unit_->getAdKey(), price);
}

void AdBidder::notifyLoss(float price) {
    AdPlatformUtils::bidNotifyLoss(unit_->getAdKey(), price);
}

void AdBidder::preloadAd(AdPreloadListener* listener) {
    // The listener and the state must be in place before the unit starts, as it may report its
    // result within the call.
    startPreload(listener);
    unit_->preload(this);
}

void AdBidder::startPreload(AdPreloadListener* listener) {
    preloadListener_ = listener;
    setState(AdBidderState::preloading);
}

void AdBidder::endPreload(AdBidderState state, bool success) {
    setState(state);
    sendRequestTime(*unit_, success);
    // The listener is cleared before it is called, so it hears of each load once. After a timeout,
    // a late result finds none, and the auction is not told twice.
    if (AdPreloadListener* const listener = std::exchange(preloadListener_, nullptr))
        listener->onAdBidderPreloadFinish();
}

void AdBidder::onLoadResult(bool success) {
    // It may come from a load that took too long. A newer price counts more than that.
    if (state_ == AdBidderState::requestingPrice || state_ == AdBidderState::priceReady)
        return;
    if (unit_->getPlatform() == "admob")
        OrvGoogleAnalytics::getInstance()->_onOrvANACustomEvent(
            success ? "ABLoadingSuccess" : "ABLoadingFailure",
            EventProperties{{"ad_id", unit_->getAdKey()},
                            {"ad_type", static_cast<int>(unit_->getAdType())},
                            {"price", statisticPrice_}});
    // Checked before endPreload() changes the state. A late success still makes the ad ready to be
    // shown.
    if (state_ == AdBidderState::hangUp)
        unit_->updateAdFlowState(AdFlowLogState::bidLoadLate);
    endPreload(success ? AdBidderState::adReady : AdBidderState::preloadError, success);
}

// ---- Showing

void AdBidder::showAd(AdIntersitialShowListener* listener) {
    // The unit reports to this bidder, which passes the events on to the listener without a check
    // for null. It must therefore exist until the last event of the show.
    interstitialListener_ = listener;
    unit_->show(this);
}

void AdBidder::showVideo(AdVideoShowListener* listener) {
    videoListener_ = listener;
    unit_->showVideo(this);
}

void AdBidder::showBanner(AdBannerShowListener* listener) {
    bannerListener_ = listener;
    unit_->showBanner(this);
}

/// The unit's ad is gone. A bidder that is already busy with the next one goes on with that.
void AdBidder::forgetAd() {
    if (state_ == AdBidderState::adReady)
        setState(AdBidderState::idle);
}

void AdBidder::onShown() {
    // The price belonged to the ad that is now used up, so it must no longer count as the latest
    // one. price_ and statisticPrice_ stay readable.
    rawPrice_ = 0;
    auctionPrice_ = 0;
    forgetAd();
}

void AdBidder::onIntersitialAdShown(AdAdapter* unit) {
    // This comes before the listener is told, so that the listener finds the bidder idle and can
    // request the next price. The other events that end an ad keep the same order.
    onShown();
    interstitialListener_->onIntersitialAdShown(unit);
}

void AdBidder::onIntersitialAdOverdue(AdAdapter* unit) {
    forgetAd();
    interstitialListener_->onIntersitialAdOverdue(unit);
}

void AdBidder::onIntersitialAdShowFailed(const std::string& message) {
    // The ad is given up, but unlike in onShown(), rawPrice_ and auctionPrice_ stay as they are.
    forgetAd();
    interstitialListener_->onIntersitialAdShowFailed(message);
}

void AdBidder::onIntersitialAdClosed(AdAdapter* unit) {
    forgetAd();
    interstitialListener_->onIntersitialAdClosed(unit);
}

void AdBidder::onIntersitialAdClicked(AdAdapter* unit) {
    // A click says nothing about whether the ad is used up, so the state stays.
    interstitialListener_->onIntersitialAdClicked(unit);
}

void AdBidder::onVideoAdShown(AdAdapter* unit) {
    onShown();
    videoListener_->onVideoAdShown(unit);
}

void AdBidder::onVideoAdOverdue(AdAdapter* unit) {
    forgetAd();
    videoListener_->onVideoAdOverdue(unit);
}

void AdBidder::onVideoAdRewardGot(AdAdapter* unit) {
    forgetAd();
    videoListener_->onVideoAdRewardGot(unit);
}

void AdBidder::onVideoAdClosed(AdAdapter* unit) {
    forgetAd();
    videoListener_->onVideoAdClosed(unit);
}

void AdBidder::onVideoAdClicked(AdAdapter* unit) {
    videoListener_->onVideoAdClicked(unit);
}

void AdBidder::onBannerAdShown(AdAdapter* unit) {
    onShown();
    bannerListener_->onBannerAdShown(unit);
}

}  // namespace ad
