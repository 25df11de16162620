#pragma once

#include <string>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtilsInterstitial.h"

namespace ad {

/// The way to all ads. They are not there yet: each call only says so in the log.
class AdUtils {
public:
    static AdUtils* shared();

    /// The placement of the interstitial for players who come back to the game.
    void setOnResumePage(const std::string& page);

    AdUtilsInterstitial* getInterstitialUtils() { return &interstitials_; }

private:
    AdUtils() = default;

    AdUtilsInterstitial interstitials_;
};

}  // namespace ad
