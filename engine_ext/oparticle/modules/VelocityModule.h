#pragma once

#include <cstddef>

#include "engine/math/Mat4.h"
#include "engine_ext/oparticle/AABB.h"
#include "engine_ext/oparticle/ParticleSystemModule.h"
#include "engine_ext/oparticle/modules/VectorCurves.h"

namespace OPX {

class ParticleSystemParticles;
class ParticleSystemReadOnlyState;
struct ParticleSystemState;

/// Moves the particles at an additional velocity, which the curves give in units per second.
class VelocityModule : public ParticleSystemModule, public VectorCurves {
public:
    /// Adds to the animated velocities of the particles [from, to).
    void Update(const ParticleSystemReadOnlyState& readOnlyState, const ParticleSystemState& state,
                ParticleSystemParticles& particles, size_t from, size_t to) const;
    /// Moves all particles from where they would be without the module, and sets their animated velocities.
    void UpdateProcedural(const ParticleSystemReadOnlyState& readOnlyState, const ParticleSystemState& state,
                          ParticleSystemParticles& particles) const;
    /// Returns the box that contains all displacements within `lifetime` seconds.
    AABB CalculateProceduralBounds(const engine::Mat4& localToWorldNoScale, float lifetime) const;
};

}  // namespace OPX
