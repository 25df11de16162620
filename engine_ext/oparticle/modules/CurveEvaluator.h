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
    general,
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

/// Evaluates curves in one mode, with the arguments of Evaluate(). `t` must be in [0, 1].
template <ParticleSystemCurveEvalMode mode>
struct CurveEvaluator {
    float operator()(const MinMaxCurve& curve, float t, float r) const {
        if constexpr (mode == ParticleSystemCurveEvalMode::constant)
            return curve.scalar;
        else if constexpr (mode == ParticleSystemCurveEvalMode::optimized)
            return curve.polyCurves.max.Evaluate(t);
        else if constexpr (mode == ParticleSystemCurveEvalMode::optimizedRandom)
            return blendMinMax(curve.polyCurves.min.Evaluate(t), curve.polyCurves.max.Evaluate(t), r);
        else
            return Evaluate(curve, t, r);
    }
};

/// Calls `loop` with the evaluator for `mode`.
template <typename Loop>
void withEvaluator(ParticleSystemCurveEvalMode mode, Loop loop) {
    switch (mode) {
        case ParticleSystemCurveEvalMode::constant:
            return loop(CurveEvaluator<ParticleSystemCurveEvalMode::constant>());
        case ParticleSystemCurveEvalMode::optimized:
            return loop(CurveEvaluator<ParticleSystemCurveEvalMode::optimized>());
        case ParticleSystemCurveEvalMode::optimizedRandom:
            return loop(CurveEvaluator<ParticleSystemCurveEvalMode::optimizedRandom>());
        case ParticleSystemCurveEvalMode::general:
            return loop(CurveEvaluator<ParticleSystemCurveEvalMode::general>());
    }
}

}  // namespace OPX
