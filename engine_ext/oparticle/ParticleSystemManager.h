#pragma once

#include <vector>

#include "engine/base/Trackable.h"
#include "engine/base/WeakPtr.h"

namespace OPX {

class OParticleSystem;

/// Advances the particle systems once per frame.
class ParticleSystemManager : public engine::Trackable {
public:
    static ParticleSystemManager* getInstance();

    /// Adds a system that is not in the list yet. It stays there until it is removed, has played to its end
    /// or is destroyed.
    void Add(OParticleSystem* system);
    void Remove(OParticleSystem* system);

    /// Finishes the frame's simulation, if that has not happened yet.
    void SyncJobs();

private:
    ParticleSystemManager();

    template <typename Step>
    void updateEach(Step step);
    void updateAll();

    std::vector<engine::WeakPtr<OParticleSystem>> systems_;
    /// Whether a frame's simulation has begun and is not finished yet.
    bool updating_ = false;
};

}  // namespace OPX
