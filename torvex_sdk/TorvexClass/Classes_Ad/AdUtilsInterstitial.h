#pragma once

#include <functional>
#include <string>

namespace ad {

/// The outcome of a request to show an interstitial.
struct InterstitialShowResult {
    /// True if the ad was shown and then closed.
    bool success = false;
    int code = 0;
    std::string message;
};

/// Shows full-screen ads between screens. They are not implemented yet, so each call logs a message and
/// reports `adsOff`.
class AdUtilsInterstitial {
public:
    /// The result code that means ads are disabled.
    static constexpr int adsOff = 10;

    virtual ~AdUtilsInterstitial() = default;

    /// Shows an ad if one is due for the placement. The callback is always called exactly once.
    virtual void show(const std::string& placement,
                      const std::function<void(const InterstitialShowResult&)>& callback);
};

}  // namespace ad
