#pragma once

#include <cmath>
#include <cstddef>

#include "engine/math/Color.h"
#include "engine/particle/ParticleMath.h"
#include "engine_ext/oparticle/ParticleSystemParticles.h"
#include "engine_ext/oparticle/ParticleSystemState.h"
#include "engine_ext/oparticle/render/Transform.h"

// What several modules compute in the same way.

namespace OPX {

/// Returns how far the particle is through its life, from 0 to 1.
inline float ageOf(const ParticleSystemParticles& particles, size_t i) {
    return engine::toFraction(NormalizedAge(particles.startLifetime[i], particles.lifetime[i]));
}
inline float ageOf(const ParticleSystemParticle& particle) {
    return engine::toFraction(NormalizedAge(particle.startLifetime, particle.lifetime));
}

/// Returns the velocity with which the particle moves in this step.
inline engine::Vec3 totalVelocityOf(const ParticleSystemParticles& particles, size_t i) {
    return particles.velocity[i] + particles.animatedVelocity[i];
}

/// Returns what undoes a scale. An axis whose scale is about 0 is left alone.
inline engine::Vec3 inverseScale(engine::Vec3 scale) {
    const auto invert = [](float factor) { return std::abs(factor) > 1e-5f ? 1 / factor : 1; };
    return {invert(scale.x), invert(scale.y), invert(scale.z)};
}

/// Returns `color` tinted by `tint`: white leaves a colour as it is.
constexpr engine::Color4B multiplyColors(engine::Color4B color, engine::Color4B tint) {
    const auto multiply = [](uint8_t a, uint8_t b) { return static_cast<uint8_t>((a * (b + 1)) >> 8); };
    return {multiply(color.r, tint.r), multiply(color.g, tint.g), multiply(color.b, tint.b),
            multiply(color.a, tint.a)};
}

/// Returns the transform that takes the emitter's space to the space of the particles. It has no scale, but
/// flips what the node flips.
inline engine::Mat4 GetEmitterMatrix(const ParticleSystemReadOnlyState& readOnlyState,
                                     const ParticleSystemState& state) {
    const engine::Mat4 flip = flipOf(readOnlyState.globalScale);
    return readOnlyState.moveWithTransform ? flip : state.localToWorld * flip;
}

/// Transforms of directions between the space of the particles and that of a module's curves.
struct TransformationMatrices {
    const engine::Mat4& toCurves;
    const engine::Mat4& toParticles;
};

/// Returns the transforms for curves that are in the space of the world, or of the node.
inline TransformationMatrices GetTransformationMatrices(const ParticleSystemReadOnlyState& readOnlyState,
                                                        const ParticleSystemState& state,
                                                        bool areCurvesInWorld) {
    const bool areParticlesInWorld = !readOnlyState.moveWithTransform;
    if (areParticlesInWorld == areCurvesInWorld)
        return {engine::Mat4::identity, engine::Mat4::identity};
    if (areParticlesInWorld)
        return {state.worldToLocal, state.localToWorld};
    return {state.localToWorld, state.worldToLocal};
}

/// Returns only the transform to the space of the particles.
inline const engine::Mat4& GetTransformationMatrix(const ParticleSystemReadOnlyState& readOnlyState,
                                                   const ParticleSystemState& state, bool areCurvesInWorld) {
    return GetTransformationMatrices(readOnlyState, state, areCurvesInWorld).toParticles;
}

}  // namespace OPX
