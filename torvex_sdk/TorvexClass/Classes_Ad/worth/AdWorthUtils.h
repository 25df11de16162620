#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <string>
#include <utility>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdRule.h"

namespace ad {

/// Knows what an ad is worth in the player's country. It is not implemented yet: the country stays unknown,
/// and there are only the prices that were set.
class AdWorthUtils {
public:
    static AdWorthUtils* getInstance() {
        static auto* const instance = new AdWorthUtils();
        return instance;
    }

    /// Reads the tables of values again. Must be called when another ad configuration was chosen.
    void refreshOnAdStrategyChanged() {}
    /// Requests the prices of the player's country from the server.
    void readEcpmFromServer() {}
    /// Looks for the country. Its answer may arrive later.
    void _readCountry() {}
    /// Returns the two-letter code, or "" while the country is unknown.
    const std::string& getCountry() const { return country_; }
    /// Calls `callback` with the code once the country is known, which may be at once or never.
    void getCountry(const std::function<void(const std::string&)>& callback) {
        countryCallback_ = callback;
        if (!country_.empty())
            _onCountryReallyChanged(country_);
    }
    /// Takes over the country that was found.
    void _onCountryReallyChanged(const std::string& country) {
        country_ = country;
        if (const auto callback = std::exchange(countryCallback_, nullptr))
            callback(country);
    }
    /// Returns the price at which the unit's ads are counted, or 0 if that is unknown.
    float getEcpmForAdKey(const std::string& adKey) const {
        const auto found = ecpms_.find(adKey);
        return found != ecpms_.end() ? found->second : 0;
    }
    void setEcpmForAdKey(const std::string& adKey, float ecpm) { ecpms_[adKey] = ecpm; }
    /// Returns the price that a bidder's ads usually reach, or 0 if that is unknown.
    float getBidderDefaultEcpm(const std::string& /*adKey*/) const { return 0; }
    /// Returns the lowest price at which a bidder of Facebook may win.
    float getFacebookBoundPrice(AdType type, AdShowType showType, const std::string& adKey) const {
        return std::max(getBidderDefaultEcpm(adKey),
                        AdRule::getInstance()->getBoundPrice(showType, type, adKey));
    }

    /// Returns the price that Amazon means by this text, or -1 if that is unknown.
    float getAmazonPrice(const std::string& /*encryptedCpm*/) const { return -1; }

    /// Record that an ad was shown, at the price that getEcpmForAdKey() returns or at that which was paid.
    void hasDisplayPlacement(const std::string& /*adKey*/, AdType /*type*/) {}
    void hasDisplayPlacementWithPrice(const std::string& /*adKey*/, AdType /*type*/, float /*price*/) {}

private:
    AdWorthUtils() = default;

    std::string country_;
    std::function<void(const std::string&)> countryCallback_;
    std::map<std::string, float> ecpms_;
};

}  // namespace ad
