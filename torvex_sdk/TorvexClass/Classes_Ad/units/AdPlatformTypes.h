#pragma once

#include <span>
#include <string>
#include <string_view>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"

namespace ad {

/// The types of a network's ad units, by their show type. AdType_Unknown means that it has no such ads.
struct AdPlatformTypes {
    std::string_view platform;  ///< the network's name in the ad configuration
    AdType banner;
    AdType interstitial;
    AdType video;
};

/// Returns the type that `table` has for the network's ads. Logs a message and returns AdType_Unknown if
/// there is none.
AdType typeForPlatform(std::span<const AdPlatformTypes> table, AdShowType showType,
                       const std::string& platform);

}  // namespace ad
