#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdListeners.h"

/// Notes what ad units tell their listeners, in a few words each.
class RecordingAdListener : public ad::AdPreloadListener,
                            public ad::AdIntersitialShowListener,
                            public ad::AdVideoShowListener,
                            public ad::AdBannerShowListener {
public:
    /// Returns what was told since the last call.
    std::vector<std::string> take() { return std::exchange(heard_, {}); }

    /// Runs when a load has ended, after it was noted.
    std::function<void(ad::AdAdapter*)> onLoadEnd;

private:
    void onLoadSuccess(ad::AdAdapter* unit) override { endLoad("loaded", unit); }
    void onLoadFail(ad::AdAdapter* unit) override { endLoad("failed", unit); }
    void onLoadTimeout(ad::AdAdapter* unit) override { endLoad("timed out", unit); }
    void onExpired(ad::AdAdapter*) override { heard_.emplace_back("expired"); }
    void onIntersitialAdShown(ad::AdAdapter*) override { heard_.emplace_back("shown"); }
    void onIntersitialAdShowFailed(const std::string& message) override { heard_.push_back(message); }
    void onIntersitialAdClosed(ad::AdAdapter*) override { heard_.emplace_back("closed"); }
    void onIntersitialAdClicked(ad::AdAdapter*) override { heard_.emplace_back("clicked"); }
    void onVideoAdShown(ad::AdAdapter*) override { heard_.emplace_back("video shown"); }
    void onVideoAdRewardGot(ad::AdAdapter*) override { heard_.emplace_back("reward"); }
    void onVideoAdClosed(ad::AdAdapter*) override { heard_.emplace_back("video closed"); }
    void onVideoAdClicked(ad::AdAdapter*) override { heard_.emplace_back("video clicked"); }
    void onBannerAdShown(ad::AdAdapter*) override { heard_.emplace_back("banner shown"); }

    void endLoad(const std::string& end, ad::AdAdapter* unit) {
        heard_.push_back(end);
        if (onLoadEnd)
            onLoadEnd(unit);
    }

    std::vector<std::string> heard_;
};
