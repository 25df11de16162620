#pragma once

#include "engine_ext/oparticle/ParticleRandom.h"
#include "engine_ext/oparticle/modules/CurveReaders.h"
#include "engine_ext/oparticle/modules/ModuleMath.h"
#include "engine_ext/oparticle/modules/VectorCurves.h"

namespace OPX {

/// Reads the vector of three curves for many particles, multiplied by the system's scale and turned into the
/// space of the particles.
template <ParticleSystemCurveEvalMode mode>
class VectorReader {
public:
    VectorReader(CurveReaders<mode> read, const VectorCurves& curves,
                 const ParticleSystemReadOnlyState& readOnlyState, const ParticleSystemState& state)
        : x_(read(curves.x)),
          y_(read(curves.y)),
          z_(read(curves.z)),
          scale_(readOnlyState.globalScale),
          toParticles_(GetTransformationMatrix(readOnlyState, state, curves.inWorldSpace)),
          isTurned_(toParticles_ != engine::Mat4::identity) {}

    /// Returns the vector at the age `t`. `random` chooses the values of random curves.
    engine::Vec3 at(float t, ParticleRandom& random) const {
        const float x = x_(t, random.nextFloat());
        const float y = y_(t, random.nextFloat());
        const float z = z_(t, random.nextFloat());
        const engine::Vec3 vector = scaled({x, y, z}, scale_);
        return isTurned_ ? transformDirection(toParticles_, vector) : vector;
    }

private:
    using CurveReader = decltype(CurveReaders<mode>()(MinMaxCurve()));

    CurveReader x_;
    CurveReader y_;
    CurveReader z_;
    engine::Vec3 scale_;
    engine::Mat4 toParticles_;
    bool isTurned_;
};

}  // namespace OPX
