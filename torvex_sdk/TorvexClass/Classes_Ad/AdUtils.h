#pragma once

#include <string>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtilsBanner.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtilsInterstitial.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtilsVideo.h"

namespace ad {

/// The entry point for all ads. Ads are not implemented yet, so each call only logs a message.
class AdUtils {
public:
    static AdUtils* shared();
    /// Makes shared() return `facade`, which is not owned, until this is called with null. For tests.
    static void replaceShared(AdUtils* facade);

    virtual ~AdUtils() = default;

    /// Starts loading ads.
    void init() {}
    void onPause() {}
    void onResume() {}

    /// These tell whether a full-screen ad, or a rewarded video, is open.
    bool getAdShowing() const { return adShowing_; }
    bool getAdShowingVideo() const { return false; }
    void setAdShowing(bool showing) { adShowing_ = showing; }
    /// Sets whether an ad is open that is shown while the app opens.
    void setAppOpenAdsShowing(bool /*showing*/) {}
    /// Returns whether the maker's own ads may be shown.
    bool isTorvexAdActivate() const { return true; }
    /// Sets whether ads play their sound.
    virtual void setMuteAd(bool /*mute*/) {}

    /// Sets the placement of the interstitial that is shown when the player returns to the game.
    void setOnResumePage(const std::string& page);

    /// These return front ends that the facade owns.
    virtual AdUtilsInterstitial* getInterstitialUtils() { return &interstitials_; }
    virtual AdUtilsVideo* getVideoUtils() { return &videos_; }
    AdUtilsBanner* getBannerAdUtils() { return &banners_; }

protected:
    AdUtils() = default;

private:
    AdUtilsInterstitial interstitials_;
    AdUtilsVideo videos_;
    AdUtilsBanner banners_;
    bool adShowing_ = false;
};

}  // namespace ad
