/*
 * Wraps an action in an ease that is looked up by name in a constant table. The rows pair a name
 * with a function of one common signature, so eases without a setting, with a rate and with a
 * period are all called alike. createEaseAction() sorts out null actions, unknown names and
 * non-finite rates first; the adapter templates then fill in defaults and limit the setting.
 */
#include "lumora/scripting/BTCurveActionFactory.h"

#include <algorithm>
#include <cmath>

#include "engine/actions/ActionEase.h"
#include "engine/base/LogOnce.h"

namespace lumora {
namespace {

using engine::ActionInterval;

struct NamedEase {
    const char* name;
    ActionInterval* (*create)(ActionInterval* action, float rate);
};

// Stands in the table for names that are known but change nothing, so they are not logged as
// unknown.
ActionInterval* keep(ActionInterval* action, float /*rate*/) {
    return action;
}

template <typename Ease>
ActionInterval* createFixed(ActionInterval* action, float /*rate*/) {
    return Ease::create(action);
}

template <typename Ease>
ActionInterval* createWithRate(ActionInterval* action, float rate) {
    // A rate of 0 or less selects the default, and the result is kept within 0.1 to 10: 25 becomes
    // 10, 0.02 becomes 0.1, and -3 gives the default.
    return Ease::create(action, std::clamp(rate > 0 ? rate : engine::tween::defaultRate, 0.1f, 10.0f));
}

template <typename Ease>
ActionInterval* createWithPeriod(ActionInterval* action, float period) {
    // The same rule as for rates, but within 0.01 to 5, so a period of 8 becomes 5.
    return Ease::create(action, std::clamp(period > 0 ? period : engine::tween::defaultPeriod, 0.01f, 5.0f));
}

constexpr NamedEase eases[] = {
    {"", keep},
    {"EasingLinear", keep},
    {"EasingInstant", keep},
    {"EaseCustom", keep},
    {"EaseIn", createWithRate<engine::EaseIn>},
    {"EaseOut", createWithRate<engine::EaseOut>},
    {"EaseInOut", createWithRate<engine::EaseInOut>},
    {"EaseSineIn", createFixed<engine::EaseSineIn>},
    {"EaseSineOut", createFixed<engine::EaseSineOut>},
    {"EaseSineInOut", createFixed<engine::EaseSineInOut>},
    {"EasingBounceIn", createFixed<engine::EaseBounceIn>},
    {"EasingBounceOut", createFixed<engine::EaseBounceOut>},
    {"EasingBounceInOut", createFixed<engine::EaseBounceInOut>},
    {"EasingElasticIn", createWithPeriod<engine::EaseElasticIn>},
    {"EasingElasticOut", createWithPeriod<engine::EaseElasticOut>},
    {"EasingElasticInOut", createWithPeriod<engine::EaseElasticInOut>},
    {"EasingBackIn", createFixed<engine::EaseBackIn>},
    {"EasingBackOut", createFixed<engine::EaseBackOut>},
    {"EasingBackInOut", createFixed<engine::EaseBackInOut>},
    {"EaseExponentialIn", createFixed<engine::EaseExponentialIn>},
    {"EaseExponentialOut", createFixed<engine::EaseExponentialOut>},
    {"EaseExponentialInOut", createFixed<engine::EaseExponentialInOut>},
    {"EaseCircleActionIn", createFixed<engine::EaseCircleIn>},
    {"EaseCircleActionOut", createFixed<engine::EaseCircleOut>},
    {"EaseCircleActionInOut", createFixed<engine::EaseCircleInOut>},
    {"EaseQuadraticActionIn", createFixed<engine::EaseQuadraticIn>},
    {"EaseQuadraticActionOut", createFixed<engine::EaseQuadraticOut>},
    {"EaseQuadraticActionInOut", createFixed<engine::EaseQuadraticInOut>},
    {"EaseCubicActionIn", createFixed<engine::EaseCubicIn>},
    {"EaseCubicActionOut", createFixed<engine::EaseCubicOut>},
    {"EaseCubicActionInOut", createFixed<engine::EaseCubicInOut>},
    {"EaseQuarticActionIn", createFixed<engine::EaseQuarticIn>},
    {"EaseQuarticActionOut", createFixed<engine::EaseQuarticOut>},
    {"EaseQuarticActionInOut", createFixed<engine::EaseQuarticInOut>},
    {"EaseQuinticActionIn", createFixed<engine::EaseQuinticIn>},
    {"EaseQuinticActionOut", createFixed<engine::EaseQuinticOut>},
    {"EaseQuinticActionInOut", createFixed<engine::EaseQuinticInOut>},
};

}  // namespace

ActionInterval* BTCurveActionFactory::createEaseAction(ActionInterval* action, const std::string& name,
                                                       float rate) {
    const auto ease = std::find_if(std::begin(eases), std::end(eases),
                                   [&](const NamedEase& each) { return name == each.name; });
    // Tested before the name, so a null action with an unknown name logs nothing, and no table
    // function receives null.
    if (!action)
        return nullptr;
    if (ease == std::end(eases)) {
        engine::logOnce("Scripts have no ease \"%s\": the animation runs without one", name.c_str());
        return action;
    }
    // Infinity becomes 0 and thereby selects the default; passed on as it is, it would be clamped
    // to the upper limit instead.
    return ease->create(action, std::isfinite(rate) ? rate : 0);
}

}  // namespace lumora
