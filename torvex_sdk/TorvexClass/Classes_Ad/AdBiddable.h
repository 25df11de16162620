#pragma once

namespace ad {

class AdAdapter;

/// One entry of an auction. Auctions are not implemented yet.
class AdBiddable {
public:
    virtual ~AdBiddable() = default;

    /// Returns the unit that would be shown, or null for an empty entry.
    virtual AdAdapter* getAdAdapter() const { return nullptr; }
    /// Returns the price in thousandths of a dollar that the statistics count for this entry.
    virtual float getStatisticPrice() const { return 0; }
};

}  // namespace ad
