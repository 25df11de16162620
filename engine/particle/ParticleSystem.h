#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/particle/ParticleEmitter.h"

namespace engine {

/// The engine's own particle systems.
class ParticleSystem : public ParticleEmitter {
public:
    using ExitCallback = std::function<void(const std::string& file, ParticleSystem* system)>;

    ParticleSystem();

    /// Null when the file is damaged.
    static ParticleSystem* create(const std::string& file);
    static ParticleSystem* createWithTotalParticles(int count);

    /// Scales how many particles each of these systems may have alive; 1 at first.
    static void setTotalParticleCountFactor(float factor);
    /// Those in the scene.
    static std::vector<ParticleSystem*> getAllParticleSystems();

    /// Called each time that a system read from a file leaves the scene. Returns the previous callback.
    ExitCallback setCbOnExit(ExitCallback callback);

protected:
    ~ParticleSystem() override;
    void notifyExit() override;

private:
    ExitCallback exitCallback_;
};

}  // namespace engine
