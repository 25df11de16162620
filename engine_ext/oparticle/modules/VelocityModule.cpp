/*
 * Adds curve-driven velocities to particles, either step by step or together with a displacement
 * worked out directly from the age. Update changes just the animated velocities, while
 * UpdateProcedural also moves the positions by the integrals of the same curves. Both seed a
 * ParticleRandom alike and draw for x, y and z in that order, so a particle's random curves get
 * the same numbers in both.
 */
#include "engine_ext/oparticle/modules/VelocityModule.h"

#include "engine_ext/oparticle/modules/VectorReader.h"

namespace OPX {

using engine::Vec3;

namespace {

constexpr uint32_t seedOffset = 0xE0FBD834;

void addVelocities(const VectorCurves& curves, ParticleSystemCurveEvalMode mode,
                   const ParticleSystemReadOnlyState& readOnlyState, const ParticleSystemState& state,
                   ParticleSystemParticles& particles, size_t from, size_t to) {
    withCurveReaders(mode, [&](auto read) {
        const VectorReader velocity(read, curves, readOnlyState, state);
        for (size_t i = from; i < to; i++) {
            // Restarting from the particle's seed at each update makes its random choices last for
            // its whole life.
            ParticleRandom random(particles.randomSeed[i] + seedOffset);
            particles.animatedVelocity[i] =
                particles.animatedVelocity[i] + velocity.at(ageOf(particles, i), random);
        }
    });
}

}  // namespace

void VelocityModule::Update(const ParticleSystemReadOnlyState& readOnlyState,
                            const ParticleSystemState& state, ParticleSystemParticles& particles, size_t from,
                            size_t to) const {
    // One mode must serve all three curves, since VectorReader has a single reader type for them.
    addVelocities(*this, chooseMode(x, y, z), readOnlyState, state, particles, from, to);
}

void VelocityModule::UpdateProcedural(const ParticleSystemReadOnlyState& readOnlyState,
                                      const ParticleSystemState& state,
                                      ParticleSystemParticles& particles) const {
    const engine::Mat4& toParticles = GetTransformationMatrix(readOnlyState, state, inWorldSpace);
    const MinMaxPolyCurves distances[] = {x.Integrated(), y.Integrated(), z.Integrated()};
    for (size_t i = 0; i < particles.array_size(); i++) {
        const float t = ageOf(particles, i);
        ParticleRandom random(particles.randomSeed[i] + seedOffset);
        float distance[3];
        for (int axis = 0; axis < 3; axis++)
            distance[axis] = distances[axis].EvaluateIntegrated(t, random.nextFloat());
        // The integral runs over the age from 0 to 1, so the lifetime turns it into a distance: a
        // constant 3 at age 0.5 integrates to 1.5, and 4 seconds make that 6 units.
        particles.position[i] =
            particles.position[i] + transformDirection(toParticles, {distance[0], distance[1], distance[2]}) *
                                        particles.startLifetime[i];
    }
    addVelocities(*this, ParticleSystemCurveEvalMode::separate, readOnlyState, state, particles, 0,
                  particles.array_size());
}

AABB VelocityModule::CalculateProceduralBounds(const engine::Mat4& localToWorldNoScale,
                                               float lifetime) const {
    return FindBox(&MinMaxCurve::FindMinMaxIntegrated, lifetime, localToWorldNoScale);
}

}  // namespace OPX
