/*
 * Applies a force given by three curves, either step by step or in closed form. Update() adds
 * acceleration times dt to the velocities, while UpdateProcedural() adds the curves' integrals up
 * to each particle's age to velocity and position. The latter must therefore run once on freshly
 * generated particles, not repeatedly on the same ones.
 */
#include "engine_ext/oparticle/modules/ForceModule.h"

#include "engine_ext/oparticle/modules/VectorReader.h"

namespace OPX {

using engine::Vec3;

namespace {

constexpr uint32_t seedOffset = 0x12460F3B;

}  // namespace

void ForceModule::Update(const ParticleSystemReadOnlyState& readOnlyState, const ParticleSystemState& state,
                         ParticleSystemParticles& particles, size_t from, size_t to, float dt) {
    // Fresh draws need the separate mode, since the general one reads random constants as their
    // maximum.
    const auto mode = randomizePerFrame ? ParticleSystemCurveEvalMode::separate : chooseMode(x, y, z);
    withCurveReaders(mode, [&](auto read) {
        const VectorReader force(read, *this, readOnlyState, state);
        for (size_t i = from; i < to; i++) {
            ParticleRandom ownRandom(particles.randomSeed[i] + seedOffset);
            // The shared generator moves on with each use, so its results depend on the order of
            // the particles.
            ParticleRandom& random = randomizePerFrame ? random_ : ownRandom;
            particles.velocity[i] = particles.velocity[i] + force.at(ageOf(particles, i), random) * dt;
        }
    });
}

void ForceModule::UpdateProcedural(const ParticleSystemReadOnlyState& readOnlyState,
                                   const ParticleSystemState& state,
                                   ParticleSystemParticles& particles) const {
    const engine::Mat4& toParticles = GetTransformationMatrix(readOnlyState, state, inWorldSpace);
    const MinMaxPolyCurves velocities[] = {x.Integrated(), y.Integrated(), z.Integrated()};
    const MinMaxPolyCurves distances[] = {x.DoubleIntegrated(), y.DoubleIntegrated(), z.DoubleIntegrated()};
    for (size_t i = 0; i < particles.array_size(); i++) {
        const float t = ageOf(particles, i);
        const float lifetime = particles.startLifetime[i];
        ParticleRandom random(particles.randomSeed[i] + seedOffset);
        float velocity[3];
        float distance[3];
        for (int axis = 0; axis < 3; axis++) {
            // One draw serves both integrals of an axis, so that velocity and distance belong to
            // the same force.
            const float r = random.nextFloat();
            // The integrals run over age as a fraction of life, hence one factor of lifetime for
            // velocity and two for distance. A constant force of 2 at half of a life of 4 s gives
            // 2 * 0.5 * 4 = 4 and 2 * 0.125 * 16 = 4.
            velocity[axis] = velocities[axis].EvaluateIntegrated(t, r) * lifetime;
            distance[axis] = distances[axis].EvaluateDoubleIntegrated(t, r) * lifetime * lifetime;
        }
        particles.velocity[i] =
            particles.velocity[i] + transformDirection(toParticles, {velocity[0], velocity[1], velocity[2]});
        particles.position[i] =
            particles.position[i] + transformDirection(toParticles, {distance[0], distance[1], distance[2]});
    }
}

AABB ForceModule::CalculateProceduralBounds(const engine::Mat4& localToWorldNoScale, float lifetime) const {
    return FindBox(&MinMaxCurve::FindMinMaxDoubleIntegrated, lifetime * lifetime, localToWorldNoScale);
}

}  // namespace OPX
