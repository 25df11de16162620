#pragma once

#include "engine/math/Geometry.h"
#include "engine/particle/ParticleMath.h"
#include "engine_ext/oparticle/ParticleSystemReadOnlyState.h"
#include "engine_ext/oparticle/modules/ModuleMath.h"

namespace OPX {

/// Returns the factor (x) and the summand (y) that take a speed to its place in a range, which is 0 at the
/// start of the range and 1 at its end.
constexpr engine::Vec2 CalculateInverseLerpOffsetScale(engine::Vec2 range) {
    const float scale = 1 / (range.y - range.x);
    return {scale, -range.x * scale};
}

/// The range of speeds over which a module's curve or gradient is read.
class SpeedRange {
public:
    /// `range` holds the speeds at the start (x) and at the end (y).
    SpeedRange(engine::Vec2 range, const ParticleSystemReadOnlyState& readOnlyState)
        : inverseScale_(inverseScale(readOnlyState.globalScale)),
          low_(range.x),
          inverseLength_(CalculateInverseLerpOffsetScale(range).x) {}

    /// Returns the place of a velocity in the range, from 0 to 1. The system's scale does not count. If the
    /// range is a single speed, everything above it gives 1.
    float placeOf(engine::Vec3 velocity) const {
        return engine::toFraction((scaled(velocity, inverseScale_).length() - low_) * inverseLength_);
    }

private:
    engine::Vec3 inverseScale_;
    float low_;
    float inverseLength_;
};

}  // namespace OPX
