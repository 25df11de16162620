#pragma once

#include "torvex_sdk/TorvexClass/Classes_Ad/pages/AdUtilsBanner.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/pages/AdUtilsInterstitial.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/pages/AdUtilsVideo.h"

namespace ad {

// The front ends that AdUtils hands out while ads are switched off. They answer at once, and show nothing.

class AdUtilsInterstitialDisabledProxy : public AdUtilsInterstitial {
public:
    void show(const std::string& placement,
              const std::function<void(const InterstitialShowResult&)>& callback) override;
};

class AdUtilsVideoDisabledProxy : public AdUtilsVideo {
public:
    bool hasVideo(const std::string& /*placement*/) override { return false; }
    void showVideo(const std::string& placement, const std::function<void()>& onReward,
                   const std::function<void()>& onClose) override;
};

class AdUtilsBannerDisabledProxy : public AdUtilsBanner {
public:
    bool isBannerVisible() const override { return false; }
};

}  // namespace ad
