/*
 * Gives new particles their starting values and begins each step for the living ones. Start()
 * fills the slots from an index to the end of the arrays, which the caller must have resized
 * before. GenerateProcedural() does this itself and then ages the new particles to the moment of
 * the replay. Update() applies gravity and resets the animated values. Starting particles advances
 * the module's generator, so their number and order affect later ones.
 */
#include "engine_ext/oparticle/modules/InitialModule.h"

#include <algorithm>
#include <cmath>

#include "engine_ext/oparticle/modules/ModuleMath.h"

namespace OPX {

using engine::Mat4;
using engine::Vec3;

namespace {

/// Units per second squared.
constexpr float standardGravity = 9.8f;

}  // namespace

void InitialModule::AwakeFromLoad(const ParticleSystemReadOnlyState& readOnlyState) {
    // A seed of 0 stands for none and takes a global one instead.
    random_ = ParticleRandom(readOnlyState.randomSeed ? readOnlyState.randomSeed : GetGlobalRandomSeed());
}

void InitialModule::Start(const ParticleSystemReadOnlyState& readOnlyState,
                          ParticleSystemParticles& particles, const Mat4& matrix, size_t fromIndex, float t) {
    // An infinite duration means that no place in the cycle is inherited. The place is then t over
    // the length: 2 s into a cycle of 5 s gives 0.4.
    const float cyclePlace =
        std::isinf(inheritValues_.duration) ? t / readOnlyState.lengthInSec : inheritValues_.duration;
    for (size_t i = fromIndex; i < particles.array_size(); i++)
        startParticle(particles, i, matrix, cyclePlace, readOnlyState.GetRenderScale());
}

void InitialModule::startParticle(ParticleSystemParticles& particles, size_t i, const Mat4& matrix,
                                  float cyclePlace, float renderScale) {
    // One draw decides lifetime, size, rotation and colour together, so these vary in step. A
    // second draw becomes the particle's own seed, from which other modules derive theirs.
    const uint32_t draw = random_.next();
    const float r = ParticleRandom::toFloat(draw);
    particles.position[i] = matrix.transformPoint(Vec3());
    particles.velocity[i] = transformDirection(matrix, {0, 0, 1});
    particles.animatedVelocity[i] = {};
    particles.startLifetime[i] = particles.lifetime[i] =
        engine::notNegative(Evaluate(startLifetime, cyclePlace, r)) * inheritValues_.lifetime;
    particles.size[i] =
        engine::notNegative(Evaluate(startSize, cyclePlace, r)) * renderScale * inheritValues_.size;
    particles.rotation[i] = Evaluate(startRotation, cyclePlace, r) + inheritValues_.rotation;
    if (particles.usesRotationalSpeed)
        particles.rotationalSpeed[i] = 0;
    particles.color[i] =
        multiplyColors(startColor.Evaluate(cyclePlace, ParticleRandom::toByte(draw)), inheritValues_.color);
    particles.randomSeed[i] = random_.next();
    for (int k = 0; k < particles.numEmitAccumulators; k++)
        particles.emitAccumulator[k][i] = 0;
}

void InitialModule::Update(const ParticleSystemReadOnlyState& readOnlyState, const ParticleSystemState& state,
                           ParticleSystemParticles& particles, size_t from, size_t to, float dt) const {
    const Vec3 acceleration = GetGravity(readOnlyState, state) * dt;
    for (size_t i = from; i < to; i++) {
        particles.velocity[i] = particles.velocity[i] + acceleration;
        // Drops what the last step left, so whatever adds animated velocity has to run after this.
        particles.animatedVelocity[i] = {};
    }
    if (particles.usesRotationalSpeed)
        std::fill_n(particles.rotationalSpeed.data() + from, to - from, 0.0f);
}

Vec3 InitialModule::GetGravity(const ParticleSystemReadOnlyState& readOnlyState,
                               const ParticleSystemState& state) const {
    // Gravity points down the world's y axis and grows with the scale: a scale of 2 and a modifier
    // of 0.5 give -9.8. It is then turned into the particles' space.
    const Vec3 gravity(0, -standardGravity * readOnlyState.globalScale.y * gravityModifier, 0);
    return transformDirection(GetTransformationMatrix(readOnlyState, state, true), gravity);
}

void InitialModule::GenerateProcedural(const ParticleSystemReadOnlyState& readOnlyState,
                                       const ParticleSystemState& state, ParticleSystemParticles& particles,
                                       const ParticleSystemEmitReplay& replay) {
    const Mat4 matrix = GetEmitterMatrix(readOnlyState, state);
    const size_t first = particles.array_size();
    particles.array_resize(first + replay.numParticles);
    Start(readOnlyState, particles, matrix, first, replay.t);
    for (size_t k = 0; k < replay.numParticles; k++) {
        // Only the remaining lifetime shrinks; startLifetime stays, so the age can be told from
        // the two. The remainder may fall to 0 or below, and such particles are not removed here.
        particles.lifetime[first + k] -= replay.aliveTime;
        // Continuous particles come first and are spaced in time. With an offset of 0.5 and a gap
        // of 0.1 s, the one with k = 2 is 0.25 s older than a burst particle.
        if (k < replay.numContinuous)
            particles.lifetime[first + k] -=
                (replay.emissionOffset + static_cast<float>(k)) * replay.emissionGap;
    }
}

}  // namespace OPX
