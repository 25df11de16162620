#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/particle/ParticleEmitter.h"

using PyrelParticleData = engine::ParticleData;

/// A particle system that scene files and their timelines configure property by property. The global settings
/// of the engine's own particle systems do not apply to it.
class PyrelEngineParticleSystem : public engine::ParticleEmitter {
public:
    using ExitCallback = std::function<void(const std::string& file, PyrelEngineParticleSystem* system)>;

    PyrelEngineParticleSystem();

    /// Creates a system from a property list file. Returns null if the file is damaged.
    static PyrelEngineParticleSystem* create(const std::string& file);
    static PyrelEngineParticleSystem* createWithTotalParticles(int count);

    /// Scales the maximum number of live particles in every system of this class. The default is 1.
    static void setTotalParticleCountFactor(float factor);
    /// Returns the systems of this class that are currently in the scene.
    static std::vector<PyrelEngineParticleSystem*> getAllPyrelEngineParticleSystems();

    /// Sets a callback that runs each time this system leaves the scene, provided it was loaded from a file.
    void setCbOnExit(const ExitCallback& callback) { exitCallback_ = callback; }

protected:
    ~PyrelEngineParticleSystem() override;
    void notifyExit() override;

private:
    ExitCallback exitCallback_;
};
