#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdRuleGroup.h"

#include "torvex_sdk/TorvexClass/Classes_Ad/rules/FigureCondition.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

using TorvexSDK::CompositeCondition;
using TorvexSDK::CompositeConditionType;
using TorvexSDK::Condition;
using TorvexSDK::FalseCondition;
using TorvexSDK::TrueCondition;

namespace ad {
std::shared_ptr<Condition> parseConfig(const Json& config) {
    if (jsonObject(config).empty())
        return std::make_shared<TrueCondition>();
    const std::string type = jsonString(config, "type");
    if (type == "and" || type == "or") {
        const auto composite = std::make_shared<CompositeCondition>(
            type == "and" ? CompositeConditionType::AND : CompositeConditionType::OR);
        for (const Json& child : jsonArray(config, "conditions"))
            composite->addCondition(parseConfig(child));
        return composite;
    }
    std::shared_ptr<Condition> condition = makeFigureCondition(config);
    return condition ? std::move(condition) : std::make_shared<FalseCondition>();
}

AdRuleGroup::AdRuleGroup(const Json& config)
    : name_(jsonString(config, "name")), condition_(parseConfig(jsonAt(config, "condition"))) {
    for (const Json& name : jsonArray(config, "ruleSets"))
        ruleSets_.push_back(jsonString(name));
}

}  // namespace ad
