/*
 * Stores a short key curve as two cubics that meet at timeValue_, and can replace them by their
 * integral or double integral. Each integration overwrites the cubics, so it must start from a
 * newly built curve and be read by its matching functions.
 */
#include "engine_ext/oparticle/curves/OptimizedPolynomialCurve.h"

#include <algorithm>
#include <cmath>

#include "engine_ext/oparticle/curves/IntegralRange.h"

namespace OPX {

namespace {

bool isNear(float a, float b) {
    return std::abs(a - b) < 1e-4f;
}

}  // namespace

bool OptimizedPolynomialCurve::BuildOptimizedCurve(const AnimationCurve& curve, float scale) {
    const std::vector<Keyframe>& keys = curve.GetKeys();
    if (keys.size() > 3)
        return false;
    if (keys.size() >= 2 && !(isNear(keys.front().time, 0) && isNear(keys.back().time, 1)))
        return false;
    *this = {};
    // A single key gives a constant, whatever its time; without keys the curve stays 0.
    if (keys.size() == 1)
        segments_[0] = segments_[1] = {0, 0, 0, keys[0].value * scale};
    // With two keys timeValue_ stays 1, so the first segment covers all of [0, 1].
    if (keys.size() >= 2)
        segments_[0] = segments_[1] = curve.GetSegment(0) * scale;
    if (keys.size() == 3) {
        segments_[1] = curve.GetSegment(1) * scale;
        timeValue_ = keys[1].time;
    }
    return true;
}

void OptimizedPolynomialCurve::Integrate() {
    for (CubicSegment& segment : segments_)
        segment = segment.Integrated();
}

// Past timeValue_, `first` stops there and contributes the whole integral of the first segment.
// For a constant 2 split at 0.5, t = 0.75 gives 0.5 * 2 + 0.25 * 2 = 1.5.
float OptimizedPolynomialCurve::EvaluateIntegrated(float t) const {
    const float first = std::min(t, timeValue_);
    const float second = std::max(t - timeValue_, 0.0f);
    return first * segments_[0].Evaluate(first) + second * segments_[1].Evaluate(second);
}

engine::Vec2 OptimizedPolynomialCurve::FindMinMaxIntegrated() const {
    engine::Vec2 range;
    const auto valueAt = [this](float t) { return EvaluateIntegrated(t); };
    addExtremesOfIntegral(&range, segments_[0], 0, timeValue_, valueAt);
    addExtremesOfIntegral(&range, segments_[1], timeValue_, 1, valueAt);
    return range;
}

void OptimizedPolynomialCurve::DoubleIntegrate() {
    // This needs the original first segment, so it must come before the loop that overwrites it.
    velocityValue_ = timeValue_ * segments_[0].Integrated().Evaluate(timeValue_);
    for (CubicSegment& segment : segments_)
        segment = segment.DoubleIntegrated();
}

float OptimizedPolynomialCurve::EvaluateDoubleIntegrated(float t) const {
    const float first = std::min(t, timeValue_);
    const float second = std::max(t - timeValue_, 0.0f);
    return first * first * segments_[0].Evaluate(first) +
           second * (second * segments_[1].Evaluate(second) + velocityValue_);
}

engine::Vec2 OptimizedPolynomialCurve::FindMinMaxDoubleIntegrated() const {
    return sampleDoubleIntegral([this](float t) { return EvaluateDoubleIntegrated(t); });
}

}  // namespace OPX
