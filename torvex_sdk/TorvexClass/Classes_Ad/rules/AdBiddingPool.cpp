/*
 * Keeps the unit IDs of each ad type sorted by price, and finds one by a price limit or by its
 * rank.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdBiddingPool.h"

#include <iterator>

#include "torvex_sdk/TorvexClass/config/SettingsNode.h"

namespace ad {

AdBiddingPool::AdBiddingPool(const SettingsNode& config) {
    for (const SettingsNode& entry : config.elements()) {
        const std::optional<AdType> type = entry.at("adType").lookUp(findAdType);
        entry.checkNames({"pool"});
        if (!type)
            continue;
        // The price is the key, so of two units with the same price the one read later stays.
        for (const auto& [adId, price] : jsonObject(entry.json(), "pool"))
            units_[*type][static_cast<float>(jsonDouble(price))] = adId;
    }
}

std::string AdBiddingPool::getAdId(AdType type, float price) const {
    const auto units = units_.find(type);
    if (units == units_.end())
        return {};
    // With units at 1, 3 and 5, a price of 4 finds 5 as the first dearer one and so returns the
    // unit at 3. A price of 0.5 gives "".
    const auto dearer = units->second.upper_bound(price);
    return dearer == units->second.begin() ? std::string() : std::prev(dearer)->second;
}

std::string AdBiddingPool::getAdIdByLevel(AdType type, int level) const {
    const auto units = units_.find(type);
    // `level` must be 0 or more. With three units, 2 gives the dearest and 3 gives "".
    if (units == units_.end() || level >= static_cast<int>(units->second.size()))
        return {};
    return std::next(units->second.begin(), level)->second;
}

}  // namespace ad
