/*
 * Multiplies sizes by a factor read from the curve at each particle's age, for a range of
 * particles or for one alone.
 */
#include "engine_ext/oparticle/modules/SizeModule.h"

#include "engine_ext/oparticle/ParticleRandom.h"
#include "engine_ext/oparticle/modules/CurveReaders.h"
#include "engine_ext/oparticle/modules/ModuleMath.h"

namespace OPX {

namespace {

constexpr uint32_t seedOffset = 0x8D2C8431;

}  // namespace

void SizeModule::Update(const ParticleSystemParticles& particles, std::vector<float>& sizes, size_t from,
                        size_t to) const {
    withCurveReaders(chooseMode(curve), [&](auto read) {
        const auto factor = read(curve);
        for (size_t i = from; i < to; i++) {
            // The generator is made anew from the particle's seed, so r stays the same from call
            // to call and the size does not flicker between the curve's bounds.
            const float r = ParticleRandom(particles.randomSeed[i] + seedOffset).nextFloat();
            sizes[i] *= engine::notNegative(factor(ageOf(particles, i), r));
        }
    });
}

void SizeModule::UpdateSingle(const ParticleSystemParticle& particle, float& size) const {
    // Uses the same offset as Update, so both give a particle the same factor.
    const float r = ParticleRandom(particle.randomSeed + seedOffset).nextFloat();
    size *= engine::notNegative(Evaluate(curve, ageOf(particle), r));
}

}  // namespace OPX
