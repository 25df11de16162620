#pragma once

#include <cstddef>
#include <vector>

#include "engine_ext/oparticle/ParticleSystemModule.h"
#include "engine_ext/oparticle/curves/MinMaxCurve.h"

namespace OPX {

class ParticleSystemParticles;
class ParticleSystemReadOnlyState;
struct ParticleSystemParticle;

/// Scales the particles by their speed as they are drawn.
class SizeBySpeedModule : public ParticleSystemModule {
public:
    /// Multiplies the sizes of the particles [from, to).
    void Update(const ParticleSystemReadOnlyState& readOnlyState, const ParticleSystemParticles& particles,
                std::vector<float>& sizes, size_t from, size_t to) const;
    /// Multiplies the size of one particle.
    void UpdateSingle(const ParticleSystemReadOnlyState& readOnlyState,
                      const ParticleSystemParticle& particle, float& size) const;

    /// The factor over the range of speeds.
    MinMaxCurve curve;
    /// The speeds at which the curve starts and ends.
    engine::Vec2 range{0, 1};
};

}  // namespace OPX
