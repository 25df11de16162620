/*
 * Turns down every interstitial request: show() logs the placement, then reports failure through
 * the callback before it returns.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtilsInterstitial.h"

#include "engine/base/Log.h"

namespace ad {

void AdUtilsInterstitial::show(const std::string& placement,
                               const std::function<void(const InterstitialShowResult&)>& callback) {
    engine::log("AdUtilsInterstitial: no ads yet for the placement %s", placement.c_str());
    callback({false, adsOff, "no ads"});
}

}  // namespace ad
