#pragma once

#include <cstdint>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"

class SettingsNode;

namespace ad {

/// Keeps ads from being shown: all of them, or interstitials for some time after the last one.
class AdPauseShowAction {
public:
    explicit AdPauseShowAction(const SettingsNode& config);

    bool isShowPaused(AdShowType showType) const;

private:
    bool pausesAll_ = false;
    int64_t pauseAfterInterstitialMs_ = 0;
};

}  // namespace ad
