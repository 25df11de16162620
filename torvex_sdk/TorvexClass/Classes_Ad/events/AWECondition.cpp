/*
 * Turns a settings tree into a tree of conditions and evaluates it. A group creates a child for
 * each member of its object: nested groups by recursion, the others through
 * createSingleCondition(), which tries the figure, fact and worth factories in turn. Tolerated
 * mistakes are noted in the shared EventKeys, while a condition that can't be used is replaced by
 * one that never holds.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWECondition.h"

#include <algorithm>

#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWESingleCondition.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/EventConfig.h"

namespace ad::event {
namespace {

class NeverCondition : public AWECondition {
public:
    bool getResult(const AdWorthEvent&) override { return false; }
};

}  // namespace

std::unique_ptr<AWECondition> createSingleCondition(const std::string& name, const SettingsNode& config,
                                                    EventKeys* keys) {
    std::unique_ptr<AWECondition> condition = createFigureCondition(name, config);
    if (!condition)
        condition = createFactCondition(name, config);
    if (!condition)
        condition = createWorthCondition(name, config, keys);
    if (condition)
        config.checkNames();
    else
        config.logUnknown(name);
    // The replacement must take its place in the group: if it were left out, an "and" group could
    // hold without it.
    if (!condition || !config.isUsable())
        return std::make_unique<NeverCondition>();
    keys->hasMistake |= config.hasMistake();
    return condition;
}

AWECombinedCondition::AWECombinedCondition(const SettingsNode& config, EventKeys* keys, bool any)
    : any_(any) {
    if (isEmptyList(config)) {
        config.tolerate("this is a list, and not a group of conditions");
        keys->hasMistake = true;
    } else if (!config.json().is_object() && !config.json().is_null()) {
        config.reject("this is not a group of conditions");
        children_.push_back(std::make_unique<NeverCondition>());
    }
    for (const auto& member : jsonObject(config.json())) {
        const std::string& name = member.first;
        const SettingsNode child = config.at(name);
        const bool isOrGroup = name == "or";
        if (isOrGroup || name.rfind("and", 0) == 0)
            children_.push_back(std::make_unique<AWECombinedCondition>(child, keys, isOrGroup));
        else
            children_.push_back(createSingleCondition(name, child, keys));
    }
}

bool AWECombinedCondition::getResult(const AdWorthEvent& event) {
    const auto holds = [&](const std::unique_ptr<AWECondition>& child) { return child->getResult(event); };
    // Without children, all_of gives true and any_of gives false. Both stop at the first child
    // that decides, so the later ones neither move worth nor count a send.
    return any_ ? std::any_of(children_.begin(), children_.end(), holds)
                : std::all_of(children_.begin(), children_.end(), holds);
}

}  // namespace ad::event
