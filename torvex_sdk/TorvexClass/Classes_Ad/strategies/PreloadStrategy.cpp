/*
 * Turns a strategy name into an object for one pool, and logs an error where the name is unknown
 * or a dynamic pool has to fall back to the static order.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/PreloadStrategy.h"

#include "torvex_sdk/TorvexClass/Classes_Ad/StrategyConfigUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/PreloadStrategyBinary.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/PreloadStrategyDynamic.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/PreloadStrategyStatic.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace ad {

std::shared_ptr<PreloadStrategy> createPreloadStrategy(const std::string& name, AdShowType showType,
                                                       const std::string& poolName,
                                                       const std::vector<std::string>& adKeys) {
    if (name == "Static")
        return std::make_shared<PreloadStrategyStatic>(adKeys);
    if (name == "Binary")
        return std::make_shared<PreloadStrategyBinary>(adKeys);
    // Past this check the name can only be "Dynamic", so the prices matter to no other strategy.
    if (name != "Dynamic") {
        torvex::logErrorOnce("The ad pool \"{}\" ({}) loads nothing: \"{}\" is no preload_strategy.",
                             poolName, getAdshowTypeString(showType), name);
        return nullptr;
    }
    const bool hasPrices = !StrategyConfigUtils::getInstance()->getPriceVector(poolName).empty();
    // The house pool is let through without prices because its dynamic strategy has no algorithm
    // and therefore offers no unit. The static fallback below would load its units.
    if (hasPrices || poolName == PreloadStrategyDynamic::houseAdPool)
        return std::make_shared<PreloadStrategyDynamic>(showType, poolName, adKeys);
    torvex::logErrorOnce(
        "The ad pool \"{}\" ({}) is \"Dynamic\", but there are no prices. Its units are loaded in their "
        "order.",
        poolName, getAdshowTypeString(showType));
    return std::make_shared<PreloadStrategyStatic>(adKeys);
}

}  // namespace ad
