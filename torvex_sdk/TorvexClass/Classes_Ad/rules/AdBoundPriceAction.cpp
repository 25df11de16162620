#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdBoundPriceAction.h"

#include <optional>

#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace ad {

AdBoundPriceAction::AdBoundPriceAction(const Json& config) {
    const auto readTarget = [](const Json& target) -> std::optional<Target> {
        if (target.contains("adId"))
            return jsonString(target, "adId");
        if (target.contains("adType"))
            return findAdType(jsonString(target, "adType"));
        return findAdShowType(jsonString(target, "adShowType"));
    };
    for (const Json& entry : jsonArray(config)) {
        const std::optional<Target> target = readTarget(jsonAt(entry, "target"));
        std::shared_ptr<AdBoundPriceMethod> method = generateBoundPriceMethod(entry);
        if (target && method)
            methods_[*target] = std::move(method);
    }
}

float AdBoundPriceAction::getBoundPrice(AdShowType showType, AdType adType, const std::string& adKey) const {
    for (const Target& target : {Target(adKey), Target(adType), Target(showType)})
        if (const auto method = methods_.find(target); method != methods_.end())
            return method->second->getBoundPrice();
    return 0;
}

}  // namespace ad
