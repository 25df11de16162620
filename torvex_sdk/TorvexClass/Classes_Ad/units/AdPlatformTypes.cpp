#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdPlatformTypes.h"

#include <algorithm>

#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace ad {
namespace {

AdType typeOf(const AdPlatformTypes& types, AdShowType showType) {
    switch (showType) {
        case AdShowType::banner:
            return types.banner;
        case AdShowType::interstitial:
            return types.interstitial;
        case AdShowType::video:
            return types.video;
        default:
            return AdType_Unknown;
    }
}

}  // namespace

AdType typeForPlatform(std::span<const AdPlatformTypes> table, AdShowType showType,
                       const std::string& platform) {
    const auto found = std::find_if(table.begin(), table.end(),
                                    [&](const AdPlatformTypes& types) { return types.platform == platform; });
    const AdType type = found != table.end() ? typeOf(*found, showType) : AdType_Unknown;
    if (type == AdType_Unknown)
        torvex::logErrorOnce("Ads: The platform \"{}\" has no ads of the type \"{}\".", platform,
                             getAdshowTypeString(showType));
    return type;
}

}  // namespace ad
