#pragma once

#include <cstddef>
#include <vector>

#include "engine/math/Geometry.h"
#include "engine_ext/oparticle/ParticleSystemModule.h"
#include "engine_ext/oparticle/curves/MinMaxGradient.h"

namespace OPX {

class ParticleSystemParticles;
class ParticleSystemReadOnlyState;
struct ParticleSystemParticle;

/// Tints the particles by their speed as they are drawn.
class ColorBySpeedModule : public ParticleSystemModule {
public:
    /// Multiplies the colours of the particles [from, to).
    void Update(const ParticleSystemReadOnlyState& readOnlyState, const ParticleSystemParticles& particles,
                std::vector<engine::Color4B>& colors, size_t from, size_t to) const;
    /// Multiplies the colour of one particle.
    void UpdateSingle(const ParticleSystemReadOnlyState& readOnlyState,
                      const ParticleSystemParticle& particle, engine::Color4B& color) const;

    /// The colour over the range of speeds.
    MinMaxGradient gradient;
    /// The speeds at which the gradient starts and ends.
    engine::Vec2 range{0, 1};
};

}  // namespace OPX
