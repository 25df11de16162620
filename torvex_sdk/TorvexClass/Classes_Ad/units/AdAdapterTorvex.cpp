/*
 * Serves loads and shows from the ads that TorvexAdController holds for the unit's key. preload()
 * only looks for an ad, and then itself makes the report that the Java side makes for other units.
 * show() looks again, since the ad found earlier may no longer be available, and hands it to the
 * layer together with the unit.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapterTorvex.h"

#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexAdController.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexInterstitialAd.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/OrvAdLayerController.h"

namespace ad {
namespace {

constexpr const char* noFill = "Torvex No Fill";

}  // namespace

/// Returns the placement if it has an ad to show, or else null.
TorvexInterstitialAd* AdAdapterTorvex::findAd() const {
    if (!AdUtils::shared()->isTorvexAdActivate())
        return nullptr;
    TorvexInterstitialAd* const ad = TorvexAdController::getInstance()->getTorvexInterstitialAd(getAdKey());
    return ad && ad->getValidAdResData() ? ad : nullptr;
}

void AdAdapterTorvex::preload(AdPreloadListener* listener) {
    // Comes first, because the report below already goes to this listener.
    startRequest(listener);
    if (isHasAd())
        sdkCallbackOnAdLoaded();
    else
        sdkCallbackOnAdLoadError(false, noFill);
}

void AdAdapterTorvex::show(AdIntersitialShowListener* listener) {
    setInterstitialListener(listener);
    // The loaded state is given up even if no ad is found below.
    releaseRes();
    TorvexInterstitialAd* const ad = findAd();
    if (!ad) {
        const bool isActive = AdUtils::shared()->isTorvexAdActivate();
        sdkCallbackOnAdShowFailed(isActive ? noFill : "Torvex was set not to show");
        return;
    }
    // Comes after the check, so that a show without an ad does not start the wait.
    awaitOpening();
    OrvAdLayerController::getInstance()->openInterstitialAdLayer(ad, ad->getCurShowAdIndex(), this);
}

}  // namespace ad
