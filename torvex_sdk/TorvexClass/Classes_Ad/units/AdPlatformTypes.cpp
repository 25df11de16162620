#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdPlatformTypes.h"

#include <algorithm>

#include "engine/base/Log.h"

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
        engine::log("Ads: The platform \"%s\" has no ads of the type \"%s\".", platform.c_str(),
                    getAdshowTypeString(showType).c_str());
    return type;
}

}  // namespace ad
