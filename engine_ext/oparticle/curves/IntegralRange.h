#pragma once

#include "engine/math/Geometry.h"
#include "engine_ext/oparticle/curves/CubicSegment.h"
#include "engine_ext/oparticle/curves/MinMaxCurve.h"

// How the polynomial curves find the lowest and the highest value of their integrals. `valueAt` returns the
// integral at a time.

namespace OPX {

/// Extends `range` by the extremes of an integral from `start` to `end`. `segment` is the integrated segment
/// between them.
template <typename Integral>
void addExtremesOfIntegral(engine::Vec2* range, const CubicSegment& segment, float start, float end,
                           Integral valueAt) {
    // The integral turns where the original curve is 0.
    float roots[3];
    const int count =
        CubicPolynomialRootsGeneric(roots, 4 * segment.a, 3 * segment.b, 2 * segment.c, segment.d);
    for (int root = 0; root < count; root++) {
        const float t = start + roots[root];
        if (t >= start && t < end)
            CalculateMinMax(range, valueAt(t));
    }
    CalculateMinMax(range, valueAt(end));
}

/// Returns the range of a double integral on [0, 1], from samples.
template <typename Integral>
engine::Vec2 sampleDoubleIntegral(Integral valueAt) {
    constexpr int samples = 20;
    engine::Vec2 range;
    for (int i = 1; i <= samples; i++)
        CalculateMinMax(&range, valueAt(static_cast<float>(i) / samples));
    return range;
}

}  // namespace OPX
