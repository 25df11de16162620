#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/Geometry.h"
#include "engine/math/Mat4.h"
#include "engine_ext/oparticle/AABB.h"
#include "engine_ext/oparticle/ParticleSystemEmissionState.h"
#include "engine_ext/oparticle/ParticleSystemEmitReplay.h"
#include "engine_ext/oparticle/ParticleSystemReadOnlyState.h"
#include "engine_ext/oparticle/ParticleSystemSubEmitterData.h"

namespace OPX {

/// The run-time state of a playing particle system.
struct ParticleSystemState {
    /// Advances the cycle's clock by one step.
    void Tick(const ParticleSystemReadOnlyState& readOnlyState, float dt);

    /// Time that has passed on the system's clock but is not simulated yet, in seconds.
    float accumulatedDt = 0;
    /// What is left of the start delay.
    float delayT = 0;
    bool playing = false;
    /// Whether the system starts no more particles. It stops playing when the last one has died.
    bool stopEmitting = false;
    /// Whether the system computes its particles anew in every frame. See OParticleSystem::Cull().
    bool culled = false;
    /// The number of completed cycles.
    uint32_t numLoops = 0;

    /// The node's place in the world without its scale, and the inverse.
    engine::Mat4 localToWorld = engine::Mat4::identity;
    engine::Mat4 worldToLocal = engine::Mat4::identity;
    /// Units per second. 0 if the particles move with the node.
    engine::Vec3 emitterVelocity;
    /// A box around the particles, in their own space. Only OParticleSystem::UpdateBounds() computes it.
    AABB bounds;
    /// Seconds since the cycle began.
    float t = 0;

    /// The children that emit at the birth and at the death of this system's particles. Collected anew in
    /// every frame.
    std::vector<ParticleSystemSubEmitterData> birthSubEmitters;
    std::vector<ParticleSystemSubEmitterData> deathSubEmitters;
    /// The particles of a culled system.
    std::vector<ParticleSystemEmitReplay> emitReplay;
    ParticleSystemEmissionState emissionState;
};

}  // namespace OPX
