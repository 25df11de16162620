/*
 * Runs a banner placement, where one ad can stand on the screen while the next is loaded. The
 * base's state is overwritten by loading and showing alike, so adWaits_ separately tells whether a
 * loaded ad is waiting. Load reports set or clear it, an opening banner uses it up, and isReady()
 * goes by it.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapterBanner.h"

#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdPlatformUtils.h"

namespace ad {

void AdAdapterBanner::preload() {
    setState(State::loading);
    AdPlatformUtils::preload(getAdKey());
}

bool AdAdapterBanner::isReady() const {
    // The state is not asked, so a unit whose banner is on the screen can be ready with its next
    // ad.
    return !isExpired() && adWaits_ && isCanLoad();
}

void AdAdapterBanner::releaseRes() {
    adWaits_ = false;
    AdAdapter::releaseRes();
}

void AdAdapterBanner::showBanner(AdBannerShowListener* listener) {
    bannerListener_ = listener;
    setState(State::showing);
    awaitOpening();
    AdPlatformUtils::show(getAdKey());
}

void AdAdapterBanner::visibleShow() {
    setState(State::showing);
    AdPlatformUtils::visibleShowBanner(getAdKey());
}

void AdAdapterBanner::visibleHide() {
    setState(State::hide);
    AdPlatformUtils::visibleHideBanner(getAdKey());
}

void AdAdapterBanner::pauseBanner() {
    visibleHide();
    // Must follow visibleHide(), which sets the state to hide.
    setState(State::paused);
    updateAdFlowState(AdFlowLogState::paused);
}

void AdAdapterBanner::resumeBanner() {
    visibleShow();
    updateAdFlowState(AdFlowLogState::shown);
}

void AdAdapterBanner::sdkCallbackOnAdLoaded() {
    adWaits_ = true;
    AdAdapter::sdkCallbackOnAdLoaded();
}

void AdAdapterBanner::sdkCallbackOnAdLoadError(bool flag, const std::string& message) {
    adWaits_ = false;
    AdAdapter::sdkCallbackOnAdLoadError(flag, message);
}

void AdAdapterBanner::sdkCallbackChangeLoadedState2Failed() {
    adWaits_ = false;
    AdAdapter::sdkCallbackChangeLoadedState2Failed();
}

void AdAdapterBanner::sdkCallbackOnAdShow() {
    adWaits_ = false;
    AdAdapter::sdkCallbackOnAdShow();
    if (bannerListener_)
        bannerListener_->onBannerAdShown(this);
}

}  // namespace ad
