/*
 * Multiplies sizes by a factor read from the curve at each particle's speed, either for a range of
 * particles or for a single one; both paths draw the same random number for the same seed, so
 * their results agree.
 */
#include "engine_ext/oparticle/modules/SizeBySpeedModule.h"

#include "engine_ext/oparticle/ParticleRandom.h"
#include "engine_ext/oparticle/modules/CurveReaders.h"
#include "engine_ext/oparticle/modules/SpeedRange.h"

namespace OPX {

namespace {

constexpr uint32_t seedOffset = 0xF3857F6F;

}  // namespace

void SizeBySpeedModule::Update(const ParticleSystemReadOnlyState& readOnlyState,
                               const ParticleSystemParticles& particles, std::vector<float>& sizes,
                               size_t from, size_t to) const {
    const SpeedRange speeds(range, readOnlyState);
    withCurveReaders(chooseMode(curve), [&](auto read) {
        const auto factor = read(curve);
        for (size_t i = from; i < to; i++) {
            const float r = ParticleRandom(particles.randomSeed[i] + seedOffset).nextFloat();
            // The result is a product, so sizes[i] must already hold a size, under the same index
            // as the particle. A curve that dips below zero gives 0 instead of a negative size.
            sizes[i] *= engine::notNegative(factor(speeds.placeOf(totalVelocityOf(particles, i)), r));
        }
    });
}

void SizeBySpeedModule::UpdateSingle(const ParticleSystemReadOnlyState& readOnlyState,
                                     const ParticleSystemParticle& particle, float& size) const {
    // This is the same sum that totalVelocityOf makes for the arrays.
    const float place =
        SpeedRange(range, readOnlyState).placeOf(particle.velocity + particle.animatedVelocity);
    const float r = ParticleRandom(particle.randomSeed + seedOffset).nextFloat();
    size *= engine::notNegative(Evaluate(curve, place, r));
}

}  // namespace OPX
