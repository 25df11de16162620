#pragma once

#include <cstddef>
#include <vector>

#include "engine_ext/oparticle/ParticleSystemModule.h"
#include "engine_ext/oparticle/curves/MinMaxCurve.h"

namespace OPX {

class ParticleSystemParticles;
struct ParticleSystemParticle;

/// Scales the particles over their lives as they are drawn.
class SizeModule : public ParticleSystemModule {
public:
    /// Multiplies the sizes of the particles [from, to).
    void Update(const ParticleSystemParticles& particles, std::vector<float>& sizes, size_t from,
                size_t to) const;
    /// Multiplies the size of one particle.
    void UpdateSingle(const ParticleSystemParticle& particle, float& size) const;

    /// The factor over the particle's life.
    MinMaxCurve curve;
};

}  // namespace OPX
