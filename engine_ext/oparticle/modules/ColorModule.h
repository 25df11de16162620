#pragma once

#include <cstddef>
#include <vector>

#include "engine_ext/oparticle/ParticleSystemModule.h"
#include "engine_ext/oparticle/curves/MinMaxGradient.h"

namespace OPX {

class ParticleSystemParticles;
struct ParticleSystemParticle;

/// Tints the particles over their lives as they are drawn.
class ColorModule : public ParticleSystemModule {
public:
    /// Multiplies the colours of the particles [from, to).
    void Update(const ParticleSystemParticles& particles, std::vector<engine::Color4B>& colors, size_t from,
                size_t to) const;
    /// Multiplies the colour of one particle.
    void UpdateSingle(const ParticleSystemParticle& particle, engine::Color4B& color) const;

    /// The colour over the particle's life.
    MinMaxGradient gradient;
};

}  // namespace OPX
