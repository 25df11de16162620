#pragma once

#include <string>

namespace ad {

class AdAdapter;

// Whoever loads or shows an ad unit learns through these what becomes of it. A unit does not own its
// listeners, which live until the process ends. All are called on the main thread.

class AdPreloadListener {
public:
    virtual ~AdPreloadListener() = default;

    /// Each load of a unit ends with one of these three. After a time-out, a success or failure may still
    /// follow.
    virtual void onLoadSuccess(AdAdapter* /*unit*/) {}
    virtual void onLoadFail(AdAdapter* /*unit*/) {}
    virtual void onLoadTimeout(AdAdapter* /*unit*/) {}
    /// The load takes long. This is called only after AdAdapter::scheduleRequestDelayChecker().
    virtual void onLoadDelay(AdAdapter* /*unit*/) {}
    /// The loaded ad can no longer be shown, mostly because it is too old. This may be called more than once
    /// for the same ad.
    virtual void onExpired(AdAdapter* /*unit*/) {}
    /// A bidder has finished loading the ad of its unit, successfully or not.
    virtual void onAdBidderPreloadFinish() {}
};

class AdIntersitialShowListener {
public:
    virtual ~AdIntersitialShowListener() = default;

    virtual void onIntersitialAdShown(AdAdapter* /*unit*/) {}
    virtual void onIntersitialAdShowFailed(const std::string& /*message*/) {}
    virtual void onIntersitialAdClosed(AdAdapter* /*unit*/) {}
    virtual void onIntersitialAdClicked(AdAdapter* /*unit*/) {}
};

class AdVideoShowListener {
public:
    virtual ~AdVideoShowListener() = default;

    virtual void onVideoAdShown(AdAdapter* /*unit*/) {}
    /// The player has earned the reward. The video is still open.
    virtual void onVideoAdRewardGot(AdAdapter* /*unit*/) {}
    virtual void onVideoAdClosed(AdAdapter* /*unit*/) {}
    virtual void onVideoAdClicked(AdAdapter* /*unit*/) {}
};

class AdBannerShowListener {
public:
    virtual ~AdBannerShowListener() = default;

    virtual void onBannerAdShown(AdAdapter* /*unit*/) {}
};

}  // namespace ad
