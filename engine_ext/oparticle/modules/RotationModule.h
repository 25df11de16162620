#pragma once

#include <cstddef>

#include "engine_ext/oparticle/ParticleSystemModule.h"
#include "engine_ext/oparticle/curves/MinMaxCurve.h"

namespace OPX {

class ParticleSystemParticles;

/// Spins the particles at a speed that changes over their lives.
class RotationModule : public ParticleSystemModule {
public:
    /// Adds to the rotational speeds of the particles [from, to). Does nothing if `particles` has none.
    void Update(ParticleSystemParticles& particles, size_t from, size_t to) const;
    /// Turns all particles, which have their start rotations, as far as their ages require.
    void UpdateProcedural(ParticleSystemParticles& particles) const;

    /// Degrees per second over the particle's life.
    MinMaxCurve curve;
};

}  // namespace OPX
