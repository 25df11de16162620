#pragma once

#include "engine/particle/QuadParticleSystem.h"
#include "engine_ext/particle/PyrelEngineParticleSystem.h"

/// The node of the type "PyrelParticleSystem" in scene files.
class PyrelEngineParticleSystemQuad : public engine::QuadParticleSystem<PyrelEngineParticleSystem> {
public:
    /// An empty system with room for 150 particles.
    static PyrelEngineParticleSystemQuad* create();
    /// Null when the file is damaged.
    static PyrelEngineParticleSystemQuad* create(const std::string& file);
    static PyrelEngineParticleSystemQuad* create(const engine::ValueMap& dictionary);
    static PyrelEngineParticleSystemQuad* createWithTotalParticles(int count);

    /// After textures were merged: shows the named frame as these sheets have it. Nothing changes when none
    /// has.
    void resetTextureByKeyInfo(const std::set<std::string>& sheets);
};
