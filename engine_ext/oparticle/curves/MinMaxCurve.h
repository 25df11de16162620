#pragma once

#include <cstdint>

#include "engine/math/Geometry.h"
#include "engine_ext/oparticle/curves/AnimationCurve.h"
#include "engine_ext/oparticle/curves/OptimizedPolynomialCurve.h"
#include "engine_ext/oparticle/curves/PolynomialCurve.h"

namespace OPX {

struct MinMaxAnimationCurves {
    AnimationCurve max;
    AnimationCurve min;
};

struct MinMaxOptimizedPolyCurves {
    OptimizedPolynomialCurve max;
    OptimizedPolynomialCurve min;

    /// These integrate both curves.
    void Integrate();
    void DoubleIntegrate();
};

/// A curve that has been integrated. `r` chooses between the minimum and the maximum, as in Evaluate().
struct MinMaxPolyCurves {
    PolynomialCurve max;
    PolynomialCurve min;

    void Integrate();
    void DoubleIntegrate();
    float EvaluateIntegrated(float t, float r) const;
    float EvaluateDoubleIntegrated(float t, float r) const;
};

/// A number of a particle system that can be constant, follow a curve, or be drawn at random between two
/// constants or two curves. The default is the constant 1.
struct MinMaxCurve {
    /// The values of `minMaxState`.
    enum State : int16_t {
        constant = 0,
        curve = 1,
        randomBetweenCurves = 2,
        /// Each key curve has one key, whose value is the constant.
        randomBetweenConstants = 3,
    };

    MinMaxCurve();

    /// Return the curve's integral and double integral. A curve that does not fit into polynomials counts as
    /// 0.
    MinMaxPolyCurves Integrated() const;
    MinMaxPolyCurves DoubleIntegrated() const;

    /// Returns the lowest (x) and the highest (y) value. A negative scalar swaps the two.
    engine::Vec2 FindMinMax() const;
    /// Returns the lowest (x) and the highest (y) value of the curve's integral.
    engine::Vec2 FindMinMaxIntegrated() const;
    /// Returns the lowest (x) and the highest (y) value of the curve's double integral.
    engine::Vec2 FindMinMaxDoubleIntegrated() const;

    /// The key curves as polynomials, already multiplied by the scalar. Valid only if `isOptimizedCurve` is
    /// set.
    MinMaxOptimizedPolyCurves polyCurves;
    /// Multiplies every value. It is the value itself of a constant.
    float scalar = 1;
    int16_t minMaxState = constant;
    /// Whoever changes the scalar, the state or a key curve sets this to the result of BuildCurves().
    bool isOptimizedCurve = false;
    MinMaxAnimationCurves editorCurves;
};

/// Returns whether a curve in `minMaxState` is drawn at random.
constexpr bool IsRandomState(int16_t minMaxState) {
    return minMaxState == MinMaxCurve::randomBetweenCurves ||
           minMaxState == MinMaxCurve::randomBetweenConstants;
}

/// Returns the value of a random curve that `r`, from 0 to 1, chooses.
constexpr float blendMinMax(float min, float max, float r) {
    return max * r + min * (1 - r);
}

/// Returns the curve's value at time `t`, which is normally from 0 to 1. `r`, from 0 to 1, chooses between
/// the minimum and the maximum of a random curve. NaN counts as the start.
float Evaluate(const MinMaxCurve& curve, float t, float r);

/// Builds the polynomial forms of `curves`. The minimum is built from the maximum curve unless the state is
/// random. Returns false if a curve does not fit.
bool BuildCurves(MinMaxOptimizedPolyCurves* polys, const MinMaxAnimationCurves& curves, float scalar,
                 int16_t minMaxState);
bool BuildCurves(MinMaxPolyCurves* polys, const MinMaxAnimationCurves& curves, float scalar,
                 int16_t minMaxState);

/// Extends `range`, a minimum (x) and a maximum (y), to include `value`.
void CalculateMinMax(engine::Vec2* range, float value);

/// Makes both a constant: `curve` with keys at 0 and 1, and `poly` as its polynomial form.
void SetPolynomialCurveToValue(AnimationCurve* curve, OptimizedPolynomialCurve* poly, float value);

}  // namespace OPX
