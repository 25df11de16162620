#pragma once

namespace ad {

class AdAdapter;

/// One entry of an auction. Auctions are not implemented yet, so no entry has a price.
class AdBiddable {
public:
    /// `unit` is not owned, and is null for an empty entry.
    explicit AdBiddable(AdAdapter* unit) : unit_(unit) {}

    /// Returns the unit that would be shown, or null for an empty entry.
    AdAdapter* getAdAdapter() const { return unit_; }
    /// Returns the price in dollars for a thousand shows that the statistics count for this entry.
    float getStatisticPrice() const { return 0; }

private:
    AdAdapter* unit_;
};

}  // namespace ad
