#pragma once

#include <string>
#include <vector>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBiddable.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdPool.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdListeners.h"

namespace ad {

/// Compares everything that could serve the next ad of a show type: the units that have an ad, and the
/// bidders that have a price. If a bidder wins, it loads its ad. Main thread only.
class AdAuction : public AdPreloadListener {
public:
    AdAuction(AdShowType showType, const AdPools& pools, const AdBidders& bidders);

    /// Returns the auction of the show type's preloader, or null if it has none.
    static AdAuction* shared(AdShowType showType);

    /// Runs an auction. Does nothing while the winner of the last one is still loading.
    void doAuction();
    /// Must be called when all pools have finished loading.
    void onAdPoolPreloadFinish() const;

    struct LoadedAd {
        float price = 0;
        std::string platform;
    };
    /// Returns the highest price among the units that have an ad and the bidders that have a price, and its
    /// network.
    LoadedAd getCurrentMaxLoadedAdPrice() const;
    /// Returns the highest price among the units of one network that have an ad and its bidders that have a
    /// price or, since they have won, an ad. Returns 0 if there are none.
    float getCurrentMaxReadyPriceWithPlatform(const std::string& platform) const;
    /// Returns the type and priority of each unit whose ad can be shown, such as "100_2".
    std::vector<std::string> getCurrentLoadedAdInfo() const;

    /// Returns the step of a fixed ladder of prices that is nearest to `price`.
    static float getStatisticPrice(float price);
    /// Returns what could take part in an auction now, in the order of the keys.
    std::vector<AdBiddable> getBeReadyBiddableVector() const;
    /// Returns the units of the pools, or only those that have an ad.
    static std::vector<AdBiddable> poolsToBiddables(const AdPools& pools, bool readyOnly);
    /// Sorts by the auction price, highest first. Entries with the same price keep their order.
    static void sortPrice(std::vector<AdBiddable>& entries);

private:
    bool decide(const std::vector<AdBiddable>& entries);
    void onAdBidderPreloadFinish() override;

    const AdShowType showType_;
    std::vector<AdBiddable> entries_;  ///< all bidders and units of the show type, in the order of their keys
    bool running_ = false;             ///< the winner of an auction is loading
};

}  // namespace ad
