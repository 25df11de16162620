#pragma once

#include "engine_ext/oparticle/ParticleRandom.h"
#include "engine_ext/oparticle/modules/CurveEvaluator.h"
#include "engine_ext/oparticle/modules/ModuleMath.h"
#include "engine_ext/oparticle/modules/VectorCurves.h"

namespace OPX {

/// Reads the vector of three curves for many particles, multiplied by the system's scale and turned into the
/// space of the particles.
class VectorReader {
public:
    /// The arguments must outlive the reader.
    VectorReader(const VectorCurves& curves, const ParticleSystemReadOnlyState& readOnlyState,
                 const ParticleSystemState& state)
        : curves_(curves),
          scale_(readOnlyState.globalScale),
          toParticles_(GetTransformationMatrix(readOnlyState, state, curves.inWorldSpace)) {}

    /// Returns the vector at the age `t`. `random` chooses the value of random curves.
    template <typename Evaluator>
    engine::Vec3 at(float t, ParticleRandom& random, Evaluator evaluate) const {
        const float x = evaluate(curves_.x, t, random.nextFloat());
        const float y = evaluate(curves_.y, t, random.nextFloat());
        const float z = evaluate(curves_.z, t, random.nextFloat());
        return transformDirection(toParticles_, scaled({x, y, z}, scale_));
    }

private:
    const VectorCurves& curves_;
    engine::Vec3 scale_;
    const engine::Mat4& toParticles_;
};

}  // namespace OPX
