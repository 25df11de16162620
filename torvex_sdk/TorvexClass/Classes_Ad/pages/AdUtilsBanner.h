#pragma once

#include "engine/base/Trackable.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/pages/AdFrontEnd.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdListeners.h"

namespace ad {

/// Keeps a banner on the screen and replaces it from time to time. Banners have only one placement. A banner
/// is visible while the game wants one and nothing covers the game.
class AdUtilsBanner : public AdFrontEnd, public engine::Trackable, private AdBannerShowListener {
public:
    AdUtilsBanner() : AdFrontEnd(AdShowType::banner) {}

    /// Starts to load banners. Once the first is shown, a new one replaces it every `refreshSeconds`. Must be
    /// called only once.
    void init(AdSection section, int refreshSeconds);

    /// These tell whether the game wants a banner. At first it does.
    void visibleShow();
    void visibleHide();
    /// These hide the banner while something covers the game, and show it again.
    void _setHide();
    void _setShow();
    /// Returns false while the banner is hidden or the game does not want one.
    virtual bool isBannerVisible() const { return wanted_ && allowed_; }

    /// Must be called whenever a banner has been loaded. Shows the first one.
    void onBannerAdReadyToShow();
    /// Must be called when a level starts. Reports a hidden banner that could not be shown anyway.
    void onLevelStartCheckIsShowOnlyInLevelReady() const;

private:
    const AdPage* findBannerPage() const { return findPage("banner"); }
    void scheduleAutoRefresh(int seconds);
    void refresh(float);
    void showBanner(const AdBiddable& ad);
    void onBannerAdShown(AdAdapter* unit) override;

    bool wanted_ = true;
    bool allowed_ = true;
    int refreshSeconds_ = 50;
    AdAdapter* currentUnit_ = nullptr;  ///< the banner that was shown last; null before the first
};

}  // namespace ad
