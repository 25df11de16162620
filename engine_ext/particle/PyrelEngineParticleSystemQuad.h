#pragma once

#include "engine/particle/QuadParticleSystem.h"
#include "engine_ext/particle/PyrelEngineParticleSystem.h"

/// The node that scene files call "PyrelParticleSystem".
class PyrelEngineParticleSystemQuad : public engine::QuadParticleSystem<PyrelEngineParticleSystem> {
public:
    /// Creates an empty system with room for 150 particles.
    static PyrelEngineParticleSystemQuad* create();
    /// Creates a system from a property list file. Returns null if the file is damaged.
    static PyrelEngineParticleSystemQuad* create(const std::string& file);
    static PyrelEngineParticleSystemQuad* create(const engine::ValueMap& dictionary);
    static PyrelEngineParticleSystemQuad* createWithTotalParticles(int count);

    /// Switches to the frame named in setParticlyKeyInfo(), taken from one of `sheets`. Call this
    /// after textures have been merged. Does nothing if none of the sheets has the frame or the key
    /// info is disabled.
    void resetTextureByKeyInfo(const std::set<std::string>& sheets);
};
