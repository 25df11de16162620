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
    /// The network has lost the loaded ad, or did not open it in time. This may be called more than once for
    /// the same ad. An ad that becomes too old is not reported; AdAdapter::isExpired() tells.
    virtual void onExpired(AdAdapter* /*unit*/) {}
    /// A bidder has finished loading the ad of its unit, successfully or not.
    virtual void onAdBidderPreloadFinish() {}
};

class AdIntersitialShowListener {
public:
    virtual ~AdIntersitialShowListener() = default;

    virtual void onIntersitialAdShown(AdAdapter* /*unit*/) {}
    /// The ad has not opened in 10 seconds, so the show has failed. It may still open.
    virtual void onIntersitialAdOverdue(AdAdapter* /*unit*/) {}
    /// The ad could not be opened.
    virtual void onIntersitialAdShowFailed(const std::string& /*message*/) {}
    virtual void onIntersitialAdClosed(AdAdapter* /*unit*/) {}
    virtual void onIntersitialAdClicked(AdAdapter* /*unit*/) {}
};

class AdVideoShowListener {
public:
    virtual ~AdVideoShowListener() = default;

    virtual void onVideoAdShown(AdAdapter* /*unit*/) {}
    /// The video has not opened in 10 seconds, so the show has failed. It may still open.
    virtual void onVideoAdOverdue(AdAdapter* /*unit*/) {}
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
