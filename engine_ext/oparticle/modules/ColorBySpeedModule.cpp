/*
 * Tints particles by where their total speed lies in the range, either many at once or a single
 * one. Both ways multiply the gradient's colour into the colour passed in.
 */
#include "engine_ext/oparticle/modules/ColorBySpeedModule.h"

#include "engine_ext/oparticle/modules/SpeedRange.h"
#include "engine_ext/oparticle/modules/TintParticles.h"

namespace OPX {

using engine::Color4B;

namespace {

// Both ways add the same offset to a particle's seed; if they differed, its random colour would
// depend on which one was used.
constexpr uint32_t seedOffset = 0x40EB95E4;

}  // namespace

void ColorBySpeedModule::Update(const ParticleSystemReadOnlyState& readOnlyState,
                                const ParticleSystemParticles& particles, std::vector<Color4B>& colors,
                                size_t from, size_t to) const {
    // Built once for the whole loop, whereas UpdateSingle() builds one on each call.
    const SpeedRange speeds(range, readOnlyState);
    tintParticles(gradient, seedOffset, particles, colors, from, to,
                  [&](size_t i) { return speeds.placeOf(totalVelocityOf(particles, i)); });
}

void ColorBySpeedModule::UpdateSingle(const ParticleSystemReadOnlyState& readOnlyState,
                                      const ParticleSystemParticle& particle, Color4B& color) const {
    const float place =
        SpeedRange(range, readOnlyState).placeOf(particle.velocity + particle.animatedVelocity);
    const uint8_t r = drawTint(particle.randomSeed + seedOffset);
    color = multiplyColors(color, gradient.Evaluate(place, r));
}

}  // namespace OPX
