#pragma once

#include <cstdint>
#include <string>
#include <utility>

#include "engine/base/Trackable.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdFlowLogHandle.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapterOnAdShowEvent.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdListeners.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/NamedCallbacks.h"

namespace ad {

/// An ad unit: one placement of an ad network, which holds at most one loaded ad. The ad itself is on the
/// Java side, which loads and shows it, and reports to the unit. The unit passes the reports on to its
/// listeners and to the statistics.
///
/// AdAdapterFactory makes the units. They live until the process ends, and so must their listeners. Main
/// thread only.
class AdAdapter : public engine::Trackable {
public:
    using Callback = NamedCallbacks::Callback;

    /// `adKey` names the unit everywhere: on the Java side, in the configuration and in the statistics.
    /// `platform` is the configuration's name for the pool or bidder that it belongs to, such as "admob".
    AdAdapter(AdType type, const std::string& adKey, const std::string& platform);

    AdType getAdType() const { return type_; }
    AdShowType getAdShowType() const { return getAdShowTypeByAdType(type_); }
    const std::string& getAdKey() const { return adKey_; }
    const std::string& getPlatform() const { return platform_; }

    /// Return how the log names the unit, and how it names the ad that was shown last, with its placement.
    std::string getLogName() const;
    std::string getShownLogName() const;
    /// Must be called before each show, with the placement at which the ad appears.
    void setPlacement(const std::string& placement) { placement_ = placement; }

    // ---- Loading

    /// Returns false while the unit's ads cannot be valued, for the networks that need this.
    bool isCanLoad() const;
    /// Loads an ad. The listener replaces the previous one, unless it is null, and is told how the load ends.
    /// This takes at most 45 seconds unless the network asks for more time.
    virtual void preload(AdPreloadListener* listener);
    /// Does the same with what the network needs to know about a won bid.
    void preload(AdPreloadListener* listener, const std::string& extra);
    /// Returns whether an ad is loaded that can be shown.
    virtual bool isReady() const;
    /// Returns whether the ad was loaded too long ago to be shown.
    virtual bool isExpired() const;
    /// Forgets the loaded ad. isReady() returns false until another one is loaded.
    virtual void releaseRes() { state_ = State::inited; }
    /// Does the same, and marks the unit as one whose pool has been reset.
    void setUnavailable();

    /// Returns when the latest load began, in seconds since 1970, and how many seconds ago that was.
    int64_t getRequestStartTime() const { return requestStart_; }
    int getRequestTime() const;

    // ---- Showing. The listener replaces the previous one, unless it is null. It is told if the ad has not
    // opened after 10 seconds.

    /// Returns whether the unit's ad was shown and has not closed yet. Banners never close.
    bool isShowing() const { return state_ == State::showing || state_ == State::rewarded; }
    virtual void show(AdIntersitialShowListener* listener);
    void showVideo(AdVideoShowListener* listener);
    /// These only have an effect on banners.
    virtual void showBanner(AdBannerShowListener* /*listener*/) {}
    /// These show and hide a banner that showBanner() has opened.
    virtual void visibleShow() {}
    virtual void visibleHide() {}

    /// Adds an entry about this unit to the flow log.
    void updateAdFlowState(AdFlowLogState state) const;

    // ---- Reports about the unit's ad, from the Java side or from whoever shows it. Each leaves a line in
    // the log.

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
    void sdkCallbackOnAdmobPaidEvent(float price);
    /// The ad could not be opened. Only the maker's own ads report this; an ad of a network just never opens.
    void sdkCallbackOnAdShowFailed(const std::string& message);
    void sdkCallbackOnAdClicked();
    void sdkCallbackOnAdClosed();
    void sdkCallbackOnAdVideoAdRewardGot();

    // ---- Other operations

    /// Returns what the unit does or has done last, such as "Loading" or "Closed".
    std::string getStateString() const;

    /// These load and show an ad for the previous listener, if there is one.
    virtual void preload() { preload(nullptr); }
    void show() { show(nullptr); }
    /// Shows a video for the previous listener, if there is one, and for these functions. `onReward` runs
    /// when the reward is earned, and `onClose` when the video closes or could not be opened. Each runs at
    /// most once, and not for a later ad. Both may be empty.
    void showVideo(Callback onReward, Callback onClose);
    /// These hide and show a banner like visibleHide() and visibleShow(), and note it in the flow log.
    virtual void pauseBanner() {}
    virtual void resumeBanner() {}

    /// These set a function for each ad that opens, is clicked, or has been closed. It replaces the previous
    /// one. For a video, the last one also runs when the reward is earned.
    void registOnAdShow(Callback callback) { onShow_ = std::move(callback); }
    void registOnAdClicked(Callback callback) { onClicked_ = std::move(callback); }
    void registOnAdClosed(Callback callback) { onClosed_ = std::move(callback); }

    // These add a function for every load: when the network begins to load, has an ad, has none or goes on by
    // itself, has taken 45 seconds, or has taken 10 after scheduleRequestDelayChecker(). A function whose
    // name is taken is not added.

    void registOnAdStartLoad(const std::string& name, const Callback& callback);
    void registOnAdLoaded(const std::string& name, const Callback& callback);
    void registOnAdLoadFailed(const std::string& name, const Callback& callback);
    void registOnRequestTimeout(const std::string& name, const Callback& callback);
    void registOnRequestDelayed(const std::string& name, const Callback& callback);

    // These remove the function with that name, if there is one.

    void unregistOnAdStartLoad(const std::string& name) { onStartLoad_.remove(name); }
    void unregistOnAdLoaded(const std::string& name) { onLoaded_.remove(name); }
    void unregistOnAdLoadFailed(const std::string& name) { onLoadFailed_.remove(name); }
    void unregistOnRequestTimeout(const std::string& name) { onRequestTimeout_.remove(name); }
    void unregistOnRequestDelayed(const std::string& name) { onRequestDelayed_.remove(name); }

    /// Tells the preload listener, too, if the current load is not over in 10 seconds.
    void scheduleRequestDelayChecker();
    void unscheduleRequestDelayChecker();
    /// These give the current load another 45 seconds, or as long as it takes.
    void scheduleRequestTimeoutChecker();
    void unscheduleRequestTimeoutChecker();

    // A native ad is drawn by the game, from what AdPlatformUtils::getNativeAdContent() tells. These pass on
    // to its network what happens to it.

    void nativeAdShow() const;
    void nativeAdClicked() const;
    void nativeAdClosed() const;
    /// The player wants to know why this ad is shown.
    void nativeAdChoiceClicked() const;
    /// Makes the current load count as failed, but tells nobody. An ad that comes later is still taken.
    void nativeAdRequestTimeout() { state_ = State::loadFailed; }

protected:
    /// What the unit does or has done last. An ad can be shown only in the state `loadSuccessed`.
    enum class State {
        inited,
        loading,
        loadingDelayed,
        loadSuccessed,
        loadFailed,
        showing,
        rewarded,  ///< the video is still on the screen
        closed,
        paused,  ///< this and the next one are states of banners
        hide,
        unavailable,
    };
    State getState() const { return state_; }
    void setState(State state) { state_ = state; }

    void startRequest(AdPreloadListener* listener);
    void setInterstitialListener(AdIntersitialShowListener* listener);
    /// Gives the ad 10 seconds to open.
    void awaitOpening();

private:
    void onRequestTimeout(float);
    void onRequestDelayed(float);
    void unscheduleCheckers();
    void showOnPlatform(Callback onReward = nullptr, Callback onClose = nullptr);
    void endOpening();
    void onNotOpened(float);

    AdType type_;
    std::string adKey_;
    std::string platform_;
    std::string placement_;  ///< of the ad that was shown last

    State state_ = State::inited;
    int64_t requestStart_ = 0;  ///< seconds since 1970
    int64_t loadTime_ = 0;      ///< seconds of the steady clock; 0 if no load has succeeded yet

    AdPreloadListener* preloadListener_ = nullptr;
    AdIntersitialShowListener* interstitialListener_ = nullptr;
    AdVideoShowListener* videoListener_ = nullptr;
    AdAdapterOnAdShowEvent showEvent_;

    // What the ad that was shown last has yet to run.
    Callback onReward_;
    Callback onClose_;

    Callback onShow_;
    Callback onClicked_;
    Callback onClosed_;
    NamedCallbacks onStartLoad_;
    NamedCallbacks onLoaded_;
    NamedCallbacks onLoadFailed_;
    NamedCallbacks onRequestTimeout_;
    NamedCallbacks onRequestDelayed_;
};

}  // namespace ad
