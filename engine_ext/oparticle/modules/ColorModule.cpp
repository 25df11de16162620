#include "engine_ext/oparticle/modules/ColorModule.h"

#include "engine_ext/oparticle/modules/GradientReader.h"
#include "engine_ext/oparticle/modules/ModuleMath.h"

namespace OPX {

using engine::Color4B;

namespace {

constexpr uint32_t seedOffset = 0x591BC05C;

}  // namespace

void ColorModule::Update(const ParticleSystemParticles& particles, std::vector<Color4B>& colors, size_t from,
                         size_t to) const {
    const GradientReader reader(gradient);
    for (size_t i = from; i < to; i++) {
        const Color4B tint = reader.at(ageOf(particles, i), particles.randomSeed[i] + seedOffset);
        colors[i] = multiplyColors(colors[i], tint);
    }
}

void ColorModule::UpdateSingle(const ParticleSystemParticle& particle, Color4B& color) const {
    const uint8_t r = GradientReader::byteOf(particle.randomSeed + seedOffset);
    color = multiplyColors(color, gradient.Evaluate(ageOf(particle), r));
}

}  // namespace OPX
