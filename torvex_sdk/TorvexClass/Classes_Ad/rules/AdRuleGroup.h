#pragma once

#include <memory>
#include <string>
#include <vector>

#include "torvex_sdk/TorvexClass/Classes_Ad/rules/Condition.h"

class SettingsNode;

namespace ad {

/// Reads a condition: an object that is empty (always true), joins "conditions" by the type "and" or "or", or
/// is one for makeFigureCondition(). An unknown type never holds, and what is no object always does. Never
/// returns null.
std::shared_ptr<TorvexSDK::Condition> parseConfig(const SettingsNode& config);

/// Some players, and the rule sets that apply to them.
class AdRuleGroup {
public:
    explicit AdRuleGroup(const SettingsNode& config);

    /// Returns whether the player belongs to the group at the moment.
    bool evaluate() const { return condition_->evaluate(); }
    const std::string& getName() const { return name_; }
    /// Returns the names of the rule sets. Where two of them differ, the later one holds.
    const std::vector<std::string>& getRuleSets() const { return ruleSets_; }

private:
    std::string name_;
    std::vector<std::string> ruleSets_;
    std::shared_ptr<TorvexSDK::Condition> condition_;
};

}  // namespace ad
