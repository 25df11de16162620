#pragma once

#include <string>
#include <vector>

#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBiddable.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdPool.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/pages/AdCheckChain.h"

namespace ad {

/// A placement: a place in the game where ads of one show type may appear. Pages live until the process ends.
/// Main thread only.
class AdPage {
public:
    /// `pools` and `bidders` are those that serve this placement.
    AdPage(const AdCheckChain& checks, AdPools pools, std::vector<AdBidder*> bidders);

    /// Returns whether the placement may show ads to this player now.
    bool isCheckChainOK() const { return checks_.check(); }
    /// Returns the condition that keeps it from that, as AdCheckChain::findUnmet() does, or null.
    const std::string* findUnmetCondition() const { return checks_.findUnmet(); }
    /// Returns whether an ad could be shown now.
    bool isReady() const;
    /// Returns the best ad that is loaded, or an entry without a unit. A bidder goes before all pools, and
    /// the ad of a pool must be worth what the ad rules ask for.
    AdBiddable getMaxPriceBiddable() const;
    /// Returns whether the best ad comes from a bidder that is not refreshable. Such banners, too, appear
    /// outside of levels and are replaced like all others.
    bool isReadyToShowOnlyPlayWithinLevelAd() const;

private:
    AdCheckChain checks_;
    AdPools pools_;
    std::vector<AdBidder*> bidders_;
};

}  // namespace ad
