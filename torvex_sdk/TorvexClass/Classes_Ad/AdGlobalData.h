#pragma once

#include <cstdint>

#include "engine/schedule/Clock.h"

namespace ad {

/// Remembers when the player last saw an interstitial. Main thread only.
class AdGlobalData {
public:
    static AdGlobalData* getInstance() {
        static auto* const instance = new AdGlobalData();
        return instance;
    }

    /// Must be called when an interstitial opens and again when it closes.
    void updateLastInstersitialAdShowTime() { lastInterstitialMs_ = engine::wallMilliseconds(); }
    /// Returns the time of the last of those calls, in milliseconds since 1970, or 0 if this run had none or
    /// the device's clock was set back behind it.
    int64_t getLastInterstitialAdShowTime() const {
        return lastInterstitialMs_ <= engine::wallMilliseconds() ? lastInterstitialMs_ : 0;
    }

private:
    AdGlobalData() = default;

    int64_t lastInterstitialMs_ = 0;
};

}  // namespace ad
