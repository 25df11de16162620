#pragma once

#include "engine_ext/oparticle/ParticleSystemParticles.h"
#include "engine_ext/oparticle/ParticleSystemReadOnlyState.h"
#include "engine_ext/oparticle/ParticleSystemState.h"

namespace OPX {

/// What the modules work on: some particles, and the settings and state of a system at the origin of the
/// world.
struct ParticleSet {
    explicit ParticleSet(size_t count = 1) {
        readOnlyState.globalScale = {1, 1, 1};
        particles.SetUsesRotationalSpeed();
        particles.array_resize(count);
        for (size_t i = 0; i < count; i++) {
            particles.startLifetime[i] = particles.lifetime[i] = particles.size[i] = 1;
            particles.randomSeed[i] = static_cast<uint32_t>(i) * 7919;
        }
    }

    /// Sets how far all particles are through their lives.
    void setAge(float age) {
        for (size_t i = 0; i < particles.array_size(); i++)
            particles.lifetime[i] = particles.startLifetime[i] * (1 - age);
    }
    /// Turns the system's node about the z axis.
    void turnNode(float degrees) {
        state.localToWorld = engine::Mat4::rotation({0, 0, degrees});
        state.worldToLocal = state.localToWorld.inverted();
    }

    ParticleSystemReadOnlyState readOnlyState;
    ParticleSystemState state;
    ParticleSystemParticles particles;
};

}  // namespace OPX
