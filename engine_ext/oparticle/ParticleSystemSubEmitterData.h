#pragma once

#include <cstdint>

#include "engine/base/WeakPtr.h"
#include "engine/math/Geometry.h"
#include "engine_ext/oparticle/ParticleSystemEmissionState.h"
#include "engine_ext/oparticle/SubEmitterInheritValues.h"
#include "engine_ext/oparticle/modules/EmissionModule.h"

namespace OPX {

class OParticleSystem;

/// When a sub-emitter emits: from the birth of its parent's particles on, when they collide, or at their
/// death. Particles never collide, since there is nothing in their way.
enum ParticleSystemSubType : int32_t { subTypeBirth, subTypeCollision, subTypeDeath };

/// A child system that is fed by its parent's particles.
struct ParticleSystemSubEmitterData {
    engine::WeakPtr<OParticleSystem> emitter;
    /// The child emits from a parent's particle while its age is between `startDelay` and `startDelay` +
    /// `lengthInSec`. The length of a looping child is unlimited.
    float startDelay = 0;
    float lengthInSec = 0;
};

/// Tells a sub-emitter to start particles at one particle of its parent.
struct SubEmitterEmitCommand {
    /// Places the new particles within the step.
    ParticleSystemEmissionState emissionState;
    /// Place and speed of the parent's particle in world space.
    engine::Vec3 position;
    engine::Vec3 velocity;
    SubEmitterInheritValues inheritValues;
    EmissionModule::Amount amount;
    /// The length of the step, and the point of the sub-emitter's cycle at which it begins, in seconds.
    float deltaTime = 0;
    float time = 0;
};

}  // namespace OPX
