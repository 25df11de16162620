/*
 * Answers requests made while ads are off by calling back before returning, without showing
 * anything.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtilsDisabledProxy.h"

namespace ad {

void AdUtilsInterstitialDisabledProxy::show(
    const std::string& /*placement*/, const std::function<void(const InterstitialShowResult&)>& callback) {
    if (callback)
        callback({false, adsOff, "AdUtilsDisabledProxy"});
}

void AdUtilsVideoDisabledProxy::showVideo(const std::string& /*placement*/,
                                          const std::function<void()>& /*onReward*/,
                                          const std::function<void()>& onClose) {
    // Only the close is reported: no video was watched, so onReward is never called.
    if (onClose)
        onClose();
}

}  // namespace ad
