#pragma once

/// Easing curves. Each maps linear progress, from 0 to 1, to eased progress. All start at exactly 0 and end
/// at exactly 1. Input outside that range is clamped.
namespace engine::tween {

/// The defaults that replace a rate or period of 0 or less.
inline constexpr float defaultRate = 2;
inline constexpr float defaultPeriod = 0.3f;

float easeIn(float progress, float rate);
float easeOut(float progress, float rate);
float easeInOut(float progress, float rate);

float elasticIn(float progress, float period);
float elasticOut(float progress, float period);
float elasticInOut(float progress, float period);

float sineIn(float progress);
float sineOut(float progress);
float sineInOut(float progress);

float quadraticIn(float progress);
float quadraticOut(float progress);
float quadraticInOut(float progress);

float cubicIn(float progress);
float cubicOut(float progress);
float cubicInOut(float progress);

float quarticIn(float progress);
float quarticOut(float progress);
float quarticInOut(float progress);

float quinticIn(float progress);
float quinticOut(float progress);
float quinticInOut(float progress);

float exponentialIn(float progress);
float exponentialOut(float progress);
float exponentialInOut(float progress);

float circleIn(float progress);
float circleOut(float progress);
float circleInOut(float progress);

float backIn(float progress);
float backOut(float progress);
float backInOut(float progress);

float bounceIn(float progress);
float bounceOut(float progress);
float bounceInOut(float progress);

/// Returns y at x = `time` on the cubic Bezier curve from (0, 0) to (1, 1) with the control points (x1, y1)
/// and (x2, y2). The result is meaningful only if x1 and x2 are between 0 and 1.
float bezierByTime(float x1, float y1, float x2, float y2, float time);

}  // namespace engine::tween
