/*
 * Picks the ad for a placement from its bidders and pools, and joins that choice with the
 * placement's conditions. Nothing is cached: each query collects and sorts the candidates again,
 * so the answer can change between two calls.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/pages/AdPage.h"

#include <utility>

#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdAuction.h"

namespace ad {

AdPage::AdPage(const AdCheckChain& checks, AdPools pools, std::vector<AdBidder*> bidders)
    : checks_(checks), pools_(std::move(pools)), bidders_(std::move(bidders)) {}

bool AdPage::isReadyToShowOnlyPlayWithinLevelAd() const {
    const AdBidder* const bidder = getMaxPriceBiddable().getBidder();
    return bidder && !bidder->isRefreshable();
}

bool AdPage::isReady() const {
    return isCheckChainOK() && getMaxPriceBiddable().getAdAdapter();
}

AdBiddable AdPage::getMaxPriceBiddable() const {
    std::vector<AdBiddable> entries;
    for (AdBidder* const bidder : bidders_) {
        if (bidder->isCanShow())
            entries.emplace_back(bidder);
    }
    if (!entries.empty()) {
        AdAuction::sortPrice(entries);
        // Pools are not even looked at here: a bidder at 2 beats a pool ad at 5.
        return entries.front();
    }

    entries = AdAuction::poolsToBiddables(pools_, true);
    if (entries.empty())
        return {};
    AdAuction::sortPrice(entries);
    const AdBiddable& best = entries.front();
    // A price equal to the bound is enough.
    return best.getRealPrice() >= best.getBoundPrice() ? best : AdBiddable();
}

}  // namespace ad
