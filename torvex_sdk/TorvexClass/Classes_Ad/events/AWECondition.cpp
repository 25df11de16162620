#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWECondition.h"

#include <algorithm>

#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWESingleCondition.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace ad::event {
namespace {

class NeverCondition : public AWECondition {
public:
    bool getResult(const AdWorthEvent&) override { return false; }
};

}  // namespace

std::unique_ptr<AWECondition> createSingleCondition(const std::string& name, const Json& config,
                                                    EventKeys* keys) {
    std::unique_ptr<AWECondition> condition = createFigureCondition(name, config);
    if (!condition)
        condition = createFactCondition(name, config);
    if (!condition)
        condition = createWorthCondition(name, config, keys);
    if (!condition) {
        torvex::sdkLog().error("【AWE】无法识别的条件类型 {}！", name);
        condition = std::make_unique<NeverCondition>();
    }
    return condition;
}

AWECombinedCondition::AWECombinedCondition(const Json& config, EventKeys* keys, bool any) : any_(any) {
    for (const auto& [name, child] : jsonObject(config)) {
        const bool isOrGroup = name == "or";
        if (isOrGroup || name.rfind("and", 0) == 0)
            children_.push_back(std::make_unique<AWECombinedCondition>(child, keys, isOrGroup));
        else
            children_.push_back(createSingleCondition(name, child, keys));
    }
}

bool AWECombinedCondition::getResult(const AdWorthEvent& event) {
    const auto holds = [&](const std::unique_ptr<AWECondition>& child) { return child->getResult(event); };
    return any_ ? std::any_of(children_.begin(), children_.end(), holds)
                : std::all_of(children_.begin(), children_.end(), holds);
}

}  // namespace ad::event
