/*
 * Spins particles in two ways: Update adds the curve's rate to the rotational speed step by step,
 * while UpdateProcedural finds the whole turn at once from the integrated curve and needs no
 * earlier steps.
 */
#include "engine_ext/oparticle/modules/RotationModule.h"

#include "engine_ext/oparticle/ParticleRandom.h"
#include "engine_ext/oparticle/modules/CurveReaders.h"
#include "engine_ext/oparticle/modules/ModuleMath.h"

namespace OPX {

namespace {

constexpr uint32_t seedOffset = 0x6AED452E;

}  // namespace

void RotationModule::Update(ParticleSystemParticles& particles, size_t from, size_t to) const {
    if (!particles.usesRotationalSpeed)
        return;
    withCurveReaders(chooseMode(curve), [&](auto read) {
        const auto rate = read(curve);
        for (size_t i = from; i < to; i++) {
            const float r = ParticleRandom(particles.randomSeed[i] + seedOffset).nextFloat();
            particles.rotationalSpeed[i] += rate(ageOf(particles, i), r);
        }
    });
}

void RotationModule::UpdateProcedural(ParticleSystemParticles& particles) const {
    const MinMaxPolyCurves angles = curve.Integrated();
    for (size_t i = 0; i < particles.array_size(); i++) {
        const float t = ageOf(particles, i);
        // The seed and offset match those in Update, so a particle draws the same r on both paths.
        const float r = ParticleRandom(particles.randomSeed[i] + seedOffset).nextFloat();
        // The integral runs over the normalized age, so the lifetime converts it to seconds: a
        // constant rate of 90 at half of a 4 second life gives 4 * 45 = 180.
        particles.rotation[i] += particles.startLifetime[i] * angles.EvaluateIntegrated(t, r);
    }
}

}  // namespace OPX
