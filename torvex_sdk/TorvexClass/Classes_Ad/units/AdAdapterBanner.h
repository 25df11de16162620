#pragma once

#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapter.h"

namespace ad {

/// A banner. The next ad may be loaded while the banner stands on the screen, and then waits for the next
/// call of showBanner().
class AdAdapterBanner : public AdAdapter {
public:
    using AdAdapter::AdAdapter;

    using AdAdapter::preload;
    /// Loads the next banner for the previous listener, if there is one, for as long as it takes.
    void preload() override;
    bool isReady() const override;
    void releaseRes() override;

    void showBanner(AdBannerShowListener* listener) override;
    void visibleShow() override;
    void visibleHide() override;
    void pauseBanner() override;
    void resumeBanner() override;

    void sdkCallbackOnAdLoaded() override;
    void sdkCallbackOnAdLoadError(bool flag, const std::string& message) override;
    void sdkCallbackChangeLoadedState2Failed() override;
    void sdkCallbackOnAdShow() override;

private:
    AdBannerShowListener* bannerListener_ = nullptr;
    /// Unlike the base's own state, this is not affected by reports about the banner on the screen.
    bool adWaits_ = false;
};

}  // namespace ad
