/*
 * Builds curves from a few numbers, both as keys and in the polynomial form that BuildCurves
 * derives from them, so that tests can evaluate them directly.
 */
#pragma once

#include <vector>

#include "engine_ext/oparticle/curves/MinMaxCurve.h"

// Curves for tests, complete with their polynomial forms.

namespace OPX {

inline AnimationCurve keyCurve(const std::vector<Keyframe>& keys) {
    AnimationCurve curve;
    curve.Assign(keys.data(), keys.data() + keys.size());
    return curve;
}

inline MinMaxCurve minMaxCurve(MinMaxCurve::State state, float scalar, const std::vector<Keyframe>& max,
                               const std::vector<Keyframe>& min = {}) {
    MinMaxCurve curve;
    curve.minMaxState = state;
    curve.scalar = scalar;
    curve.editorCurves = {keyCurve(max), keyCurve(min)};
    curve.isOptimizedCurve = BuildCurves(&curve.polyCurves, curve.editorCurves, scalar, state);
    return curve;
}

inline MinMaxCurve constant(float value) {
    return minMaxCurve(MinMaxCurve::constant, value, {});
}

inline MinMaxCurve between(float min, float max) {
    // The scalar is 1, so the single keys are the limits themselves.
    return minMaxCurve(MinMaxCurve::randomBetweenConstants, 1, {{0, max}}, {{0, min}});
}

/// Returns a curve that runs straight from one value to another.
inline MinMaxCurve straight(float from, float to) {
    // The slope out of the first key and into the second is the whole difference, as they are 1
    // apart: from 2 to 5 it is 3.
    return minMaxCurve(MinMaxCurve::curve, 1, {{0, from, 0, to - from}, {1, to, to - from, 0}});
}

}  // namespace OPX
