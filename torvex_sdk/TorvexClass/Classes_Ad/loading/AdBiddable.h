#pragma once

#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBidder.h"

namespace ad {

/// What could be shown next: the ad of a bidder, or that of a unit from an ad pool. It is a plain value, and
/// owns neither. Prices are in dollars for a thousand shows; a unit from a pool has only one, which comes
/// from the tables of ad values.
class AdBiddable {
public:
    /// Stands for no ad. Such an entry has no unit, and only getAdAdapter(), getRealPrice() and the other
    /// prices may be asked for, which are 0.
    AdBiddable() = default;
    explicit AdBiddable(AdAdapter* unit) : unit_(unit) {}
    explicit AdBiddable(AdBidder* bidder) : unit_(bidder->getAdAdapter()), bidder_(bidder) {}

    /// Returns the unit that would be shown, or null if there is none.
    AdAdapter* getAdAdapter() const { return unit_; }
    /// Returns null for a unit from a pool.
    AdBidder* getBidder() const { return bidder_; }

    /// Returns whether the entry can take part in an auction: the bidder has a price, or the unit an ad.
    bool isCanAuction() const;
    /// Returns whether an ad is loaded that can be shown.
    bool isCanShow() const;

    /// Returns the price by which auctions sort their entries.
    float getAuctionPrice() const;
    /// Returns the price that the network pays.
    float getRealPrice() const;
    /// Returns the price that the statistics count.
    float getStatisticPrice() const;
    /// Returns the latest price, even if it was too low for an auction.
    float getLastPrice() const;
    /// Returns the lowest price at which the ad rules let this unit be shown. There must be a unit.
    float getBoundPrice() const;

private:
    float getEcpm() const;

    AdAdapter* unit_ = nullptr;
    AdBidder* bidder_ = nullptr;
};

}  // namespace ad
