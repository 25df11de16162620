/*
 * Reads a rate from the curve at each particle's speed and adds it to the particle's rotational
 * speed, so it stacks with what other modules add.
 */
#include "engine_ext/oparticle/modules/RotationBySpeedModule.h"

#include "engine_ext/oparticle/ParticleRandom.h"
#include "engine_ext/oparticle/modules/CurveReaders.h"
#include "engine_ext/oparticle/modules/SpeedRange.h"

namespace OPX {

namespace {

constexpr uint32_t seedOffset = 0xDEC4AEA1;

}  // namespace

void RotationBySpeedModule::Update(const ParticleSystemReadOnlyState& readOnlyState,
                                   ParticleSystemParticles& particles, size_t from, size_t to) const {
    if (!particles.usesRotationalSpeed)
        return;
    const SpeedRange speeds(range, readOnlyState);
    withCurveReaders(chooseMode(curve), [&](auto read) {
        const auto rate = read(curve);
        for (size_t i = from; i < to; i++) {
            // With a range of 2 to 6 and a scale of 1, a speed of 5 gives (5 - 2) / 4 = 0.75.
            const float place = speeds.placeOf(totalVelocityOf(particles, i));
            const float r = ParticleRandom(particles.randomSeed[i] + seedOffset).nextFloat();
            particles.rotationalSpeed[i] += rate(place, r);
        }
    });
}

}  // namespace OPX
