/*
 * Collects banned units, ad types and show types in three sets and bans whatever is in at least
 * one of them.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdStopPreloadAction.h"

#include "torvex_sdk/TorvexClass/config/SettingsNode.h"

namespace ad {

AdStopPreloadAction::AdStopPreloadAction(const SettingsNode& config) {
    for (const SettingsNode& adId : config.at("adId").elements())
        adIds_.insert(jsonString(adId.json()));
    // A name that findAdType() does not know is left out, and the rest of the list still applies.
    for (const SettingsNode& name : config.at("adType").elements())
        if (const std::optional<AdType> type = name.lookUp(findAdType))
            adTypes_.insert(*type);
    for (const SettingsNode& name : config.at("adShowType").elements())
        if (const std::optional<AdShowType> type = name.lookUp(findAdShowType))
            showTypes_.insert(*type);
    config.checkNames();
}

bool AdStopPreloadAction::isStopPreload(AdShowType showType, AdType adType, const std::string& adId) const {
    return adIds_.contains(adId) || adTypes_.contains(adType) || showTypes_.contains(showType);
}

}  // namespace ad
