#pragma once

#include <memory>

class SettingsNode;

namespace ad {

/// Computes the lowest price, in dollars for a thousand shows, at which an ad is worth showing to this
/// player. Main thread only.
class AdBoundPriceMethod {
public:
    virtual ~AdBoundPriceMethod() = default;
    virtual float getBoundPrice() const = 0;
};

/// Makes the method that `config` describes. Its "type" is one of:
///   "ActiveDayFix": a price for each number of days on which the player was active
///   "first_max_ratio": a share of the best price among the first ads that the player saw
///   "active_day_ratio": a share, by active days, of the average price of today's first ads
/// Returns null for any other type.
std::shared_ptr<AdBoundPriceMethod> generateBoundPriceMethod(const SettingsNode& config);

}  // namespace ad
