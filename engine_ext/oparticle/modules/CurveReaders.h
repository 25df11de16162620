#pragma once

#include "engine_ext/oparticle/curves/MinMaxCurve.h"

namespace OPX {

/// How the curves of a module are evaluated. Chosen once for many particles, so that their loop need not
/// distinguish between kinds of curves.
enum class ParticleSystemCurveEvalMode {
    constant,
    /// All curves have polynomial forms. Random ones give their maximum.
    optimized,
    /// The same, but the values are chosen between the minimum and the maximum.
    optimizedRandom,
    /// Any curves. Random constants give their maximum.
    general,
    /// Each curve as if it were alone.
    separate,
};

/// Returns the mode for one curve, or for several that are evaluated together. They are evaluated as random
/// ones only if all of them are random.
template <typename... Curves>
ParticleSystemCurveEvalMode chooseMode(const Curves&... curves) {
    if ((... && (curves.minMaxState == MinMaxCurve::constant)))
        return ParticleSystemCurveEvalMode::constant;
    if (!(... && curves.isOptimizedCurve))
        return ParticleSystemCurveEvalMode::general;
    return (... && IsRandomState(curves.minMaxState)) ? ParticleSystemCurveEvalMode::optimizedRandom
                                                      : ParticleSystemCurveEvalMode::optimized;
}

/// Makes functions that evaluate a curve in one mode, with the arguments `t`, from 0 to 1, and `r` of
/// Evaluate().
template <ParticleSystemCurveEvalMode mode>
struct CurveReaders {
    /// The function holds a copy of what it needs: the compiler can tell then that a loop does not change the
    /// curve by writing to particles.
    auto operator()(const MinMaxCurve& curve) const {
        if constexpr (mode == ParticleSystemCurveEvalMode::constant)
            return [value = curve.scalar](float, float) { return value; };
        else if constexpr (mode == ParticleSystemCurveEvalMode::optimized)
            return [max = curve.polyCurves.max](float t, float) { return max.Evaluate(t); };
        else if constexpr (mode == ParticleSystemCurveEvalMode::optimizedRandom)
            return [polys = curve.polyCurves](float t, float r) {
                return blendMinMax(polys.min.Evaluate(t), polys.max.Evaluate(t), r);
            };
        else if constexpr (mode == ParticleSystemCurveEvalMode::general)
            return [&curve](float t, float r) {
                return Evaluate(curve, t, curve.minMaxState == MinMaxCurve::randomBetweenConstants ? 1 : r);
            };
        else
            return [&curve](float t, float r) { return Evaluate(curve, t, r); };
    }
};

/// Calls `loop` with the CurveReaders of `mode`.
template <typename Loop>
void withCurveReaders(ParticleSystemCurveEvalMode mode, Loop loop) {
    switch (mode) {
        case ParticleSystemCurveEvalMode::constant:
            return loop(CurveReaders<ParticleSystemCurveEvalMode::constant>());
        case ParticleSystemCurveEvalMode::optimized:
            return loop(CurveReaders<ParticleSystemCurveEvalMode::optimized>());
        case ParticleSystemCurveEvalMode::optimizedRandom:
            return loop(CurveReaders<ParticleSystemCurveEvalMode::optimizedRandom>());
        case ParticleSystemCurveEvalMode::general:
            return loop(CurveReaders<ParticleSystemCurveEvalMode::general>());
        case ParticleSystemCurveEvalMode::separate:
            return loop(CurveReaders<ParticleSystemCurveEvalMode::separate>());
    }
}

}  // namespace OPX
