#pragma once

#include <string>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"

namespace ad {

/// Knows what an ad is worth in the player's country. It is not implemented yet: there are no prices, and the
/// country stays unknown.
class AdWorthUtils {
public:
    static AdWorthUtils* getInstance() {
        static auto* const instance = new AdWorthUtils();
        return instance;
    }

    /// Requests the prices of the player's country from the server.
    void readEcpmFromServer() {}
    /// Looks for the country. Its answer may arrive later.
    void _readCountry() {}
    /// Returns the two-letter code, or "" while the country is unknown.
    const std::string& getCountry() const { return country_; }
    /// Returns the price at which the unit's ads are counted, or 0 if that is unknown.
    float getEcpmForAdKey(const std::string& /*adKey*/) const { return 0; }
    /// Returns the price that a bidder's ads usually reach, or 0 if that is unknown.
    float getBidderDefaultEcpm(const std::string& /*adKey*/) const { return 0; }

    /// Record that an ad was shown, at the price that getEcpmForAdKey() returns or at that which was paid.
    void hasDisplayPlacement(const std::string& /*adKey*/, AdType /*type*/) {}
    void hasDisplayPlacementWithPrice(const std::string& /*adKey*/, AdType /*type*/, float /*price*/) {}

private:
    AdWorthUtils() = default;

    std::string country_;
};

}  // namespace ad
