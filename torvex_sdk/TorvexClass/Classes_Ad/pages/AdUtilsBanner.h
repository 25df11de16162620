#pragma once

#include <optional>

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

    /// Sets whether the bidders of Facebook count as refreshable, in place of what "app.txt" says. This
    /// changes no banner: newer ones replace all of them.
    void setRefreshFacebook(bool refresh);

    /// Returns the seconds after which a new banner replaces the last one.
    int getBannerRefreshTime() const { return refreshSeconds_; }
    /// Replaces the banner every so many seconds from now on, unless a time is set already.
    void setScheduleAutoRefresh(float seconds);
    /// Does so in any case, but does not start the time anew if it is the same. The next banner brings back
    /// the time of the configuration.
    void resetScheduleAutoRefresh(float seconds);

    /// Hides the banner and remembers it, so that another may take its place for a while.
    void _pauseBanner();
    /// Brings back the banner that was paused, in place of the current one. If none was, this only hides the
    /// current one.
    void _resumeBanner();
    /// Hides the current banner until it is shown again or replaced.
    void _hideLastBanner();
    /// Shows this ad in place of the current banner. If `ad` has no unit, the current banner stays and new
    /// ones are loaded. Does nothing while banners are not visible.
    void _refreshBanner(const AdBiddable& ad);

private:
    static constexpr const char* placement = "banner";  ///< the only one

    const AdPage* findBannerPage() const { return findPage(placement); }
    void _scheduleAutoRefresh(float seconds);
    void refresh(float);
    void showBanner(const AdBiddable& ad);
    void onBannerAdShown(AdAdapter* unit) override;

    bool wanted_ = true;
    bool allowed_ = true;
    int refreshSeconds_ = 50;
    float scheduledSeconds_ = 0;           ///< the time that is set, or 0 before the first banner
    std::optional<bool> refreshFacebook_;  ///< nullopt if "app.txt" is to decide at the start
    AdAdapter* currentUnit_ = nullptr;     ///< the banner that was shown last; null before the first
    AdAdapter* pausedUnit_ = nullptr;      ///< null unless a banner is paused
};

}  // namespace ad
