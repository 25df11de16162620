#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapterTorvex.h"

#include "torvex_sdk/TorvexClass/Classes_Ad/AdConditionGameResume.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexAdController.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexInterstitialAd.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/OrvAdLayerController.h"

namespace ad {

bool AdAdapterTorvex::isHasAd() const {
    if (!AdUtils::shared()->isTorvexAdActivate())
        return false;
    TorvexInterstitialAd* const ad = TorvexAdController::getInstance()->getTorvexInterstitialAd(getAdKey());
    return ad && ad->getValidAdResData();
}

void AdAdapterTorvex::preload(AdPreloadListener* listener) {
    setPreloadListener(listener);
    ready_ = isHasAd();
    if (ready_)
        sdkCallbackOnAdLoaded();
    else
        sdkCallbackOnAdLoadError(false, "Torvex No Fill");
}

void AdAdapterTorvex::show(AdIntersitialShowListener* listener) {
    setInterstitialListener(listener);
    ready_ = false;
    if (!isHasAd()) {
        listener->onIntersitialAdShowFailed("Torvex was set not to show");
        return;
    }
    TorvexInterstitialAd* const ad = TorvexAdController::getInstance()->getTorvexInterstitialAd(getAdKey());
    AdConditionGameResume::shared()->_pausedByAd = true;
    OrvAdLayerController::getInstance()->openInterstitialAdLayer(TorvexAdType::Interstitial, ad,
                                                                 ad->getCurShowAdIndex(), this);
}

}  // namespace ad
