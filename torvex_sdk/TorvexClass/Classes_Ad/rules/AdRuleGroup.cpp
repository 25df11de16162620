/*
 * Builds a tree of conditions from the settings and ties it to a group's name and rule sets.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdRuleGroup.h"

#include "torvex_sdk/TorvexClass/Classes_Ad/rules/FigureCondition.h"
#include "torvex_sdk/TorvexClass/config/SettingsNode.h"

using TorvexSDK::CompositeCondition;
using TorvexSDK::CompositeConditionType;
using TorvexSDK::Condition;
using TorvexSDK::FalseCondition;
using TorvexSDK::TrueCondition;

namespace ad {
std::shared_ptr<Condition> parseConfig(const SettingsNode& config) {
    if (!config.json().is_object() && !config.json().is_null())
        config.reject("this is not a condition, so it holds for everybody");
    // Null counts as empty, too. AdRule::updateGroup() takes the first group that matches, so
    // groups listed after one with such a condition are never chosen.
    if (jsonObject(config.json()).empty())
        return std::make_shared<TrueCondition>();
    const std::string type = config.getString("type");
    if (type == "and" || type == "or") {
        const auto composite = std::make_shared<CompositeCondition>(
            type == "and" ? CompositeConditionType::AND : CompositeConditionType::OR);
        for (const SettingsNode& child : config.at("conditions").elements())
            composite->addCondition(parseConfig(child));
        config.checkNames();
        return composite;
    }
    std::shared_ptr<Condition> condition = makeFigureCondition(config);
    // An unknown type makes an "and" around it fail, while an "or" can still hold through another
    // child.
    return condition ? std::move(condition) : std::make_shared<FalseCondition>();
}

AdRuleGroup::AdRuleGroup(const SettingsNode& config)
    : name_(config.getString("name")), condition_(parseConfig(config.at("condition"))) {
    // The order is kept, since AdRule::updateGroup() lets later rule sets override earlier ones.
    for (const SettingsNode& name : config.at("ruleSets").elements())
        ruleSets_.push_back(jsonString(name.json()));
    config.checkNames();
}

}  // namespace ad
