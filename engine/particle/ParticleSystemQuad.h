#pragma once

#include "engine/particle/ParticleSystem.h"
#include "engine/particle/QuadParticleSystem.h"

namespace engine {

/// The particle system that effects and scene files use.
class ParticleSystemQuad : public QuadParticleSystem<ParticleSystem> {
public:
    /// Creates an empty system with capacity for 150 particles.
    static ParticleSystemQuad* create();
    /// Loads a system from a property list. Returns null if the file's content is invalid.
    static ParticleSystemQuad* create(const std::string& file);
    static ParticleSystemQuad* create(const ValueMap& dictionary);
    static ParticleSystemQuad* createWithTotalParticles(int count);

    /// Looks up the frame named in setParticlyKeyInfo() again, after textures were merged. Searches `sheets`
    /// first, then the frame's original sheets. Does nothing if the frame is in neither.
    void resetTextureByKeyInfo(const std::set<std::string>& sheets);
};

}  // namespace engine
