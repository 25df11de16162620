#pragma once

#include <cstddef>

#include "engine_ext/oparticle/ParticleSystemModule.h"
#include "engine_ext/oparticle/curves/MinMaxCurve.h"

namespace OPX {

class ParticleSystemParticles;
class ParticleSystemReadOnlyState;

/// Spins the particles at a speed that depends on how fast they move.
class RotationBySpeedModule : public ParticleSystemModule {
public:
    /// Adds to the rotational speeds of the particles [from, to). Does nothing if `particles` has none.
    void Update(const ParticleSystemReadOnlyState& readOnlyState, ParticleSystemParticles& particles,
                size_t from, size_t to) const;

    /// Degrees per second over the range of speeds.
    MinMaxCurve curve;
    /// The speeds at which the curve starts and ends.
    engine::Vec2 range{0, 1};
};

}  // namespace OPX
