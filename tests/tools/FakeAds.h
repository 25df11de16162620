#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"

/// Replaces the ad facade for its lifetime. The test decides whether a video is ready, and how and when an ad
/// ends.
class FakeAds : private ad::AdUtils, private ad::AdUtilsInterstitial, private ad::AdUtilsVideo {
public:
    FakeAds() {
        // The ads of the configuration would otherwise start in the background.
        disableAdSystem(false);
        replaceShared(this);
    }
    ~FakeAds() override { replaceShared(nullptr); }

    /// Ends the interstitials that have been held.
    void closeInterstitials() {
        AdUtilsInterstitial::openAd_.onEnded();
        for (const auto& callback : std::exchange(openInterstitials_, {}))
            callback({true, 0, ""});
    }

    /// The placement of each ad that was asked for, oldest first.
    std::vector<std::string> placements;
    /// While false, an interstitial closes at once.
    bool holdsInterstitials = false;
    /// While false, one that is held does not open.
    bool opensInterstitials = true;
    bool videoReady = false;
    /// The callbacks of the last video.
    std::function<void()> rewardVideo;
    std::function<void()> closeVideo;

private:
    using Callback = std::function<void(const ad::InterstitialShowResult&)>;

    ad::AdUtilsInterstitial* getInterstitialUtils() override { return this; }
    ad::AdUtilsVideo* getVideoUtils() override { return this; }

    void show(const std::string& placement, const Callback& callback) override {
        placements.push_back(placement);
        openInterstitials_.push_back(callback);
        AdUtilsInterstitial::openAd_.onAsked();
        if (opensInterstitials)
            AdUtilsInterstitial::openAd_.onOpened();
        if (!holdsInterstitials)
            closeInterstitials();
    }

    bool hasVideo(const std::string& /*placement*/) override { return videoReady; }
    void showVideo(const std::string& placement, const std::function<void()>& onReward,
                   const std::function<void()>& onClose) override {
        placements.push_back(placement);
        rewardVideo = onReward;
        closeVideo = onClose;
    }

    std::vector<Callback> openInterstitials_;
};
