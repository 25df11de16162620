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

    // ---- The integrals, with the operations of PolynomialCurve

    void Integrate();
    float EvaluateIntegrated(float t) const;
    engine::Vec2 FindMinMaxIntegrated() const;
    void DoubleIntegrate();
    float EvaluateDoubleIntegrated(float t) const;
    engine::Vec2 FindMinMaxDoubleIntegrated() const;

private:
    /// The first segment is read at t, the second at the time since timeValue_.
    CubicSegment segments_[2];
    /// The time after which the second segment holds.
    float timeValue_ = 1;
    /// Set by DoubleIntegrate(): the integral from 0 to that time.
    float velocityValue_ = 0;
};

}  // namespace OPX
