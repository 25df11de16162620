#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdBoundPriceMethod.h"

class SettingsNode;

namespace ad {

class AdBiddingPool;

/// Allows only some units of an ad type: one for each of its levels, which is fixed or is the unit of the
/// bidding pool that fits the level's lowest price.
class AdBiddingPoolAction {
public:
    /// Reads an object with the levels of each ad type. Call update() before the first question.
    explicit AdBiddingPoolAction(const SettingsNode& config);

    /// Computes the lowest prices anew, and chooses the units from `pool`.
    void update(const AdBiddingPool& pool);

    /// Returns whether the type has levels, but none for this unit.
    bool isBanAdId(AdType type, const std::string& adId) const;
    /// Returns the lowest price of the unit's level, or 0 if it has none.
    float getBoundPrice(AdType type, const std::string& adId) const;

private:
    struct Level {
        int number = 0;
        std::shared_ptr<AdBoundPriceMethod> method;  ///< null for a lowest price of 0
        bool isFromPool = false;                     ///< update() chooses the unit
        std::string adId;
        float boundPrice = 0;  ///< as of the last update()
    };

    /// Returns the last level with this unit, or null.
    const Level* findLevel(AdType type, const std::string& adId) const;

    std::map<AdType, std::vector<Level>> levels_;
    /// Facebook's second and third unit in the pool. No unit of the level with the same number may cost less
    /// than these usually reach.
    std::map<int, std::string> references_;
};

}  // namespace ad
