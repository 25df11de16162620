#pragma once

#include "engine/actions/ActionInterval.h"
#include "engine/actions/Tween.h"
#include "engine/base/RefPtr.h"

namespace engine {

/// Runs another action with its progress mapped through an easing curve. Subclasses override update().
class ActionEase : public ActionInterval {
public:
    /// Retains `inner` and takes on its duration. Returns false if `inner` is null.
    bool initWithAction(ActionInterval* inner);

    void startWithTarget(Node* target) override;
    void begin() override { inner_->begin(); }
    void stop() override;

protected:
    /// Returns a copy of the inner action, or null if there is none or it cannot be copied.
    ActionInterval* cloneInner() const { return inner_ ? inner_->clone() : nullptr; }

    RefPtr<ActionInterval> inner_;
};

/// An ease with a fixed curve. `create(inner)` wraps an action, and returns null if `inner` is null.
template <float (*curve)(float)>
class CurveEase : public ActionEase {
public:
    static CurveEase* create(ActionInterval* inner) { return engine::create<CurveEase>(inner); }
    bool init(ActionInterval* inner) { return initWithAction(inner); }
    CurveEase* clone() const override { return create(cloneInner()); }
    void update(float progress) override { inner_->update(curve(progress)); }
};

/// An ease whose curve takes a rate or a period. A parameter of 0 or less selects the curve's default.
template <float (*curve)(float, float)>
class ParameterEase : public ActionEase {
public:
    static ParameterEase* create(ActionInterval* inner, float parameter) {
        return engine::create<ParameterEase>(inner, parameter);
    }
    bool init(ActionInterval* inner, float parameter) {
        parameter_ = parameter;
        return initWithAction(inner);
    }
    ParameterEase* clone() const override { return create(cloneInner(), parameter_); }
    void update(float progress) override { inner_->update(curve(progress, parameter_)); }

private:
    float parameter_ = 0;
};

using EaseIn = ParameterEase<tween::easeIn>;
using EaseOut = ParameterEase<tween::easeOut>;
using EaseInOut = ParameterEase<tween::easeInOut>;

using EaseElasticIn = ParameterEase<tween::elasticIn>;
using EaseElasticOut = ParameterEase<tween::elasticOut>;
using EaseElasticInOut = ParameterEase<tween::elasticInOut>;

using EaseSineIn = CurveEase<tween::sineIn>;
using EaseSineOut = CurveEase<tween::sineOut>;
using EaseSineInOut = CurveEase<tween::sineInOut>;

using EaseQuadraticIn = CurveEase<tween::quadraticIn>;
using EaseQuadraticOut = CurveEase<tween::quadraticOut>;
using EaseQuadraticInOut = CurveEase<tween::quadraticInOut>;

using EaseCubicIn = CurveEase<tween::cubicIn>;
using EaseCubicOut = CurveEase<tween::cubicOut>;
using EaseCubicInOut = CurveEase<tween::cubicInOut>;

using EaseQuarticIn = CurveEase<tween::quarticIn>;
using EaseQuarticOut = CurveEase<tween::quarticOut>;
using EaseQuarticInOut = CurveEase<tween::quarticInOut>;

using EaseQuinticIn = CurveEase<tween::quinticIn>;
using EaseQuinticOut = CurveEase<tween::quinticOut>;
using EaseQuinticInOut = CurveEase<tween::quinticInOut>;

using EaseExponentialIn = CurveEase<tween::exponentialIn>;
using EaseExponentialOut = CurveEase<tween::exponentialOut>;
using EaseExponentialInOut = CurveEase<tween::exponentialInOut>;

using EaseCircleIn = CurveEase<tween::circleIn>;
using EaseCircleOut = CurveEase<tween::circleOut>;
using EaseCircleInOut = CurveEase<tween::circleInOut>;

using EaseBackIn = CurveEase<tween::backIn>;
using EaseBackOut = CurveEase<tween::backOut>;
using EaseBackInOut = CurveEase<tween::backInOut>;

using EaseBounceIn = CurveEase<tween::bounceIn>;
using EaseBounceOut = CurveEase<tween::bounceOut>;
using EaseBounceInOut = CurveEase<tween::bounceInOut>;

}  // namespace engine
