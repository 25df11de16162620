#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapter.h"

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
#include "torvex_sdk/TorvexClass/statistics/tables/TorvexAdStatistics.h"
#include "torvex_sdk/TorvexClass/tools/TorvexTool.h"

namespace ad {
namespace {

constexpr float requestTimeout = 45;
/// How long an ad may take to open. While it covers the game, no time passes here.
constexpr float longestOpening = 10;
constexpr int64_t adLifetime = 1200;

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

}  // namespace

AdAdapter::AdAdapter(AdType type, const std::string& adKey, const std::string& platform)
    : type_(type), adKey_(adKey), platform_(platform), showEvent_(type, adKey) {}

void AdAdapter::updateAdFlowState(AdFlowLogState state) const {
    AdFlowLogHandle::share(getAdShowType())->addAdStateInfo(adKey_, type_, state);
}

// ---- Loading

bool AdAdapter::isCanLoad() const {
    if (!needsTableOfPrices(type_))
        return true;
    AdWorthUtils* const worth = AdWorthUtils::getInstance();
    return !worth->findCountry().empty() && worth->getEcpmForAdKey(adKey_) > 0;
}

void AdAdapter::preload(AdPreloadListener* listener) {
    startRequest(listener);
    // These units are sold together with the bid that has the identifier.
    std::string identifier;
    if (platform_ == (AdConfig::_useSpecialBind ? "admob_bidding_bind" : "admob"))
        identifier = GBidRequestIdentifierGenerator::getPoolIDentifier(getAdShowType());
    if (identifier.empty())
        AdPlatformUtils::preload(adKey_);
    else
        AdPlatformUtils::preload(adKey_, identifier);
}

void AdAdapter::preload(AdPreloadListener* listener, const std::string& extra) {
    startRequest(listener);
    AdPlatformUtils::preload(adKey_, extra);
}

void AdAdapter::startRequest(AdPreloadListener* listener) {
    preloadListener_ = listener;
    requestStart_ = now();
    engine::mainScheduler().schedule(&AdAdapter::onRequestTimeout, this, 0, 0, requestTimeout);
}

int AdAdapter::getRequestTime() const {
    return static_cast<int>(now() - requestStart_);
}

void AdAdapter::unscheduleRequestTimeoutChecker() {
    engine::mainScheduler().unschedule(&AdAdapter::onRequestTimeout, this);
}

void AdAdapter::onRequestTimeout(float) {
    ready_ = false;
    if (preloadListener_)
        preloadListener_->onLoadTimeout(this);
}

bool AdAdapter::isReady() {
    return !isExpired() && ready_;
}

bool AdAdapter::isExpired() {
    if (loadTime_ == 0 || now() - loadTime_ < adLifetime)
        return false;
    if (preloadListener_)
        preloadListener_->onExpired(this);
    return true;
}

// ---- Showing

void AdAdapter::show(AdIntersitialShowListener* listener) {
    interstitialListener_ = listener;
    showOnPlatform();
}

void AdAdapter::showVideo(AdVideoShowListener* listener) {
    videoListener_ = listener;
    showOnPlatform();
}

void AdAdapter::showOnPlatform() {
    engine::mainScheduler().schedule(&AdAdapter::onNotOpened, this, 0, 0, longestOpening);
    AdPlatformUtils::show(adKey_);
}

void AdAdapter::forgetShow() {
    engine::mainScheduler().unschedule(&AdAdapter::onNotOpened, this);
}

/// Whoever waits for the end of the ad would otherwise wait for ever.
void AdAdapter::onNotOpened(float) {
    sdkCallbackChangeLoadedState2Failed();
    sdkCallbackOnAdShowFailed("Not opened");
    if (videoListener_)
        videoListener_->onVideoAdClosed(this);
}

// ---- Reports. A listener may load the next ad at once, so the time-out of this one is cancelled before.

void AdAdapter::sdkCallbackOnAdStartLoading() {
    ready_ = false;
    showing_ = false;
    updateAdFlowState(AdFlowLogState::loading);
}

void AdAdapter::sdkCallbackOnAdLoaded() {
    ready_ = true;
    loadTime_ = now();
    updateAdFlowState(AdFlowLogState::loaded);
    unscheduleRequestTimeoutChecker();
    if (preloadListener_)
        preloadListener_->onLoadSuccess(this);
    AdWorthLogSender::getInstance()->onAdLoadSuccessed(adKey_);
}

void AdAdapter::sdkCallbackOnAdLoadError(bool flag, const std::string& message) {
    ready_ = false;
    updateAdFlowState(AdFlowLogState::loadFailed);
    unscheduleRequestTimeoutChecker();
    if (preloadListener_)
        preloadListener_->onLoadFail(this);
    AdWorthLogSender::getInstance()->onAdLoadFailed(adKey_, flag, message);
}

void AdAdapter::sdkCallbackOnSdkAdContinue() {
    unscheduleRequestTimeoutChecker();
}

void AdAdapter::sdkCallbackChangeLoadedState2Failed() {
    ready_ = false;
    updateAdFlowState(AdFlowLogState::loadFailed);
    if (preloadListener_)
        preloadListener_->onExpired(this);
}

void AdAdapter::sdkCallbackOnAdShow() {
    forgetShow();
    ready_ = false;
    showing_ = true;
    updateAdFlowState(AdFlowLogState::shown);
    AdWorthLogSender::getInstance()->onAdShow(adKey_);
    showEvent_.sdkCallbackOnAdShow();
    if (interstitialListener_)
        interstitialListener_->onIntersitialAdShown(this);
    if (videoListener_)
        videoListener_->onVideoAdShown(this);
    event::AdWorthEventUtils::getInstance()->sendEventsInTimePoint(event::AWESendingTime::adShow);
}

void AdAdapter::sdkCallbackOnAdShowFailed(const std::string& message) {
    if (interstitialListener_)
        interstitialListener_->onIntersitialAdShowFailed(message);
}

void AdAdapter::sdkCallbackOnAdClicked() {
    AdWorthLogSender::getInstance()->onAdClicked(adKey_);
    orvAnalytics::OrvGoogleAnalytics::getInstance()->onAdClicked(adKey_);
    TorvexAdStatistics::getInstance()->sendAdVipUser();
    if (getAdShowType() == AdShowType::banner)
        TorvexFile::getInstance()->addTotalBannerAdClickNum();
    if (interstitialListener_)
        interstitialListener_->onIntersitialAdClicked(this);
    if (videoListener_)
        videoListener_->onVideoAdClicked(this);
}

void AdAdapter::sdkCallbackOnAdVideoAdRewardGot() {
    ready_ = false;
    updateAdFlowState(AdFlowLogState::closed);
    if (videoListener_)
        videoListener_->onVideoAdRewardGot(this);
}

void AdAdapter::sdkCallbackOnAdClosed() {
    forgetShow();
    ready_ = false;
    showing_ = false;
    updateAdFlowState(AdFlowLogState::closed);
    if (interstitialListener_)
        interstitialListener_->onIntersitialAdClosed(this);
    if (videoListener_)
        videoListener_->onVideoAdClosed(this);
    AdUtilsBanner* const banner = AdUtils::shared()->getBannerAdUtils();
    if (!banner->isBannerVisible())
        banner->_setShow();
}

}  // namespace ad
