#pragma once

#include <cstddef>

#include "engine/math/Geometry.h"
#include "engine_ext/oparticle/curves/AnimationCurve.h"
#include "engine_ext/oparticle/curves/CubicSegment.h"

namespace OPX {

/// A key curve over [0, 1] as up to eight cubic segments, which can be integrated.
class PolynomialCurve {
public:
    static constexpr size_t maxSegments = 8;

    /// Returns whether `curve` fits into the segments. It needs an additional one if it does not start at 0,
    /// and another one if it does not end at 1.
    static bool IsValidCurve(const AnimationCurve& curve);

    /// Takes over `curve`, multiplied by `scale`. Returns false, and becomes 0 everywhere, if it does not
    /// fit.
    bool BuildCurve(const AnimationCurve& curve, float scale);

    /// Turns the curve into its integral, which only EvaluateIntegrated() and FindMinMaxIntegrated() can
    /// read.
    void Integrate();
    float EvaluateIntegrated(float t) const;
    /// Returns the lowest (x) and the highest (y) value on [0, 1].
    engine::Vec2 FindMinMaxIntegrated() const;

    /// Turns the curve into its double integral, which only the two functions below can read.
    void DoubleIntegrate();
    float EvaluateDoubleIntegrated(float t) const;
    /// Returns the lowest (x) and the highest (y) value on [0, 1], from samples.
    engine::Vec2 FindMinMaxDoubleIntegrated() const;

private:
    struct Segment {
        /// Read at the time since `start`.
        CubicSegment cubic;
        float start = 0;
        float end = 1;
        /// Set by integration: the integral and the double integral from 0 to `start`.
        float integral = 0;
        float doubleIntegral = 0;
    };

    void append(const CubicSegment& cubic, float end);
    const Segment& segmentAt(float t) const;

    Segment segments_[maxSegments];
    size_t segmentCount_ = 0;
};

}  // namespace OPX
