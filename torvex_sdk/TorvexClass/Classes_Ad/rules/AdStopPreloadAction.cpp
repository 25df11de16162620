#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdStopPreloadAction.h"

#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace ad {

AdStopPreloadAction::AdStopPreloadAction(const Json& config) {
    for (const Json& adId : jsonArray(config, "adId"))
        adIds_.insert(jsonString(adId));
    for (const Json& name : jsonArray(config, "adType"))
        if (const std::optional<AdType> type = findAdType(jsonString(name)))
            adTypes_.insert(*type);
    for (const Json& name : jsonArray(config, "adShowType"))
        if (const std::optional<AdShowType> type = findAdShowType(jsonString(name)))
            showTypes_.insert(*type);
}

bool AdStopPreloadAction::isStopPreload(AdShowType showType, AdType adType, const std::string& adId) const {
    return adIds_.contains(adId) || adTypes_.contains(adType) || showTypes_.contains(showType);
}

}  // namespace ad
