#pragma once

#include <cstddef>

#include "engine/math/Mat4.h"
#include "engine_ext/oparticle/AABB.h"
#include "engine_ext/oparticle/ParticleRandom.h"
#include "engine_ext/oparticle/ParticleSystemModule.h"
#include "engine_ext/oparticle/modules/VectorCurves.h"

namespace OPX {

class ParticleSystemParticles;
class ParticleSystemReadOnlyState;
struct ParticleSystemState;

/// Accelerates the particles by what the curves give, in units per second squared.
class ForceModule : public ParticleSystemModule, public VectorCurves {
public:
    /// Changes the velocities of the particles [from, to) for a step of `dt` seconds.
    void Update(const ParticleSystemReadOnlyState& readOnlyState, const ParticleSystemState& state,
                ParticleSystemParticles& particles, size_t from, size_t to, float dt);
    /// Moves all particles from where they would be without the force, and changes their velocities.
    void UpdateProcedural(const ParticleSystemReadOnlyState& readOnlyState, const ParticleSystemState& state,
                          ParticleSystemParticles& particles) const;
    /// Returns the box that contains all displacements within `lifetime` seconds.
    AABB CalculateProceduralBounds(const engine::Mat4& localToWorldNoScale, float lifetime) const;

    /// Whether random curves are drawn anew in every step. Otherwise each particle keeps its place between
    /// the minimum and the maximum.
    bool randomizePerFrame = false;

private:
    /// The draws of `randomizePerFrame`.
    ParticleRandom random_;
};

}  // namespace OPX
