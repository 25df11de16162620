#pragma once

#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapter.h"

class TorvexInterstitialAd;

namespace ad {

/// A unit that shows the maker's own ads for its other games. The SDK loads and shows them itself, without
/// the Java side. The unit's key is also the position that TorvexAdController knows.
class AdAdapterTorvex : public AdAdapter {
public:
    using AdAdapter::AdAdapter;

    using AdAdapter::preload;
    /// Tells the listener before it returns whether there is an ad.
    void preload(AdPreloadListener* listener) override;
    /// These ads are on the device, and do not expire.
    bool isExpired() const override { return false; }
    /// The ad appears a moment later. If there is none, the listener is told so at once.
    void show(AdIntersitialShowListener* listener) override;

    /// Returns whether there is an ad that could be loaded.
    bool isHasAd() const { return findAd() != nullptr; }

private:
    TorvexInterstitialAd* findAd() const;
};

}  // namespace ad
