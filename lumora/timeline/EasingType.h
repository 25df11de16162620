#pragma once

#include <cstdint>

namespace lumora {

// How a property is interpolated between two keyframes. The values match the numbers stored in scene files;
// unknown values play as Linear.
enum class EasingType : int32_t {
    Instant = 0,  // Jumps to the next keyframe's value at once. The default if no easing is stored.
    Linear = 1,
    RateIn = 2,  // The Rate kinds take a rate, the Elastic kinds a period.
    RateOut = 3,
    RateInOut = 4,
    ElasticIn = 5,
    ElasticOut = 6,
    ElasticInOut = 7,
    BounceIn = 8,
    BounceOut = 9,
    BounceInOut = 10,
    BackIn = 11,
    BackOut = 12,
    BackInOut = 13,
    SineIn = 14,
    SineOut = 15,
    SineInOut = 16,
    ExponentialIn = 17,
    ExponentialOut = 18,
    ExponentialInOut = 19,
    CircleIn = 20,
    CircleOut = 21,
    CircleInOut = 22,
    QuadraticIn = 23,
    QuadraticOut = 24,
    QuadraticInOut = 25,
    CubicIn = 26,
    CubicOut = 27,
    CubicInOut = 28,
    QuarticIn = 29,
    QuarticOut = 30,
    QuarticInOut = 31,
    QuinticIn = 32,
    QuinticOut = 33,
    QuinticInOut = 34,
    BezierByTime = 35,  // Takes the two inner control points x1, y1, x2, y2.
};

// Returns true if the easing takes a single parameter, its rate or period.
constexpr bool takesRateOrPeriod(EasingType type) {
    return type >= EasingType::RateIn && type <= EasingType::ElasticInOut;
}

}  // namespace lumora
