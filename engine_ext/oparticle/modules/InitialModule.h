#pragma once

#include <cstddef>
#include <cstdint>

#include "engine/math/Mat4.h"
#include "engine_ext/oparticle/ParticleRandom.h"
#include "engine_ext/oparticle/ParticleSystemModule.h"
#include "engine_ext/oparticle/SubEmitterInheritValues.h"
#include "engine_ext/oparticle/curves/MinMaxCurve.h"
#include "engine_ext/oparticle/curves/MinMaxGradient.h"

namespace OPX {

class ParticleSystemParticles;
class ParticleSystemReadOnlyState;
struct ParticleSystemEmitReplay;
struct ParticleSystemState;

/// Gives new particles their start values, and applies gravity. Always enabled.
class InitialModule : public ParticleSystemModule {
public:
    InitialModule() { enabled = true; }

    /// Seeds the random stream.
    void AwakeFromLoad(const ParticleSystemReadOnlyState& readOnlyState);

    /// Sets all attributes of the particles from `fromIndex` to the last one. They start at the origin of
    /// `matrix` with a velocity of length 1 along its z axis. `t` is the point of the cycle, in seconds.
    void Start(const ParticleSystemReadOnlyState& readOnlyState, ParticleSystemParticles& particles,
               const engine::Mat4& matrix, size_t fromIndex, float t);

    /// Begins a step: applies gravity and clears what the other modules added in the last step.
    void Update(const ParticleSystemReadOnlyState& readOnlyState, const ParticleSystemState& state,
                ParticleSystemParticles& particles, size_t from, size_t to, float dt) const;

    /// Returns the acceleration by gravity, in the space of the particles.
    engine::Vec3 GetGravity(const ParticleSystemReadOnlyState& readOnlyState,
                            const ParticleSystemState& state) const;

    /// Adds the particles of `replay` with their start values. The lifetimes of those that have died are
    /// negative.
    void GenerateProcedural(const ParticleSystemReadOnlyState& readOnlyState,
                            const ParticleSystemState& state, ParticleSystemParticles& particles,
                            const ParticleSystemEmitReplay& replay);

    /// Sets what the following particles take over from a parent system's particle.
    void SetInheritedParams(const SubEmitterInheritValues& values) { inheritValues_ = values; }

    /// Seconds.
    MinMaxCurve startLifetime;
    MinMaxCurve startSpeed;
    MinMaxGradient startColor;
    MinMaxCurve startSize;
    /// Degrees.
    MinMaxCurve startRotation;
    /// A multiple of standard gravity.
    float gravityModifier = 0;
    /// The share of the emitter's velocity that new particles get.
    float inheritVelocity = 0;
    /// The most particles that may be alive at once. For a sub-emitter, the most that start in one frame.
    int32_t maxNumParticles = 1000;

private:
    void startParticle(ParticleSystemParticles& particles, size_t i, const engine::Mat4& matrix,
                       float cyclePlace, float renderScale);

    ParticleRandom random_;
    SubEmitterInheritValues inheritValues_;
};

}  // namespace OPX
