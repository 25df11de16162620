#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdListeners.h"

/// Notes what ad units tell their listeners, in a few words each. Declare it before the SteppedEngine, whose
/// last frame may still bring it a report.
class RecordingAdListener : public ad::AdPreloadListener,
                            public ad::AdIntersitialShowListener,
                            public ad::AdVideoShowListener,
                            public ad::AdBannerShowListener {
public:
    /// Returns what was told since the last call.
    std::vector<std::string> take() { return std::exchange(heard_, {}); }

    /// Runs after each of them was noted. `unit` is null if none was named.
    std::function<void(const std::string& event, ad::AdAdapter* unit)> onEvent;

private:
    void onLoadSuccess(ad::AdAdapter* unit) override { note("loaded", unit); }
    void onLoadFail(ad::AdAdapter* unit) override { note("failed", unit); }
    void onLoadTimeout(ad::AdAdapter* unit) override { note("timed out", unit); }
    void onLoadDelay(ad::AdAdapter* unit) override { note("delayed", unit); }
    void onExpired(ad::AdAdapter* unit) override { note("expired", unit); }
    void onAdBidderPreloadFinish() override { note("bidder finished", nullptr); }
    void onIntersitialAdShown(ad::AdAdapter* unit) override { note("shown", unit); }
    void onIntersitialAdShowFailed(const std::string& message) override { note(message, nullptr); }
    void onIntersitialAdClosed(ad::AdAdapter* unit) override { note("closed", unit); }
    void onIntersitialAdClicked(ad::AdAdapter* unit) override { note("clicked", unit); }
    void onVideoAdShown(ad::AdAdapter* unit) override { note("video shown", unit); }
    void onVideoAdRewardGot(ad::AdAdapter* unit) override { note("reward", unit); }
    void onVideoAdClosed(ad::AdAdapter* unit) override { note("video closed", unit); }
    void onVideoAdClicked(ad::AdAdapter* unit) override { note("video clicked", unit); }
    void onBannerAdShown(ad::AdAdapter* unit) override { note("banner shown", unit); }

    void note(const std::string& event, ad::AdAdapter* unit) {
        heard_.push_back(event);
        if (onEvent)
            onEvent(event, unit);
    }

    std::vector<std::string> heard_;
};
