#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/PreloadStrategy.h"

#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/PreloadStrategyBinary.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/PreloadStrategyDynamic.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/PreloadStrategyStatic.h"

namespace ad {

std::shared_ptr<PreloadStrategy> createPreloadStrategy(const std::string& name, AdShowType showType,
                                                       const std::string& poolName,
                                                       const std::vector<std::string>& adKeys) {
    if (name == "Static")
        return std::make_shared<PreloadStrategyStatic>(adKeys);
    if (name == "Binary")
        return std::make_shared<PreloadStrategyBinary>(adKeys);
    if (name == "Dynamic")
        return std::make_shared<PreloadStrategyDynamic>(showType, poolName, adKeys);
    return nullptr;
}

}  // namespace ad
