#pragma once

#include <string>

/// The interface through which the SDK notifies the game. Its methods are called on the main thread, except
/// for the first.
class TorvexDelegate {
public:
    virtual ~TorvexDelegate() = default;

    /// Receives a text about house ads from the Java side, on a thread of the Java side.
    virtual void torvexInterstitialAdCallback(const std::string& text) = 0;
    /// These are called when one of the SDK's full-screen ads opens over the game, and when it closes.
    virtual void torvexInterstitialAdOpen() = 0;
    virtual void torvexInterstitialAdClose() = 0;
    virtual void bannerFirstShowCallback() {}
};
