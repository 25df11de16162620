#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/particle/ParticleEmitter.h"

namespace engine {

/// The base class of the engine's built-in particle systems.
class ParticleSystem : public ParticleEmitter {
public:
    using ExitCallback = std::function<void(const std::string& file, ParticleSystem* system)>;

    ParticleSystem();

    /// Loads a system from a property list. Returns null if the file's content is invalid.
    static ParticleSystem* create(const std::string& file);
    static ParticleSystem* createWithTotalParticles(int count);

    /// Scales the maximum number of live particles of every ParticleSystem. The default is 1.
    static void setTotalParticleCountFactor(float factor);
    /// Returns the systems that are in the scene.
    static std::vector<ParticleSystem*> getAllParticleSystems();

    /// Sets a callback that runs each time the system leaves the scene, provided that it was loaded from a
    /// file. Returns the previous callback.
    ExitCallback setCbOnExit(ExitCallback callback);

protected:
    ~ParticleSystem() override;
    void notifyExit() override;

private:
    ExitCallback exitCallback_;
};

}  // namespace engine
