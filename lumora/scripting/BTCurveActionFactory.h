#pragma once

#include <string>

namespace engine {
class ActionInterval;
}

namespace lumora {

/// Gives actions the eases that scripts choose by name.
class BTCurveActionFactory {
public:
    /// Returns the eased action. "", "EasingLinear", "EasingInstant" and "EaseCustom" leave the action as it
    /// is, as does an unknown name, which is logged. `rate` is the rate or period of the eases that have one,
    /// and 0 stands for its default. Returns null if `action` is null.
    static engine::ActionInterval* createEaseAction(engine::ActionInterval* action, const std::string& name,
                                                    float rate);
};

}  // namespace lumora
