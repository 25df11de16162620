/*
 * Keeps one ad unit for each key and makes it when it is first asked for. A caller gives either a
 * show type and a pool name, which the table turns into an ad type, or the ad type itself. Both
 * ways end in getOrCreateBidderAdapter(), which stores the unit. makeUnit() picks the class by the
 * type, and registers the key with the side that serves the ads before the unit is constructed.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapterFactory.h"

#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapterBanner.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapterTorvex.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdPlatformTypes.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdPlatformUtils.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexAdController.h"

namespace ad {
namespace {

constexpr AdType none = AdType_Unknown;

// After the name come the types for banners, interstitials and videos. "smaato" has only a banner,
// so asking it for a video gives AdType_Unknown. The ads of "torvex" and "admob_open" count as
// interstitials.
constexpr AdPlatformTypes platforms[] = {
    {"torvex", none, AdType_Native_Torvex, none},
    {"admob", AdType_Banner_Admob, AdType_Interstitial_Admob, AdType_Video_Admob},
    {"admob_open", none, AdType_AppOpenAds_Admob, none},
    {"admob_bidding_bind", AdType_Banner_Admob_bidding_bind, AdType_Interstitial_Admob_bidding_bind,
     AdType_Video_Admob_bidding_bind},
    {"unity", none, AdType_Interstitial_Unity, AdType_Video_Unity},
    {"ironsource", none, AdType_Interstitial_IronSource, AdType_Video_IronSource},
    {"smaato", AdType_Banner_Smaato, none, none},
    {"pangle", AdType_Banner_Pangle, AdType_Interstitial_Pangle, AdType_Video_Pangle},
    {"fyber", AdType_Banner_Fyber, AdType_Interstitial_Fyber, AdType_Video_Fyber},
    {"verve", AdType_Banner_Verve, AdType_Interstitial_Verve, AdType_Video_Verve},
};

std::unique_ptr<AdAdapter> makeUnit(AdType type, const std::string& key, const std::string& platform) {
    // These ads are registered with TorvexAdController instead of the Java side, so this case
    // returns before init().
    if (type == AdType_Native_Torvex) {
        TorvexAdController::getInstance()->addAdInit(key, key);
        return std::make_unique<AdAdapterTorvex>(type, key, platform);
    }
    AdPlatformUtils::init(key, type);
    if (isAdTypeBannerAd(type))
        return std::make_unique<AdAdapterBanner>(type, key, platform);
    return std::make_unique<AdAdapter>(type, key, platform);
}

}  // namespace

AdAdapterFactory* AdAdapterFactory::getInstance() {
    static auto* const instance = new AdAdapterFactory();
    return instance;
}

AdType AdAdapterFactory::adTypeForPlatform(AdShowType showType, const std::string& platform) {
    return typeForPlatform(platforms, showType, platform);
}

AdAdapter* AdAdapterFactory::getAdapter(const std::string& key) const {
    const auto found = units_.find(key);
    return found != units_.end() ? found->second.get() : nullptr;
}

AdAdapter* AdAdapterFactory::getOrCreateAdapter(AdShowType showType, const std::string& key,
                                                const std::string& platform) {
    // An existing unit wins over the other arguments: a key first made for "admob" keeps that
    // platform even if "unity" is passed later.
    if (AdAdapter* const unit = getAdapter(key))
        return unit;
    return getOrCreateBidderAdapter(adTypeForPlatform(showType, platform), key, platform);
}

AdAdapter* AdAdapterFactory::getOrCreateBidderAdapter(AdType type, const std::string& key,
                                                      const std::string& platform) {
    // This adds an empty slot for a new key. A std::map does not move its elements, so the
    // reference would survive other insertions while the unit is made.
    std::unique_ptr<AdAdapter>& unit = units_[key];
    if (!unit)
        unit = makeUnit(type, key, platform);
    return unit.get();
}

}  // namespace ad
