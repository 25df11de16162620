/*
 * Tints particles by their age, either many at once or a single one, multiplying the gradient's
 * colour into the colour passed in.
 */
#include "engine_ext/oparticle/modules/ColorModule.h"

#include "engine_ext/oparticle/modules/TintParticles.h"

namespace OPX {

using engine::Color4B;

namespace {

// Shared by both ways, so that a particle's random tint is seeded alike in each.
constexpr uint32_t seedOffset = 0x591BC05C;

}  // namespace

void ColorModule::Update(const ParticleSystemParticles& particles, std::vector<Color4B>& colors, size_t from,
                         size_t to) const {
    tintParticles(gradient, seedOffset, particles, colors, from, to,
                  [&](size_t i) { return ageOf(particles, i); });
}

void ColorModule::UpdateSingle(const ParticleSystemParticle& particle, Color4B& color) const {
    const uint8_t r = drawTint(particle.randomSeed + seedOffset);
    color = multiplyColors(color, gradient.Evaluate(ageOf(particle), r));
}

}  // namespace OPX
