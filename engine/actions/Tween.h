#pragma once

/// Easing curves: each takes the progress in time, 0 to 1, and gives the progress in value. All begin at
/// exactly 0 and end at exactly 1; progress outside that range counts as the nearer end.
namespace engine::tween {

/// What a rate or period that is not above 0 stands for.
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

/// The curve with the control points (x1, y1) and (x2, y2) between its ends: the height where x is `time`.
/// Control points to the left or right of the ends make no sense in time.
float bezierByTime(float x1, float y1, float x2, float y2, float time);

}  // namespace engine::tween
