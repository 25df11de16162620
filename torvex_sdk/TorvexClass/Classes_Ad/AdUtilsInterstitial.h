#pragma once

#include <functional>
#include <string>

namespace ad {

/// How the wish for an interstitial ended.
struct InterstitialShowResult {
    /// The ad was shown and closed.
    bool success = false;
    int code = 0;
    std::string message;
};

/// Full-screen ads between screens. They are not there yet: each call says so in the log.
class AdUtilsInterstitial {
public:
    /// The code of ads that are switched off.
    static constexpr int adsOff = 10;

    /// Shows an ad if one is due for the placement. The callback comes once, whatever happens.
    void show(const std::string& placement,
              const std::function<void(const InterstitialShowResult&)>& callback);
};

}  // namespace ad
