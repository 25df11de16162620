#pragma once

#include <cstddef>

#include "engine/math/Geometry.h"
#include "engine_ext/oparticle/curves/AnimationCurve.h"
#include "engine_ext/oparticle/curves/CubicSegment.h"

namespace OPX {

/// A key curve over [0, 1] as up to eight cubic segments, which can be integrated. Built when it is needed.
class PolynomialCurve {
public:
    static constexpr size_t maxSegments = 8;

    /// Returns whether `curve` fits into the segments. A curve that does not start at 0 or end at 1 needs one
    /// more for each.
    static bool IsValidCurve(const AnimationCurve& curve);

    /// Takes over `curve`, multiplied by `scale`. Returns false, and becomes 0 everywhere, if it does not
    /// fit.
    bool BuildCurve(const AnimationCurve& curve, float scale);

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
    /// One segment, read at the time since its start.
    struct Piece {
        CubicSegment segment;
        float start = 0;
        float end = 0;
        /// The integral and the double integral from 0 to the start. Set by integration.
        float integral = 0;
        float doubleIntegral = 0;
    };

    const Piece* FindPiece(float t) const;
    void IntegrateToStarts();

    Piece pieces_[maxSegments];
    size_t segmentCount_ = 0;
};

}  // namespace OPX
