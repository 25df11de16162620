#pragma once

#include "engine/math/Geometry.h"
#include "engine_ext/oparticle/curves/AnimationCurve.h"
#include "engine_ext/oparticle/curves/CubicSegment.h"

namespace OPX {

/// A key curve over [0, 1] as at most two cubic segments: cheap enough to evaluate for every particle in
/// every frame.
class OptimizedPolynomialCurve {
public:
    /// Takes over `curve`, multiplied by `scale`. Returns false, and changes nothing, if the curve has more
    /// than three keys or does not run from 0 to 1.
    bool BuildOptimizedCurve(const AnimationCurve& curve, float scale);

    /// Returns the value at `t`, which must be in [0, 1].
    float Evaluate(float t) const {
        return t > timeValue_ ? segments_[1].Evaluate(t - timeValue_) : segments_[0].Evaluate(t);
    }

    /// Turns the curve into its integral, which is read with EvaluateIntegrated().
    void Integrate();
    /// Turns the curve into its double integral, which is read with EvaluateDoubleIntegrated().
    void DoubleIntegrate();
    float EvaluateIntegrated(float t) const;
    float EvaluateDoubleIntegrated(float t) const;

    /// Returns the lowest (x) and the highest (y) value of an integrated curve on [0, 1].
    engine::Vec2 FindMinMaxIntegrated() const;
    /// Returns the same of a double-integrated curve, from samples.
    engine::Vec2 FindMinMaxDoubleIntegrated() const;

private:
    /// The first segment is read at t, the second at t - timeValue_.
    CubicSegment segments_[2];
    /// The time at which the second segment takes over.
    float timeValue_ = 1;
    /// Of a double-integrated curve: the first integral at timeValue_.
    float velocityValue_ = 0;
};

}  // namespace OPX
