#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/Color.h"

/// Curves, gradients and bursts in the form that scene files store them, before they are passed to a
/// particle module.
namespace OPX {

struct KeyframeData {
    float time = 0;
    float value = 0;
    float inSlope = 0;
    float outSlope = 0;
};

struct AnimationCurveData {
    std::vector<KeyframeData> keyframes;
    int32_t preInfinity = 0;
    int32_t postInfinity = 0;
};

struct MinMaxCurveData {
    float scalar = 0;
    AnimationCurveData maxCurve;
    AnimationCurveData minCurve;
    int16_t minMaxState = 0;
};

struct ColorKeyData {
    uint16_t time = 0;
    engine::Color3B color;
};

struct AlphaKeyData {
    uint16_t time = 0;
    uint16_t alpha = 0;
};

struct GradientNEWData {
    std::vector<ColorKeyData> colorKeys;
    std::vector<AlphaKeyData> alphaKeys;
};

struct MinMaxGradientData {
    GradientNEWData maxGradient;
    GradientNEWData minGradient;
    engine::Color4B minColor{0, 0, 0, 0};
    engine::Color4B maxColor{0, 0, 0, 0};
    int16_t minMaxState = 0;
};

struct BurstData {
    float time = 0;
    uint16_t count = 0;
};

struct EmissionData {
    std::vector<BurstData> bursts;
};

}  // namespace OPX
