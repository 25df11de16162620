#pragma once

#include "engine/particle/ParticleSystem.h"
#include "engine/particle/QuadParticleSystem.h"

namespace engine {

/// The particle system that effects and scene files use.
class ParticleSystemQuad : public QuadParticleSystem<ParticleSystem> {
public:
    /// An empty system with room for 150 particles.
    static ParticleSystemQuad* create();
    /// Null when the file is damaged.
    static ParticleSystemQuad* create(const std::string& file);
    static ParticleSystemQuad* create(const ValueMap& dictionary);
    static ParticleSystemQuad* createWithTotalParticles(int count);

    /// After textures were merged: shows the named frame as these sheets have it, or else as the sheets it
    /// came from have it. Nothing changes when neither has.
    void resetTextureByKeyInfo(const std::set<std::string>& sheets);
};

}  // namespace engine
