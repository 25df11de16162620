#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/particle/ParticleEmitter.h"

using PyrelParticleData = engine::ParticleData;

/// The particle systems that scene files and their timelines configure property by property. They take no
/// part in what is set for all of the engine's own systems.
class PyrelEngineParticleSystem : public engine::ParticleEmitter {
public:
    using ExitCallback = std::function<void(const std::string& file, PyrelEngineParticleSystem* system)>;

    PyrelEngineParticleSystem();

    /// Null when the file is damaged.
    static PyrelEngineParticleSystem* create(const std::string& file);
    static PyrelEngineParticleSystem* createWithTotalParticles(int count);

    /// Scales how many particles each of these systems may have alive; 1 at first.
    static void setTotalParticleCountFactor(float factor);
    /// Those in the scene.
    static std::vector<PyrelEngineParticleSystem*> getAllPyrelEngineParticleSystems();

    /// Called each time that a system read from a file leaves the scene.
    void setCbOnExit(const ExitCallback& callback) { exitCallback_ = callback; }

protected:
    ~PyrelEngineParticleSystem() override;
    void notifyExit() override;

private:
    ExitCallback exitCallback_;
};
