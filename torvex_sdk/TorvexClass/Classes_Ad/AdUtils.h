#pragma once

#include <string>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtilsInterstitial.h"

namespace ad {

/// The entry point for all ads. Ads are not implemented yet, so each call only logs a message.
class AdUtils {
public:
    static AdUtils* shared();

    /// Sets the placement of the interstitial that is shown when the player returns to the game.
    void setOnResumePage(const std::string& page);

    AdUtilsInterstitial* getInterstitialUtils() { return &interstitials_; }

private:
    AdUtils() = default;

    AdUtilsInterstitial interstitials_;
};

}  // namespace ad
