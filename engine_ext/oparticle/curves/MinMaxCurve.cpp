#include "engine_ext/oparticle/curves/MinMaxCurve.h"

#include <algorithm>
#include <limits>

namespace OPX {

using engine::Vec2;

namespace {

void setToValue(AnimationCurve* curve, float value) {
    const Keyframe keys[] = {{0, value}, {1, value}};
    curve->Assign(std::begin(keys), std::end(keys));
}

const AnimationCurve& minCurveOf(const MinMaxAnimationCurves& curves, int16_t minMaxState) {
    return IsRandomState(minMaxState) ? curves.min : curves.max;
}

float firstValueOf(const AnimationCurve& curve) {
    return curve.GetKeys().empty() ? 0 : curve.GetKeys().front().value;
}

/// Extends `range` by the extremes of `curve` between its keys and at them.
void addExtremes(Vec2* range, const AnimationCurve& curve) {
    const std::vector<Keyframe>& keys = curve.GetKeys();
    for (const Keyframe& key : keys)
        CalculateMinMax(range, key.value);
    for (size_t i = 0; i + 1 < keys.size(); i++) {
        const CubicSegment segment = curve.GetSegment(i);
        float roots[3];
        const int count = CubicPolynomialRootsGeneric(roots, 0, 3 * segment.a, 2 * segment.b, segment.c);
        for (int root = 0; root < count; root++) {
            if (roots[root] >= 0 && keys[i].time + roots[root] < keys[i + 1].time)
                CalculateMinMax(range, segment.Evaluate(roots[root]));
        }
    }
}

Vec2 unite(Vec2 a, Vec2 b) {
    return {std::min(a.x, b.x), std::max(a.y, b.y)};
}

}  // namespace

MinMaxCurve::MinMaxCurve() {
    setToValue(&editorCurves.max, 1);
    setToValue(&editorCurves.min, 0);
}

float Evaluate(const MinMaxCurve& curve, float t, float r) {
    const auto& [max, min] = curve.editorCurves;
    if (curve.minMaxState == MinMaxCurve::constant)
        return curve.scalar;
    if (curve.minMaxState == MinMaxCurve::randomBetweenConstants)
        return blendMinMax(firstValueOf(min) * curve.scalar, firstValueOf(max) * curve.scalar, r);
    const bool isRandom = curve.minMaxState == MinMaxCurve::randomBetweenCurves;
    if (curve.isOptimizedCurve) {
        // The polynomials hold only from 0 to 1. NaN becomes 0.
        const float u = std::min(std::max(0.0f, t), 1.0f);
        const float value = curve.polyCurves.max.Evaluate(u);
        return isRandom ? blendMinMax(curve.polyCurves.min.Evaluate(u), value, r) : value;
    }
    const float value = max.Evaluate(t) * curve.scalar;
    return isRandom ? blendMinMax(min.Evaluate(t) * curve.scalar, value, r) : value;
}

bool BuildCurves(MinMaxOptimizedPolyCurves* polys, const MinMaxAnimationCurves& curves, float scalar,
                 int16_t minMaxState) {
    return polys->max.BuildOptimizedCurve(curves.max, scalar) &&
           polys->min.BuildOptimizedCurve(minCurveOf(curves, minMaxState), scalar);
}

bool BuildCurves(MinMaxPolyCurves* polys, const MinMaxAnimationCurves& curves, float scalar,
                 int16_t minMaxState) {
    const bool isMaxBuilt = polys->max.BuildCurve(curves.max, scalar);
    return polys->min.BuildCurve(minCurveOf(curves, minMaxState), scalar) && isMaxBuilt;
}

void CalculateMinMax(Vec2* range, float value) {
    *range = unite(*range, {value, value});
}

Vec2 MinMaxCurve::FindMinMax() const {
    constexpr float infinity = std::numeric_limits<float>::infinity();
    Vec2 range(infinity, -infinity);
    addExtremes(&range, editorCurves.max);
    if (IsRandomState(minMaxState))
        addExtremes(&range, editorCurves.min);
    return range * scalar;
}

Vec2 MinMaxCurve::FindMinMaxIntegrated() const {
    MinMaxPolyCurves polys;
    BuildCurves(&polys, editorCurves, scalar, minMaxState);
    polys.max.Integrate();
    polys.min.Integrate();
    return unite(polys.max.FindMinMaxIntegrated(), polys.min.FindMinMaxIntegrated());
}

Vec2 MinMaxCurve::FindMinMaxDoubleIntegrated() const {
    MinMaxPolyCurves polys;
    BuildCurves(&polys, editorCurves, scalar, minMaxState);
    polys.max.DoubleIntegrate();
    polys.min.DoubleIntegrate();
    return unite(polys.max.FindMinMaxDoubleIntegrated(), polys.min.FindMinMaxDoubleIntegrated());
}

}  // namespace OPX
