/*
 * Evaluates a number that is constant, follows a curve or lies between a minimum and a maximum,
 * and finds its range and its integrals. The key curves are the source: BuildCurves() turns them
 * into polynomials with the scalar multiplied in, and Evaluate() reads the stored ones if
 * isOptimizedCurve is set. The integrals do not use those but build fresh polynomials from the key
 * curves on each call.
 */
#include "engine_ext/oparticle/curves/MinMaxCurve.h"

#include <algorithm>
#include <limits>

#include "engine/particle/ParticleMath.h"

namespace OPX {

using engine::Vec2;

namespace {

/// Returns the curve that is multiplied by the scalar to give the maximum.
const AnimationCurve& maxCurveOf(const MinMaxAnimationCurves& curves, int16_t minMaxState) {
    // A constant is held by the scalar alone, so a curve of 1 stands in for its key curve and 1 *
    // scalar gives the value. The constructor must not call this function, or the initialization
    // would enter itself.
    static const AnimationCurve one = MinMaxCurve().editorCurves.max;
    return minMaxState == MinMaxCurve::constant ? one : curves.max;
}

// Outside the random states both sides get the same curve, so that blendMinMax() gives the same
// value for any r.
const AnimationCurve& minCurveOf(const MinMaxAnimationCurves& curves, int16_t minMaxState) {
    return IsRandomState(minMaxState) ? curves.min : maxCurveOf(curves, minMaxState);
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
        // The curve can turn between keys where its derivative is 0; the leading 0 makes the
        // solver treat it as a quadratic. For -4u^2 + 4u the derivative is -8u + 4, and its root
        // 0.5 gives the peak 1, although both ends are 0.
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
    SetPolynomialCurveToValue(&editorCurves.max, &polyCurves.max, 1);
    SetPolynomialCurveToValue(&editorCurves.min, &polyCurves.min, 0);
}

void SetPolynomialCurveToValue(AnimationCurve* curve, OptimizedPolynomialCurve* poly, float value) {
    const Keyframe keys[] = {{0, value}, {1, value}};
    curve->Assign(std::begin(keys), std::end(keys));
    poly->BuildOptimizedCurve(*curve, 1);
}

float Evaluate(const MinMaxCurve& curve, float t, float r) {
    const auto& [max, min] = curve.editorCurves;
    if (curve.minMaxState == MinMaxCurve::constant)
        return curve.scalar;
    if (curve.minMaxState == MinMaxCurve::randomBetweenConstants)
        return blendMinMax(firstValueOf(min) * curve.scalar, firstValueOf(max) * curve.scalar, r);
    const bool isRandom = curve.minMaxState == MinMaxCurve::randomBetweenCurves;
    // These polynomials already contain the scalar, unlike the key curves read below, and hold
    // only on [0, 1], so the time is limited first.
    if (curve.isOptimizedCurve) {
        const float u = engine::toFraction(t);
        const float value = curve.polyCurves.max.Evaluate(u);
        return isRandom ? blendMinMax(curve.polyCurves.min.Evaluate(u), value, r) : value;
    }
    const float value = max.Evaluate(t) * curve.scalar;
    return isRandom ? blendMinMax(min.Evaluate(t) * curve.scalar, value, r) : value;
}

bool BuildCurves(MinMaxOptimizedPolyCurves* polys, const MinMaxAnimationCurves& curves, float scalar,
                 int16_t minMaxState) {
    // If the maximum does not fit, the minimum is not built and keeps its former content.
    return polys->max.BuildOptimizedCurve(maxCurveOf(curves, minMaxState), scalar) &&
           polys->min.BuildOptimizedCurve(minCurveOf(curves, minMaxState), scalar);
}

bool BuildCurves(MinMaxPolyCurves* polys, const MinMaxAnimationCurves& curves, float scalar,
                 int16_t minMaxState) {
    // Both are built whatever the first result is, because Integrated() and DoubleIntegrated()
    // ignore it: a minimum that fits is kept even if the maximum becomes 0.
    const bool isMaxBuilt = polys->max.BuildCurve(maxCurveOf(curves, minMaxState), scalar);
    return polys->min.BuildCurve(minCurveOf(curves, minMaxState), scalar) && isMaxBuilt;
}

void CalculateMinMax(Vec2* range, float value) {
    *range = unite(*range, {value, value});
}

Vec2 MinMaxCurve::FindMinMax() const {
    constexpr float infinity = std::numeric_limits<float>::infinity();
    // The first value replaces both bounds. Starting from 0 would wrongly add 0 to the range of a
    // curve between 2 and 3.
    Vec2 range(infinity, -infinity);
    addExtremes(&range, maxCurveOf(editorCurves, minMaxState));
    addExtremes(&range, minCurveOf(editorCurves, minMaxState));
    return range * scalar;
}

void MinMaxOptimizedPolyCurves::Integrate() {
    max.Integrate();
    min.Integrate();
}

void MinMaxOptimizedPolyCurves::DoubleIntegrate() {
    max.DoubleIntegrate();
    min.DoubleIntegrate();
}

void MinMaxPolyCurves::Integrate() {
    max.Integrate();
    min.Integrate();
}

void MinMaxPolyCurves::DoubleIntegrate() {
    max.DoubleIntegrate();
    min.DoubleIntegrate();
}

// Blending the two integrals equals integrating the blended curve only while r stays the same over
// the whole time.
float MinMaxPolyCurves::EvaluateIntegrated(float t, float r) const {
    return blendMinMax(min.EvaluateIntegrated(t), max.EvaluateIntegrated(t), r);
}

float MinMaxPolyCurves::EvaluateDoubleIntegrated(float t, float r) const {
    return blendMinMax(min.EvaluateDoubleIntegrated(t), max.EvaluateDoubleIntegrated(t), r);
}

MinMaxPolyCurves MinMaxCurve::Integrated() const {
    MinMaxPolyCurves polys;
    BuildCurves(&polys, editorCurves, scalar, minMaxState);
    polys.Integrate();
    return polys;
}

MinMaxPolyCurves MinMaxCurve::DoubleIntegrated() const {
    MinMaxPolyCurves polys;
    BuildCurves(&polys, editorCurves, scalar, minMaxState);
    polys.DoubleIntegrate();
    return polys;
}

// For r from 0 to 1 the blend lies between the two integrals, so their joint range covers every
// choice of r.
Vec2 MinMaxCurve::FindMinMaxIntegrated() const {
    const MinMaxPolyCurves polys = Integrated();
    return unite(polys.max.FindMinMaxIntegrated(), polys.min.FindMinMaxIntegrated());
}

Vec2 MinMaxCurve::FindMinMaxDoubleIntegrated() const {
    const MinMaxPolyCurves polys = DoubleIntegrated();
    return unite(polys.max.FindMinMaxDoubleIntegrated(), polys.min.FindMinMaxDoubleIntegrated());
}

}  // namespace OPX
