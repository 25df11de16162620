#pragma once

#include <map>
#include <string>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"

namespace ad {

/// What the ad configuration says about an ad unit.
struct AdIdInfo {
    std::string adKey;
    AdShowType showType = AdShowType::unknown;
    AdType type = AdType_Unknown;
    std::string platform;  ///< the name of its pool or bidder
    int priority = 0;      ///< its place in the pool
};

/// The record of each ad unit. The units' values are not implemented yet.
class AdWorthStatistic {
public:
    static AdWorthStatistic* getInstance() {
        static auto* const instance = new AdWorthStatistic();
        return instance;
    }

    /// Registers a unit, and replaces an earlier one with the same key.
    void insertValueToMap(const AdIdInfo& info) { units_[info.adKey] = info; }
    /// Returns the place of the unit in its pool, or -1 if the key is unknown.
    int getPriority(const std::string& adKey) const {
        const auto found = units_.find(adKey);
        return found != units_.end() ? found->second.priority : -1;
    }

private:
    AdWorthStatistic() = default;

    std::map<std::string, AdIdInfo> units_;
};

}  // namespace ad
