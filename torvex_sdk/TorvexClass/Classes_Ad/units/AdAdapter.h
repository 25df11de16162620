#pragma once

#include <cstdint>
#include <string>

#include "engine/base/Trackable.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdFlowLogHandle.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapterOnAdShowEvent.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdListeners.h"

namespace ad {

/// An ad unit: one placement of an ad network, which holds at most one loaded ad. The ad itself is on the
/// Java side, which loads and shows it, and reports to the unit. The unit passes the reports on to its
/// listeners and to the statistics.
///
/// AdAdapterFactory makes the units. They live until the process ends, and so must their listeners. Main
/// thread only.
class AdAdapter : public engine::Trackable {
public:
    /// `adKey` names the unit everywhere: on the Java side, in the configuration and in the statistics.
    /// `platform` is the configuration's name for the pool or bidder that it belongs to, such as "admob".
    AdAdapter(AdType type, const std::string& adKey, const std::string& platform);

    AdType getAdType() const { return type_; }
    AdShowType getAdShowType() const { return getAdShowTypeByAdType(type_); }
    const std::string& getAdKey() const { return adKey_; }
    const std::string& getPlatform() const { return platform_; }

    // ---- Loading

    /// Returns false while the unit's ads cannot be valued, for the networks that need this.
    bool isCanLoad() const;
    /// Loads an ad. The listener replaces the previous one and is told how the load ends, which takes at most
    /// 45 seconds unless the network asks for more time.
    virtual void preload(AdPreloadListener* listener);
    /// Does the same with what the network needs to know about a won bid.
    void preload(AdPreloadListener* listener, const std::string& extra);
    /// Returns whether an ad is loaded that can be shown.
    virtual bool isReady();
    /// Returns whether the ad was loaded too long ago to be shown. In that case it also tells the preload
    /// listener.
    bool isExpired();
    /// Makes isReady() return false until an ad is loaded again.
    virtual void setUnavailable() { ready_ = false; }

    /// Returns when the latest load began, in seconds since 1970, and how many seconds ago that was.
    int64_t getRequestStartTime() const { return requestStart_; }
    int getRequestTime() const;

    // ---- Showing. The listener, which must not be null, replaces the previous one. It is told if the ad has
    // not opened after 10 seconds: that the show has failed, or that the video has closed.

    /// Returns whether the unit's ad was shown and has not closed yet. Banners never close.
    bool isShowing() const { return showing_; }
    virtual void show(AdIntersitialShowListener* listener);
    void showVideo(AdVideoShowListener* listener);
    /// No longer waits for the ad to open: a listener that has given it up is not told that it failed.
    void forgetShow();
    /// These only have an effect on banners.
    virtual void showBanner(AdBannerShowListener* /*listener*/) {}
    /// These show and hide a banner that showBanner() has opened.
    virtual void visibleShow() {}
    virtual void visibleHide() {}

    /// Adds an entry about this unit to the flow log.
    void updateAdFlowState(AdFlowLogState state) const;

    // ---- Reports about the unit's ad, from the Java side or from whoever shows it

    void sdkCallbackOnAdStartLoading();
    virtual void sdkCallbackOnAdLoaded();
    /// `flag` is passed on to the value log.
    virtual void sdkCallbackOnAdLoadError(bool flag, const std::string& message);
    /// The network goes on loading by itself, for as long as it takes.
    void sdkCallbackOnSdkAdContinue();
    /// The loaded ad can no longer be shown.
    virtual void sdkCallbackChangeLoadedState2Failed();
    virtual void sdkCallbackOnAdShow();
    /// The network pays `price` dollars for a thousand shows of the ad that was shown.
    void sdkCallbackOnAdmobPaidEvent(float price) { showEvent_.sdkCallbackOnAdmobPaidEvent(price); }
    /// The ad could not be opened. Only the maker's own ads report this; an ad of a network just never opens.
    void sdkCallbackOnAdShowFailed(const std::string& message);
    void sdkCallbackOnAdClicked();
    void sdkCallbackOnAdClosed();
    void sdkCallbackOnAdVideoAdRewardGot();

protected:
    void startRequest(AdPreloadListener* listener);
    void setInterstitialListener(AdIntersitialShowListener* listener) { interstitialListener_ = listener; }

    bool ready_ = false;  ///< an ad is loaded and was not shown yet

private:
    void onRequestTimeout(float);
    void unscheduleRequestTimeoutChecker();
    void showOnPlatform();
    void onNotOpened(float);

    AdType type_;
    std::string adKey_;
    std::string platform_;

    bool showing_ = false;
    int64_t requestStart_ = 0;  ///< seconds since 1970, like the next one
    int64_t loadTime_ = 0;      ///< 0 if no load has succeeded yet

    AdPreloadListener* preloadListener_ = nullptr;
    AdIntersitialShowListener* interstitialListener_ = nullptr;
    AdVideoShowListener* videoListener_ = nullptr;
    AdAdapterOnAdShowEvent showEvent_;
};

}  // namespace ad
