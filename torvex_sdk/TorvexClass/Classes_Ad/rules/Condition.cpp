/*
 * Decides a composite condition from the answers of its children.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/Condition.h"

#include <algorithm>

namespace TorvexSDK {

bool CompositeCondition::evaluate() const {
    const auto holds = [](const std::shared_ptr<Condition>& child) { return child->evaluate(); };
    if (type_ == CompositeConditionType::AND)
        return std::all_of(children_.begin(), children_.end(), holds);
    // any_of() is false for an empty range and all_of() is true, so only OR needs the extra test.
    return children_.empty() || std::any_of(children_.begin(), children_.end(), holds);
}

}  // namespace TorvexSDK
