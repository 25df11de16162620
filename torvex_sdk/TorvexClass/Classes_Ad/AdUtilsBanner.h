#pragma once

namespace ad {

/// Shows the banner at the edge of the screen. Banners are not implemented yet.
class AdUtilsBanner {
public:
    /// Sets whether banners of Facebook are refreshed.
    void setRefreshFacebook(bool /*refresh*/) {}

    /// These hide the banner while something covers the game, and show it again.
    void _setHide() {}
    void _setShow() {}
    /// Returns false while the banner is hidden or the game does not want one.
    bool isBannerVisible() const { return true; }
    /// Must be called whenever a banner has been loaded.
    void onBannerAdReadyToShow() {}
};

}  // namespace ad
