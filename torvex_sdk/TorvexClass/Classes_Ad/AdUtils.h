#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <utility>

#include <nlohmann/json_fwd.hpp>

#include "engine/base/Trackable.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtilsDisabledProxy.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/OpenAd.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdPreloader.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/pages/AdUtilsBanner.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/pages/AdUtilsInterstitial.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/pages/AdUtilsVideo.h"

class SettingsNode;

namespace ad {

/// The entry point for all ads. It has a front end for each show type, with which the game shows ads at
/// placements that the ad configuration names. Until the ads have started, and while they are switched off,
/// the front ends show nothing. Main thread only.
class AdUtils : public engine::Trackable {
public:
    /// Returns the facade, which lives until the process ends.
    static AdUtils* shared();
    /// Makes shared() return `facade`, which is not owned, until this is called with null. For tests.
    static void replaceShared(AdUtils* facade);

    // ---- The front ends, which the facade owns

    virtual AdUtilsInterstitial* getInterstitialUtils();
    virtual AdUtilsVideo* getVideoUtils();
    AdUtilsBanner* getBannerAdUtils();

    // ---- The start

    /// Starts the ads, once: reads their configuration and begins to load them. Does nothing until the
    /// question of consent is settled, or while the ads are off.
    void init();
    /// Tells that the question of consent is settled, which starts the ads.
    void passGDPRCheck();
    /// Tells that the remote configuration, and any model that it names, has arrived.
    void remoteConfigUpdateCompleted();
    /// Lets the load strategies read their downloaded models again. Does nothing before the start.
    void reloadModel();
    /// Returns whether the ads have started.
    bool isInitialized() const { return initialized_; }

    // ---- Leaving the game and coming back

    void onPause();
    /// Shows an interstitial a moment later, unless the player was away because of an ad or of the SDK.
    void onResume();
    /// Sets the placement of that interstitial. By default it is "Before".
    void setOnResumePage(const std::string& page) { onResumePage_ = page; }

    // ---- What is open. The front ends know this of their own ads.

    /// Returns whether an interstitial covers the game or is about to.
    bool getAdShowing() const { return interstitials_.getOpenAd().coversGame(); }
    /// Returns the same for a video that the player watches for a reward, until it is earned.
    bool getAdShowingVideo() const { return videos_.getOpenAd().coversGame(); }
    /// These tell whether an ad that no front end has opened covers the game.
    void setAdShowing(bool showing) { interstitials_.setShowing(showing); }
    void setAdShowingVideo(bool showing) { videos_.setShowing(showing); }
    /// Returns whether an interstitial or a video covers the game, so that the game's pause is the ad's
    /// doing.
    bool isAdOpen() const { return getAdShowing() || getAdShowingVideo(); }
    /// Returns whether any ad covers the game or is about to, so that an interstitial would lie above it.
    bool isCovered() const { return isAdOpen() || houseAd_.coversGame(); }

    /// Returns whether an ad has opened whose end is not known yet. The game's music waits for that.
    bool hasOpenAd() const;

    /// What is known of the maker's own ad that lies above the game, whoever has opened it. Its layer reports
    /// here.
    OpenAd& getHouseAd() { return houseAd_; }
    /// Returns whether the next return to the game may be the return from an ad, which no other should
    /// follow.
    bool isReturnFromAd() const;

    /// Hides the banner below an ad, also if ads are switched on before that ad has closed.
    void hideBanner() { banners_._setHide(); }
    /// Shows the banner again, unless ads are off or the maker's own ad covers the game. Must be called when
    /// what has hidden the banner is over.
    void bringBackBanner();
    /// Pauses the game and its music. Must be called when a full-screen ad has opened.
    static void pauseGame();
    /// Lets the game and its music go on, unless another full-screen ad is still open or about to open. Must
    /// be called when one has ended, and when one of the maker's own could not be opened.
    void resumeGame() const;

    /// Must be called when a level starts. The ad of a network whose end was never reported no longer keeps
    /// others from being shown then, nor hides the banner.
    void onLevelStart();

    // ---- Settings

    /// Sets whether ads play their sound.
    virtual void setMuteAd(bool mute);
    bool isTorvexAdActivate() const { return torvexAdActive_; }
    bool isInterstitialAdActivate() const { return interstitialAdActive_; }
    /// Returns the seconds between two interstitials at placements that set no time of their own.
    int getInterstitialShowGap() const { return interstitialShowGap_; }
    AdPreloaderType getAdPreloaderType() const { return preloaderType_; }

    /// Loads ads for players who have yet to reach the level from which their show type is shown.
    void preloadAllAdWithPageCheckFalse() const;

    /// Returns whether `version` is at least `minimum`. Both are numbers with dots between them, and a
    /// missing number counts as 0. An empty version passes.
    static bool compareWithMinVersion(const std::string& version, const std::string& minimum);

    // ---- Other operations

    /// These switch all ads on and off, with `persist` also for later runs. While they are off there is no
    /// banner. A full-screen ad that is open stays until it closes, and still gives its reward.
    void enableAdSystem(bool persist);
    void disableAdSystem(bool persist);
    /// Sets whether the maker's own ads may be shown.
    void setTorvexAdActivate(bool active) { torvexAdActive_ = active; }
    /// Sets whether placements for interstitials show the maker's own ads. This must be set before the ads
    /// start.
    void setInterstitialAdActivate(bool active) { interstitialAdActive_ = active; }
    /// Makes a return to the game call `action` with the placement of the interstitial that would be shown,
    /// in place of showing it. An empty function restores the interstitial.
    void setCustomOnResume(std::function<void(const std::string&)> action) {
        customOnResume_ = std::move(action);
    }

    /// Does the same as onResume(), but if the SDK has sent the player away, no interstitial is shown at the
    /// next return either.
    void onEnterForeground();

    // Whether the ad that greets the player at the app's opening has been shown, and whether it is open.
    // Whoever shows one sets both; the second ends when the ad closes.

    void setAppOpenAdsShowed(bool showed) { appOpenAdsShowed_ = showed; }
    bool isAppOpenAdsShowed() const { return appOpenAdsShowed_; }
    void setAppOpenAdsShowing(bool showing) { appOpenAdsShowing_ = showing; }
    bool isAppOpenAdsShowing() const { return appOpenAdsShowing_; }

    // Prices, in dollars for a thousand shows. They are -1 while the ads are off.

    /// Returns the price of the best ad that is ready for the placement, or -1 if the show type is unknown.
    float getCurrentMaxReadyPrice(AdShowType showType, const std::string& page) const;
    /// Returns the average of the last `count` ads of the show type that were shown, or 0 if there were none.
    float getAvgPriceOfAdShow(AdShowType showType, int count) const;

protected:
    AdUtils() = default;

private:
    void initAdUitls();
    bool readConfig(const nlohmann::json& config);
    bool readGlobalConfig(const SettingsNode& global);
    void showOnResume(float);

    AdUtilsInterstitial interstitials_;
    AdUtilsVideo videos_;
    AdUtilsBanner banners_;

    OpenAd houseAd_;

    // What the game gets while the ads are off.
    AdUtilsInterstitialDisabledProxy disabledInterstitials_;
    AdUtilsVideoDisabledProxy disabledVideos_;
    AdUtilsBannerDisabledProxy disabledBanners_;

    bool enabled_ = true;
    bool consentPassed_ = false;
    bool initStarted_ = false;  ///< the ads may still wait for the remote configuration
    bool initialized_ = false;

    // From the ad configuration.
    int interstitialShowGap_ = 5;
    int bannerRefreshSeconds_ = 50;
    AdPreloaderType preloaderType_ = AdPreloaderType::parallel;

    bool torvexAdActive_ = true;
    bool interstitialAdActive_ = true;
    bool appOpenAdsShowed_ = false;
    bool appOpenAdsShowing_ = false;

    int64_t resumeTime_ = 0;  ///< when the player came back, in seconds since 1970
    std::string onResumePage_ = "Before";
    std::function<void(const std::string&)> customOnResume_;
};

}  // namespace ad
