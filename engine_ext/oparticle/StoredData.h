#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/Color.h"
#include "engine_ext/oparticle/curves/AnimationCurve.h"

/// Curves, gradients and bursts in the form that scene files store them, before they are passed to a
/// particle module.
namespace OPX {

struct GradientNEW;
struct MinMaxCurve;
struct MinMaxGradient;

using KeyframeData = Keyframe;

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

/// Sets `curve` to the stored one, with the first `maxKeys` keys.
void TransferAnimationCurveFromData(AnimationCurve* curve, const AnimationCurveData& data,
                                    size_t maxKeys = SIZE_MAX);
/// Sets `gradient` to the stored one, with the first eight keys of each kind.
void TransferGradientNEWFromData(GradientNEW* gradient, const GradientNEWData& data);
/// These do the same for a curve or colour with a minimum and a maximum.
void TransferMinMaxCurveFromData(MinMaxCurve* curve, const MinMaxCurveData& data);
void TransferMinMaxGradientFromData(MinMaxGradient* gradient, const MinMaxGradientData& data);

}  // namespace OPX
