#pragma once

#include <map>
#include <string>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"

class SettingsNode;

namespace ad {

/// The ad units that a bidding network has for different prices.
class AdBiddingPool {
public:
    AdBiddingPool() = default;
    /// Reads an array of ad types, each with its units and their prices.
    explicit AdBiddingPool(const SettingsNode& config);

    /// Returns the most expensive unit of the type that costs no more than `price`, or "" if there is none.
    std::string getAdId(AdType type, float price) const;
    /// Returns the type's unit at the position `level`, counted from 0 for the cheapest, or "" if there is
    /// none.
    std::string getAdIdByLevel(AdType type, int level) const;

private:
    using AdIdsByPrice = std::map<float, std::string>;

    std::map<AdType, AdIdsByPrice> units_;
};

}  // namespace ad
