/*
 * Computes easing curves from a few accelerating base curves and three adapters. in() clamps the
 * progress and applies a base curve, out() runs the same curve backwards and upside down, and
 * inOut() joins two half-size copies at the midpoint. The public functions pick an adapter and a
 * curve, and keep nothing between calls. Base curves are evaluated only strictly between 0 and 1,
 * because in() answers the end points itself.
 */
#include "engine/actions/Tween.h"

#include <cmath>

namespace engine::tween {

namespace {

constexpr float pi = 3.14159265f;
// Makes the "back" curves overshoot by 10%.
constexpr float overshoot = 1.70158f;
constexpr float overshootInOut = overshoot * 1.525f;

// NaN also fails the comparison and gives `otherwise`. easeOut() and elastic() divide by the
// result, so it must not be 0.
float atLeast0(float value, float otherwise) {
    return value > 0 ? value : otherwise;
}

// These three build the in, out and in-out variants of a curve that accelerates from 0 to 1. They also make
// the end points exact.

template <typename Curve>
float in(float progress, Curve curve) {
    // The negated comparison also catches NaN, which `progress <= 0` would let through to the
    // curve.
    if (!(progress > 0))
        return 0;
    return progress < 1 ? curve(progress) : 1;
}

template <typename Curve>
float out(float progress, Curve curve) {
    // With quadratic(), progress 0.25 gives 1 - 0.75 * 0.75 = 0.4375.
    return 1 - in(1 - progress, curve);
}

template <typename Curve>
float inOut(float progress, Curve curve) {
    // The halves meet at 0.5. With quadratic(), progress 0.25 gives 0.5 * 0.5 / 2 = 0.125, and
    // 0.75 gives 1 - 0.125 = 0.875.
    return progress < 0.5f ? in(2 * progress, curve) / 2 : 1 - in(2 - 2 * progress, curve) / 2;
}

float sine(float t) {
    return 1 - std::cos(t * pi / 2);
}
float quadratic(float t) {
    return t * t;
}
float cubic(float t) {
    return t * t * t;
}
float quartic(float t) {
    return t * t * t * t;
}
float quintic(float t) {
    return t * t * t * t * t;
}
float exponential(float t) {
    // This is 2^-10, about 0.001, at t = 0, so the curve depends on in() to start at exactly 0.
    return std::exp2(10 * (t - 1));
}
float circle(float t) {
    return 1 - std::sqrt(1 - t * t);
}
float back(float t) {
    // Negative while t is below overshoot / (overshoot + 1), about 0.63. The lowest value is about
    // -0.1, near t = 0.42.
    return t * t * ((overshoot + 1) * t - overshoot);
}
float backFurther(float t) {
    // Dips to about -0.2, which inOut() halves to -0.1, the same dip as that of back().
    return t * t * ((overshootInOut + 1) * t - overshootInOut);
}

// Four parabolas that get lower with increasing distance from t = 1.
float bounce(float t) {
    const float left = 1 - t;
    // This is 2.75 squared, so an arc drops by w * w at a distance of w / 2.75 from its centre.
    // The second arc has w = 0.5 at its ends: it peaks at 1 - 0.75 = 0.25 and falls by 0.25 to 0,
    // where it meets its neighbours.
    constexpr float steepness = 7.5625f;
    const auto arc = [&](float centre, float height) {
        return 1 - (steepness * (left - centre) * (left - centre) + height);
    };
    if (left < 1 / 2.75f)
        return arc(0, 0);
    if (left < 2 / 2.75f)
        return arc(1.5f / 2.75f, 0.75f);
    if (left < 2.5f / 2.75f)
        return arc(2.25f / 2.75f, 0.9375f);
    return arc(2.625f / 2.75f, 0.984375f);
}

// Evaluates one coordinate of a cubic Bezier curve from 0 to 1 at `t`.
float bezier(float control1, float control2, float t) {
    // Factored form of 3(1-t)²t * control1 + 3(1-t)t² * control2 + t³. The end points 0 and 1 are
    // built in, so only the control values are passed.
    return ((1 - t) * (control1 + (control2 - control1) * t) * 3 + t * t) * t;
}

auto power(float rate) {
    return [=](float t) { return std::pow(t, rate); };
}

auto elastic(float period) {
    period = atLeast0(period, defaultPeriod);
    // The shift by a quarter period makes the sine -1 at t = 1, so the curve arrives at 1. Towards
    // t = 0 the exponential factor shrinks the swings. The lambda copies the period, because it
    // outlives the parameter.
    return [=](float t) { return -exponential(t) * std::sin((t - 1 - period / 4) * 2 * pi / period); };
}

}  // namespace

float easeIn(float progress, float rate) {
    return in(progress, power(atLeast0(rate, defaultRate)));
}
float easeOut(float progress, float rate) {
    // Uses in() with the inverse rate, not out(), so it is not easeIn() mirrored. At rate 2,
    // progress 0.25 gives its square root, 0.5, where out() would give 0.4375.
    return in(progress, power(1 / atLeast0(rate, defaultRate)));
}
float easeInOut(float progress, float rate) {
    return inOut(progress, power(atLeast0(rate, defaultRate)));
}

float elasticIn(float progress, float period) {
    return in(progress, elastic(period));
}
float elasticOut(float progress, float period) {
    return out(progress, elastic(period));
}
float elasticInOut(float progress, float period) {
    return inOut(progress, elastic(period));
}

float sineIn(float progress) {
    return in(progress, sine);
}
float sineOut(float progress) {
    return out(progress, sine);
}
float sineInOut(float progress) {
    return inOut(progress, sine);
}

float quadraticIn(float progress) {
    return in(progress, quadratic);
}
float quadraticOut(float progress) {
    return out(progress, quadratic);
}
float quadraticInOut(float progress) {
    return inOut(progress, quadratic);
}

float cubicIn(float progress) {
    return in(progress, cubic);
}
float cubicOut(float progress) {
    return out(progress, cubic);
}
float cubicInOut(float progress) {
    return inOut(progress, cubic);
}

float quarticIn(float progress) {
    return in(progress, quartic);
}
float quarticOut(float progress) {
    return out(progress, quartic);
}
float quarticInOut(float progress) {
    return inOut(progress, quartic);
}

float quinticIn(float progress) {
    return in(progress, quintic);
}
float quinticOut(float progress) {
    return out(progress, quintic);
}
float quinticInOut(float progress) {
    return inOut(progress, quintic);
}

float exponentialIn(float progress) {
    return in(progress, exponential);
}
float exponentialOut(float progress) {
    return out(progress, exponential);
}
float exponentialInOut(float progress) {
    return inOut(progress, exponential);
}

float circleIn(float progress) {
    return in(progress, circle);
}
float circleOut(float progress) {
    return out(progress, circle);
}
float circleInOut(float progress) {
    return inOut(progress, circle);
}

float backIn(float progress) {
    return in(progress, back);
}
float backOut(float progress) {
    return out(progress, back);
}
float backInOut(float progress) {
    return inOut(progress, backFurther);
}

float bounceIn(float progress) {
    return in(progress, bounce);
}
float bounceOut(float progress) {
    return out(progress, bounce);
}
float bounceInOut(float progress) {
    return inOut(progress, bounce);
}

float bezierByTime(float x1, float y1, float x2, float y2, float time) {
    return in(time, [=](float x) {
        // x increases monotonically along the curve, so the curve parameter can be found by bisection.
        float before = 0, after = 1;
        // After 24 halvings the interval is 2^-24 wide, about 6e-8, which is as fine as a float
        // near 1 can resolve.
        for (int i = 0; i < 24; ++i) {
            // x at `before` stays below the wanted x, and x at `after` stays at or above it. This
            // holds at the start because in() passes only values between 0 and 1.
            const float middle = (before + after) / 2;
            (bezier(x1, x2, middle) < x ? before : after) = middle;
        }
        return bezier(y1, y2, after);
    });
}

}  // namespace engine::tween
