#include "engine_ext/oparticle/modules/ColorBySpeedModule.h"

#include "engine_ext/oparticle/modules/GradientReader.h"
#include "engine_ext/oparticle/modules/SpeedRange.h"

namespace OPX {

using engine::Color4B;

namespace {

constexpr uint32_t seedOffset = 0x40EB95E4;

}  // namespace

void ColorBySpeedModule::Update(const ParticleSystemReadOnlyState& readOnlyState,
                                const ParticleSystemParticles& particles, std::vector<Color4B>& colors,
                                size_t from, size_t to) const {
    const SpeedRange speeds(range, readOnlyState);
    const GradientReader reader(gradient);
    for (size_t i = from; i < to; i++) {
        const float place = speeds.placeOf(totalVelocityOf(particles, i));
        colors[i] = multiplyColors(colors[i], reader.at(place, particles.randomSeed[i] + seedOffset));
    }
}

void ColorBySpeedModule::UpdateSingle(const ParticleSystemReadOnlyState& readOnlyState,
                                      const ParticleSystemParticle& particle, Color4B& color) const {
    const float place =
        SpeedRange(range, readOnlyState).placeOf(particle.velocity + particle.animatedVelocity);
    const uint8_t r = GradientReader::byteOf(particle.randomSeed + seedOffset);
    color = multiplyColors(color, gradient.Evaluate(place, r));
}

}  // namespace OPX
