/*
 * Holds the levels configured for each ad type, each with a unit and a bound price, and answers
 * questions about a unit by finding its level. The constructor reads the configuration, and
 * update() then works out the prices and picks the units from the pool. It must run before the
 * queries, and again when the pool or the prices change.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdBiddingPoolAction.h"

#include <algorithm>

#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdBiddingPool.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"
#include "torvex_sdk/TorvexClass/config/SettingsNode.h"

namespace ad {
namespace {

/// Returns whether a level with this "adid_type" has a unit of the bidding pool rather than a fixed one.
std::optional<bool> findIsFromPool(std::string_view source) {
    if (source == "biddingpool")
        return true;
    return source == "fixed" ? std::optional(false) : std::nullopt;
}

}  // namespace

AdBiddingPoolAction::AdBiddingPoolAction(const SettingsNode& config) {
    for (const auto& levels : jsonObject(config.json())) {
        const std::optional<AdType> type = findAdType(levels.first);
        if (!type) {
            config.logUnknown(levels.first);
            continue;
        }
        for (const SettingsNode& level : config.at(levels.first).elements()) {
            const std::optional<bool> isFromPool = level.at("adid_type").lookUp(findIsFromPool);
            const std::string adId = level.getString("adid");
            // A level from the pool has no ID until update() picks one. An unknown "adid_type"
            // makes a level that is not from the pool and drops its "adid".
            levels_[*type].push_back({.number = level.getInt("level"),
                                      .method = generateBoundPriceMethod(level.at("bound")),
                                      .isFromPool = isFromPool == true,
                                      .adId = isFromPool == false ? adId : std::string()});
            level.checkNames();
        }
    }
}

void AdBiddingPoolAction::update(const AdBiddingPool& pool) {
    for (auto& [type, levels] : levels_)
        for (Level& level : levels) {
            // The price must be renewed first, since it is the limit by which the pool unit is
            // picked.
            level.boundPrice = level.method ? level.method->getBoundPrice() : 0;
            if (level.isFromPool)
                level.adId = pool.getAdId(type, level.boundPrice);
        }
    // Positions in the pool count from 0, so numbers 2 and 3 stand for the second and third
    // cheapest units.
    for (const int number : {2, 3})
        references_[number] = pool.getAdIdByLevel(AdType_Interstitial_Facebook_Bid, number - 1);
}

// A type without configured levels bans nothing. A type with levels bans each unit that none of
// them holds.
bool AdBiddingPoolAction::isBanAdId(AdType type, const std::string& adId) const {
    return levels_.contains(type) && !findLevel(type, adId);
}

float AdBiddingPoolAction::getBoundPrice(AdType type, const std::string& adId) const {
    const Level* const level = findLevel(type, adId);
    if (!level)
        return 0;
    const auto reference = references_.find(level->number);
    if (reference == references_.end())
        return level->boundPrice;
    // For levels 2 and 3 of any type, the reference unit's price is a lower limit: a bound of 1.5
    // and a reference of 2 give 2.
    return std::max(level->boundPrice, AdWorthUtils::getInstance()->getBidderDefaultEcpm(reference->second));
}

const AdBiddingPoolAction::Level* AdBiddingPoolAction::findLevel(AdType type, const std::string& adId) const {
    const auto levels = levels_.find(type);
    if (levels == levels_.end())
        return nullptr;
    const auto matches = [&adId](const Level& level) { return level.adId == adId; };
    // Levels can share a unit: with pool prices 1 and 5, bounds of 2 and 4 both pick the unit at
    // 1. The search runs backwards, so the level configured last counts.
    const auto found = std::find_if(levels->second.rbegin(), levels->second.rend(), matches);
    return found == levels->second.rend() ? nullptr : &*found;
}

}  // namespace ad
