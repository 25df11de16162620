/*
 * Turns a settings array into a map from target to price method, then answers a price question
 * with the most specific target that has one.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdBoundPriceAction.h"

#include <optional>

#include "torvex_sdk/TorvexClass/config/SettingsNode.h"

namespace ad {

AdBoundPriceAction::AdBoundPriceAction(const SettingsNode& config) {
    const auto readTarget = [](const SettingsNode& target) -> std::optional<Target> {
        target.checkNames({"adId", "adType", "adShowType"});
        if (target.contains("adId"))
            return target.getString("adId");
        if (target.contains("adType"))
            return target.at("adType").lookUp(findAdType);
        return target.at("adShowType").lookUp(findAdShowType);
    };
    for (const SettingsNode& entry : config.elements()) {
        entry.require("target");
        const std::optional<Target> target = readTarget(entry.at("target"));
        std::shared_ptr<AdBoundPriceMethod> method = generateBoundPriceMethod(entry);
        // A later entry for the same target replaces an earlier one.
        if (target && method)
            methods_[*target] = std::move(method);
    }
}

float AdBoundPriceAction::getBoundPrice(AdShowType showType, AdType adType, const std::string& adKey) const {
    // The first target found decides, even if its bound is lower: with 0.5 for the unit and 3 for
    // its type, the result is 0.5.
    for (const Target& target : {Target(adKey), Target(adType), Target(showType)})
        if (const auto method = methods_.find(target); method != methods_.end())
            return method->second->getBoundPrice();
    return 0;
}

}  // namespace ad
