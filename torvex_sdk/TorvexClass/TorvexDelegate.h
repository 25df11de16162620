#pragma once

#include <string>

/// What the SDK tells the game, on the main thread.
class TorvexDelegate {
public:
    virtual ~TorvexDelegate() = default;

    virtual void torvexInterstitialAdCallback(const std::string& text) = 0;
    /// A full-screen ad of the SDK covers the game, or has gone.
    virtual void torvexInterstitialAdOpen() = 0;
    virtual void torvexInterstitialAdClose() = 0;
    virtual void bannerFirstShowCallback() {}
};
