/*
 * Follows one ad unit from its request to its closing. Commands such as preload() and show() go to
 * AdPlatformUtils under the unit's key, and the sdkCallback methods take in what the network
 * reports. These set state_, stop the timers that no longer apply, and then tell the registered
 * functions and listeners. Timers on the main scheduler cover a slow request, an unanswered one
 * and an ad that does not open.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapter.h"

#include <fmt/format.h>

#include "engine/app/MainThread.h"
#include "engine/schedule/Scheduler.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/GBidRequestIdentifierGenerator.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdPlatformUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthLogSender.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/statistics/tables/TorvexAdStatistics.h"
#include "torvex_sdk/TorvexClass/tools/RunOnce.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"

using torvex::sdkLog;

namespace ad {
namespace {

constexpr float requestTimeout = 45;
constexpr float requestDelay = 10;
/// How long an ad may take to open. While it covers the game, no time passes here.
constexpr float longestOpening = 10;
constexpr int64_t adLifetime = 1200;  // in seconds

// Serves only to measure requests. The age of a loaded ad is taken from steadySeconds(), and the
// two clocks must not be mixed.
int64_t now() {
    return TorvexTool::getInstance()->getCurTimeSec();
}

/// Some networks do not tell what their ads are worth, so the tables of the player's country have to.
bool needsTableOfPrices(AdType type) {
    switch (type) {
        case AdType_Interstitial_Pangle:
        case AdType_Video_Pangle:
        case AdType_Banner_Pangle:
        case AdType_Banner_Smaato:
            return true;
        default:
            return false;
    }
}

/// Runs a copy, because the function may replace itself.
void run(const AdAdapter::Callback callback) {
    if (callback)
        callback();
}

}  // namespace

AdAdapter::AdAdapter(AdType type, const std::string& adKey, const std::string& platform)
    : type_(type), adKey_(adKey), platform_(platform), showEvent_(type, adKey) {}

std::string AdAdapter::getLogName() const {
    return fmt::format("the unit \"{}\" of {}", adKey_, platform_);
}

std::string AdAdapter::getShownLogName() const {
    return fmt::format("{} at \"{}\"", getLogName(), placement_);
}

// The log is shared by show type, so the entry names the unit and its type.
void AdAdapter::updateAdFlowState(AdFlowLogState state) const {
    AdFlowLogHandle::share(getAdShowType())->addAdStateInfo(adKey_, type_, state);
}

// ---- Loading

bool AdAdapter::isCanLoad() const {
    // Units outside the table can always load. The others need a known country and a price above
    // zero, since their worth could not be told otherwise.
    if (!needsTableOfPrices(type_))
        return true;
    AdWorthUtils* const worth = AdWorthUtils::getInstance();
    return !worth->findCountry().empty() && worth->getEcpmForAdKey(adKey_) > 0;
}

void AdAdapter::preload(AdPreloadListener* listener) {
    // The time-out has to be running before the network is asked: an answer that came at once
    // would find nothing to cancel, and a time-out started afterwards would report a finished
    // request.
    startRequest(listener);
    // These units are sold together with the bid that has the identifier.
    std::string identifier;
    // With _useSpecialBind only the platform "admob_bidding_bind" gets an identifier, otherwise
    // only "admob". For the rest it stays empty, and the plain request is made.
    if (platform_ == (AdConfig::_useSpecialBind ? "admob_bidding_bind" : "admob"))
        identifier = GBidRequestIdentifierGenerator::getPoolIDentifier(getAdShowType());
    if (identifier.empty())
        AdPlatformUtils::preload(adKey_);
    else
        AdPlatformUtils::preload(adKey_, identifier);
}

// The caller provides the extra text, so no bid identifier is looked up here.
void AdAdapter::preload(AdPreloadListener* listener, const std::string& extra) {
    startRequest(listener);
    AdPlatformUtils::preload(adKey_, extra);
}

void AdAdapter::startRequest(AdPreloadListener* listener) {
    // A null listener keeps the one from an earlier request. state_ does not change here either;
    // it becomes `loading` when the network reports the start.
    if (listener)
        preloadListener_ = listener;
    requestStart_ = now();
    scheduleRequestTimeoutChecker();
}

// Counts whole seconds since the latest startRequest(), and goes on counting after the request has
// ended.
int AdAdapter::getRequestTime() const {
    return static_cast<int>(now() - requestStart_);
}

void AdAdapter::scheduleRequestTimeoutChecker() {
    engine::mainScheduler().schedule(&AdAdapter::onRequestTimeout, this, 0, 0, requestTimeout);
}

void AdAdapter::unscheduleRequestTimeoutChecker() {
    engine::mainScheduler().unschedule(&AdAdapter::onRequestTimeout, this);
}

void AdAdapter::onRequestTimeout(float) {
    torvex::logErrorOnce("Ads: The ad of {} was not loaded in {} seconds.", getLogName(), requestTimeout);
    // A request that has timed out should not be reported as delayed afterwards.
    unscheduleRequestDelayChecker();
    nativeAdRequestTimeout();
    onRequestTimeout_.run();
    if (preloadListener_)
        preloadListener_->onLoadTimeout(this);
}

// startRequest() schedules only the time-out, so this timer has to be started separately.
void AdAdapter::scheduleRequestDelayChecker() {
    engine::mainScheduler().schedule(&AdAdapter::onRequestDelayed, this, 0, 0, requestDelay);
}

void AdAdapter::unscheduleRequestDelayChecker() {
    engine::mainScheduler().unschedule(&AdAdapter::onRequestDelayed, this);
}

void AdAdapter::onRequestDelayed(float) {
    // A delay is no failure. The time-out goes on running, and a later report can still turn the
    // state into loaded or failed.
    state_ = State::loadingDelayed;
    onRequestDelayed_.run();
    if (preloadListener_)
        preloadListener_->onLoadDelay(this);
}

void AdAdapter::unscheduleCheckers() {
    unscheduleRequestTimeoutChecker();
    unscheduleRequestDelayChecker();
}

bool AdAdapter::isReady() const {
    return state_ == State::loadSuccessed && !isExpired();
}

// A loadTime_ of 0 means that no ad has been loaded. One loaded at second 500 expires at second
// 1700. Nothing changes state_ at that moment, so callers should ask isReady() rather than compare
// the state.
bool AdAdapter::isExpired() const {
    return loadTime_ != 0 && steadySeconds() - loadTime_ >= adLifetime;
}

void AdAdapter::setUnavailable() {
    // The state is set last, so it holds whatever releaseRes() does to it.
    releaseRes();
    state_ = State::unavailable;
}

// ---- Showing

void AdAdapter::setInterstitialListener(AdIntersitialShowListener* listener) {
    if (listener)
        interstitialListener_ = listener;
}

void AdAdapter::show(AdIntersitialShowListener* listener) {
    setInterstitialListener(listener);
    showOnPlatform();
}

void AdAdapter::showVideo(AdVideoShowListener* listener) {
    if (listener)
        videoListener_ = listener;
    showOnPlatform();
}

// The two functions belong to this show only. A video listener from an earlier call stays set and
// is told as well.
void AdAdapter::showVideo(Callback onReward, Callback onClose) {
    showOnPlatform(std::move(onReward), std::move(onClose));
}

void AdAdapter::showOnPlatform(Callback onReward, Callback onClose) {
    // Both functions are replaced for each show, so those of an earlier one cannot run for this
    // ad.
    onReward_ = std::move(onReward);
    onClose_ = std::move(onClose);
    // The timer starts before the ad is shown, so that an opening reported at once can cancel it.
    awaitOpening();
    AdPlatformUtils::show(adKey_);
}

void AdAdapter::awaitOpening() {
    engine::mainScheduler().schedule(&AdAdapter::onNotOpened, this, 0, 0, longestOpening);
}

void AdAdapter::endOpening() {
    engine::mainScheduler().unschedule(&AdAdapter::onNotOpened, this);
}

/// Whoever waits for the end of the ad would otherwise wait for ever, and the ad would be chosen again.
void AdAdapter::onNotOpened(float) {
    sdkLog().error("Ads: The ad of {} has not opened in {} seconds.", getShownLogName(), longestOpening);
    // This sets the unit to failed and tells the preload listener that the ad has expired, before
    // anyone who waits for the show can ask for another ad. The reward function is not run, only
    // the one for the end.
    sdkCallbackChangeLoadedState2Failed();
    runOnce(onClose_);
    if (interstitialListener_)
        interstitialListener_->onIntersitialAdOverdue(this);
    if (videoListener_)
        videoListener_->onVideoAdOverdue(this);
}

// ---- Reports. A listener may load the next ad at once, so the time-out of this one is cancelled before.

void AdAdapter::sdkCallbackOnAdStartLoading() {
    sdkLog().info("Ads: The ad of {} is loading.", getLogName());
    state_ = State::loading;
    updateAdFlowState(AdFlowLogState::loading);
    onStartLoad_.run();
}

void AdAdapter::sdkCallbackOnAdLoaded() {
    sdkLog().info("Ads: The ad of {} is loaded.", getLogName());
    // The state and the load time are set before anyone is told, so isReady() already returns true
    // inside onLoadSuccess().
    state_ = State::loadSuccessed;
    loadTime_ = steadySeconds();
    updateAdFlowState(AdFlowLogState::loaded);
    unscheduleCheckers();
    if (preloadListener_)
        preloadListener_->onLoadSuccess(this);
    onLoaded_.run();
    AdWorthLogSender::getInstance()->onAdLoadSuccessed(adKey_);
}

void AdAdapter::sdkCallbackOnAdLoadError(bool flag, const std::string& message) {
    if (type_ == AdType_Native_Torvex)  // The maker need not have ads of its own.
        sdkLog().info("Ads: There is no ad for {}: {}", getLogName(), message);
    else
        torvex::logErrorOnce("Ads: The ad of {} cannot be loaded: {}", getLogName(), message);
    // The unit already counts as failed when the listener hears of it, so a new request made from
    // there starts from the final state of this one.
    state_ = State::loadFailed;
    updateAdFlowState(AdFlowLogState::loadFailed);
    unscheduleCheckers();
    if (preloadListener_)
        preloadListener_->onLoadFail(this);
    onLoadFailed_.run();
    AdWorthLogSender::getInstance()->onAdLoadFailed(adKey_, flag, message);
}

// Because the network goes on by itself, both timers are stopped, but state_ stays as it is and
// the preload listener is not told. A later report of success or failure still settles the
// request.
void AdAdapter::sdkCallbackOnSdkAdContinue() {
    sdkLog().info("Ads: The network of {} goes on loading by itself.", getLogName());
    unscheduleCheckers();
    onLoadFailed_.run();
}

// Meant for an ad that was loaded before: the listener gets onExpired() instead of onLoadFail(),
// and the functions in onLoadFailed_ are not run.
void AdAdapter::sdkCallbackChangeLoadedState2Failed() {
    sdkLog().info("Ads: The ad of {} can no longer be shown.", getLogName());
    state_ = State::loadFailed;
    updateAdFlowState(AdFlowLogState::loadFailed);
    if (preloadListener_)
        preloadListener_->onExpired(this);
}

void AdAdapter::sdkCallbackOnAdShow() {
    sdkLog().info("Ads: The ad of {} has opened.", getShownLogName());
    // The opening may be reported twice. Only banners and the maker's own ads follow each other unclosed.
    const bool canFollowItself = isAdTypeBannerAd(type_) || type_ == AdType_Native_Torvex;
    // A second report for the same show would otherwise be logged and counted again. For banners
    // and the maker's own ads it may be a new ad, so it passes.
    if (isShowing() && !canFollowItself)
        return;
    // Once the ad is open, onNotOpened() must not declare it failed.
    endOpening();
    // If the end was reported first, no other will follow.
    if (state_ != State::closed)
        state_ = State::showing;
    updateAdFlowState(AdFlowLogState::shown);
    // onShow_ is run from a copy and stays set for later shows.
    run(onShow_);
    AdWorthLogSender::getInstance()->onAdShow(adKey_);
    showEvent_.sdkCallbackOnAdShow();
    if (interstitialListener_)
        interstitialListener_->onIntersitialAdShown(this);
    if (videoListener_)
        videoListener_->onVideoAdShown(this);
    event::AdWorthEventUtils::getInstance()->sendEventsInTimePoint(event::AWESendingTime::adShow);
}

void AdAdapter::sdkCallbackOnAdmobPaidEvent(float price) {
    sdkLog().info("Ads: The ad of {} pays {} dollars for a thousand shows.", getShownLogName(), price);
    // The price goes to the event of this show; the state of the unit does not depend on it.
    showEvent_.sdkCallbackOnAdmobPaidEvent(price);
}

void AdAdapter::sdkCallbackOnAdShowFailed(const std::string& message) {
    sdkLog().error("Ads: The ad of {} cannot be opened: {}", getShownLogName(), message);
    // The failure is known now, so the timer must not report the same show again as one that has
    // not opened.
    endOpening();
    if (interstitialListener_)
        interstitialListener_->onIntersitialAdShowFailed(message);
}

void AdAdapter::sdkCallbackOnAdClicked() {
    sdkLog().info("Ads: The ad of {} was clicked.", getShownLogName());
    run(onClicked_);
    AdWorthLogSender::getInstance()->onAdClicked(adKey_);
    orvAnalytics::OrvGoogleAnalytics::getInstance()->onAdClicked(adKey_);
    TorvexAdStatistics::getInstance()->sendAdVipUser();
    // Only clicks on banners add to this total; the reports above are sent for every type.
    if (isAdTypeBannerAd(type_))
        TorvexFile::getInstance()->addTotalBannerAdClickNum();
    if (interstitialListener_)
        interstitialListener_->onIntersitialAdClicked(this);
    if (videoListener_)
        videoListener_->onVideoAdClicked(this);
}

void AdAdapter::sdkCallbackOnAdVideoAdRewardGot() {
    sdkLog().info("Ads: The ad of {} gives its reward.", getShownLogName());
    // A reward may be reported after the end.
    state_ = isShowing() ? State::rewarded : State::closed;
    updateAdFlowState(AdFlowLogState::closed);
    // Functions in onClosed_ must bear a second call, as a rewarded ad runs them here and again
    // when it closes.
    run(onClosed_);
    runOnce(onReward_);
    if (videoListener_)
        videoListener_->onVideoAdRewardGot(this);
}

void AdAdapter::sdkCallbackOnAdClosed() {
    sdkLog().info("Ads: The ad of {} has closed.", getShownLogName());
    // The end may be reported without an opening, or before it, so the timer is stopped here too.
    endOpening();
    state_ = State::closed;
    updateAdFlowState(AdFlowLogState::closed);
    run(onClosed_);
    // onClose_ belongs to this one show and is set by showOnPlatform(), while onClosed_ is kept
    // from show to show.
    runOnce(onClose_);
    if (interstitialListener_)
        interstitialListener_->onIntersitialAdClosed(this);
    if (videoListener_)
        videoListener_->onVideoAdClosed(this);
    // The banner comes back only after the listeners have heard of the end.
    AdUtils::shared()->bringBackBanner();
    if (type_ == AdType_AppOpenAds_Admob)
        AdUtils::shared()->setAppOpenAdsShowing(false);
}

std::string AdAdapter::getStateString() const {
    // Expiry is no state of its own but follows from the age of the ad, so it has to be tested
    // before the switch, which would still say "LoadSuccessed".
    if (state_ == State::loadSuccessed && isExpired())
        return "Expired";
    switch (state_) {
        case State::inited:
            return "Inited";
        case State::loading:
            return "Loading";
        case State::loadingDelayed:
            return "LoadingDelayed";
        case State::loadSuccessed:
            return "LoadSuccessed";
        case State::loadFailed:
            return "LoadFailed";
        case State::showing:
            return "Showing";
        // Whoever reads the text sees no difference between an ad that gave its reward and one
        // that has closed.
        case State::rewarded:
        case State::closed:
            return "Closed";
        case State::paused:
            return "Paused";
        case State::hide:
            return "Hide";
        case State::unavailable:
            // There is no default case, so a compiler can warn when a new state lacks a name.
            return "Unavailable";
    }
    return "";
}

// The functions registered here and below are kept under a name and run beside the single preload
// listener, which a new listener replaces.
void AdAdapter::registOnAdStartLoad(const std::string& name, const Callback& callback) {
    onStartLoad_.add(name, callback);
}

void AdAdapter::registOnAdLoaded(const std::string& name, const Callback& callback) {
    onLoaded_.add(name, callback);
}

void AdAdapter::registOnAdLoadFailed(const std::string& name, const Callback& callback) {
    onLoadFailed_.add(name, callback);
}

void AdAdapter::registOnRequestTimeout(const std::string& name, const Callback& callback) {
    onRequestTimeout_.add(name, callback);
}

void AdAdapter::registOnRequestDelayed(const std::string& name, const Callback& callback) {
    onRequestDelayed_.add(name, callback);
}

// This and the three methods below only pass an event of a native ad on to its platform. They
// change no state here; that is left to the sdkCallback methods.
void AdAdapter::nativeAdShow() const {
    AdPlatformUtils::nativeAdShow(adKey_);
}

void AdAdapter::nativeAdClicked() const {
    AdPlatformUtils::nativeAdClicked(adKey_);
}

void AdAdapter::nativeAdClosed() const {
    AdPlatformUtils::nativeAdClosed(adKey_);
}

void AdAdapter::nativeAdChoiceClicked() const {
    AdPlatformUtils::nativeAdChoiceClicked(adKey_);
}

}  // namespace ad
