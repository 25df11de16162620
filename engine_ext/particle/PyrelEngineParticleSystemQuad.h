#pragma once

#include "engine/particle/QuadParticleSystem.h"
#include "engine_ext/particle/PyrelEngineParticleSystem.h"

/// The node that scene files call "PyrelParticleSystem".
class PyrelEngineParticleSystemQuad
    : public engine::QuadParticleSystem<PyrelEngineParticleSystemQuad, PyrelEngineParticleSystem> {
public:
    static constexpr const char* className = "PyrelEngineParticleSystemQuad";

    /// Switches to the frame named in setParticlyKeyInfo(), taken from one of `sheets`. Call this
    /// after textures have been merged. Does nothing if none of the sheets has the frame or the key
    /// info is disabled.
    void resetTextureByKeyInfo(const std::set<std::string>& sheets);
};
