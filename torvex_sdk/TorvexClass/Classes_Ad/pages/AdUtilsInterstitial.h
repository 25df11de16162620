#pragma once

#include <functional>
#include <set>
#include <string>

#include "torvex_sdk/TorvexClass/Classes_Ad/pages/AdFullScreenFrontEnd.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdListeners.h"

namespace ad {

/// The outcome of a request to show an interstitial.
struct InterstitialShowResult {
    /// True if the ad was shown and then closed.
    bool success = false;
    int code = 0;
    std::string message;
};

/// Shows full-screen ads between screens.
class AdUtilsInterstitial : public AdFullScreenFrontEnd, private AdIntersitialShowListener {
public:
    using ShowCallback = std::function<void(const InterstitialShowResult&)>;

    /// The codes of InterstitialShowResult.
    enum ResultCode {
        closed = 1,  ///< the ad was shown and closed
        notInitialized = 2,
        pageDisabled = 3,
        lowMemory = 4,
        notAllowed = 5,  ///< another ad is open, or the placement's conditions or the ad rules forbid one
        notShown = 6,    ///< no ad was ready, or it could not be shown
        unknownPage = 9,
        adsOff = 10,
    };

    AdUtilsInterstitial() : AdFullScreenFrontEnd(AdShowType::interstitial) {}

    /// Shows an ad if one is due for the placement. The callback, which may be empty, is called exactly once:
    /// when the ad closes, or at once if none is shown. If the Java side does not report the end of the ad,
    /// it is called 5 seconds after the player's return, and at the latest when the second level starts.
    virtual void show(const std::string& page, const ShowCallback& callback);
    /// Forgets the callback of the ad that is open, which then closes without calling anybody.
    void cancelShowCallback() { callback_ = nullptr; }
    /// Refuses all further ads for the placement.
    void disableAdPage(const std::string& page) { disabledPages_.insert(page); }
    /// Returns whether disableAdPage() was called for the placement.
    bool _isAdPageDisabled(const std::string& page) const { return disabledPages_.contains(page); }

private:
    /// Returns why no ad may be shown now, or a success.
    InterstitialShowResult checkShow(const std::string& page) const;
    void reportShouldShow(const std::string& page) const;
    void answer(const InterstitialShowResult& result);
    void endInVain(const std::string& message);
    void giveUpEnd() override;

    void onIntersitialAdShown(AdAdapter* unit) override;
    void onIntersitialAdOverdue(AdAdapter* unit) override;
    void onIntersitialAdShowFailed(const std::string& message) override;
    void onIntersitialAdClosed(AdAdapter* unit) override;
    void onIntersitialAdClicked(AdAdapter* unit) override;

    std::set<std::string> disabledPages_;
    ShowCallback callback_;  ///< empty unless somebody waits for the end of an ad
};

}  // namespace ad
