/*
 * Makes a bidder the first time its key is asked for, and hands out the same object from then on.
 * A new bidder wraps an ad unit from AdAdapterFactory, whose ad type is looked up by network and
 * show type. Networks with a server bidder class are also registered with AdServerBidPreloader,
 * while the others get a plain AdBidder. For a key that already has a bidder, the show type and
 * the network name are ignored.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBidderFactory.h"

#include <utility>

#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/AdServerBidAmazon.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/AdServerBidFacebook.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/AdServerBidGoogle.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/AdServerBidPreloader.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapterFactory.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdPlatformTypes.h"

namespace ad {
namespace {

// Amazon has no type for video bids, so AdType_Unknown fills its last column.
constexpr AdPlatformTypes platforms[] = {
    {"facebook", AdType_Banner_Facebook_Bid, AdType_Interstitial_Facebook_Bid, AdType_Video_Facebook_Bid},
    {"pangle", AdType_Banner_Pangle_Bid, AdType_Interstitial_Pangle_Bid, AdType_Video_Pangle_Bid},
    {"admob", AdType_Banner_Admob_Bid, AdType_Interstitial_Admob_Bid, AdType_Video_Admob_Bid},
    {"inmobi", AdType_Banner_Inmobi_Bid, AdType_Interstitial_Inmobi_Bid, AdType_Video_Inmobi_Bid},
    {"bigo", AdType_Banner_Bigo_Bid, AdType_Interstitial_Bigo_Bid, AdType_Video_Bigo_Bid},
    {"chartboost", AdType_Banner_Chartboost_Bid, AdType_Interstitial_Chartboost_Bid,
     AdType_Video_Chartboost_Bid},
    {"amazon", AdType_Banner_Amazon_Bid, AdType_Interstitial_Amazon_Bid, AdType_Unknown},
    {"applovin", AdType_Banner_Applovin_Bid, AdType_Interstitial_Applovin_Bid, AdType_Video_Applovin_Bid},
};

/// Makes the bidder of a network that takes part in the bidding on the server. Returns null for any other
/// network.
std::unique_ptr<AdServerBidder> makeServerBidder(const std::string& platform, AdAdapter* unit) {
    // The names are compared exactly, so a network spelled "Facebook" would get a plain AdBidder.
    if (platform == "admob")
        return std::make_unique<AdServerBidGoogle>(unit);
    if (platform == "facebook")
        return std::make_unique<AdServerBidFacebook>(unit);
    if (platform == "amazon")
        return std::make_unique<AdServerBidAmazon>(unit);
    return nullptr;
}

}  // namespace

AdBidderFactory* AdBidderFactory::getInstance() {
    // The factory is never deleted, so no bidder is destroyed while the process exits and raw
    // pointers to them stay valid.
    static auto* const instance = new AdBidderFactory();
    return instance;
}

AdType AdBidderFactory::adTypeForPlatform(AdShowType showType, const std::string& platform) {
    return typeForPlatform(platforms, showType, platform);
}

AdBidder* AdBidderFactory::getBidder(const std::string& key) const {
    // A lookup with find() adds no empty entry for an unknown key.
    const auto found = bidders_.find(key);
    return found != bidders_.end() ? found->second.get() : nullptr;
}

AdBidder* AdBidderFactory::getOrCreateAdapter(AdShowType showType, const std::string& platform,
                                              const std::string& key) {
    // This adds an empty slot for a new key. The reference stays valid whatever else is inserted,
    // because a std::map does not move its entries.
    std::unique_ptr<AdBidder>& bidder = bidders_[key];
    if (bidder)
        return bidder.get();
    AdAdapter* const unit = AdAdapterFactory::getInstance()->getOrCreateBidderAdapter(
        adTypeForPlatform(showType, platform), key, platform);
    if (auto serverBidder = makeServerBidder(platform, unit)) {
        // The move below passes on ownership but leaves the object where it is, so the pointer
        // registered here stays valid.
        AdServerBidPreloader::getInstance()->addAdServerBidder(serverBidder.get());
        bidder = std::move(serverBidder);
    } else {
        bidder = std::make_unique<AdBidder>(unit);
    }
    return bidder.get();
}

}  // namespace ad
