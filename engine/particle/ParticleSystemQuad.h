#pragma once

#include "engine/particle/ParticleSystem.h"
#include "engine/particle/QuadParticleSystem.h"

namespace engine {

/// The particle system that effects and scene files use.
class ParticleSystemQuad : public QuadParticleSystem<ParticleSystemQuad, ParticleSystem> {
public:
    static constexpr const char* className = "ParticleSystemQuad";

    /// Looks up the frame named in setParticlyKeyInfo() again, after textures were merged. Searches `sheets`
    /// first, then the frame's original sheets. Does nothing if the frame is in neither.
    void resetTextureByKeyInfo(const std::set<std::string>& sheets);
};

}  // namespace engine
