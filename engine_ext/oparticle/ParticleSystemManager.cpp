/*
 * Takes the registered particle systems through three passes a frame: Update0 on all, Update1 on
 * all, then Update2 through SyncJobs(). Systems are held by weak pointers, so one that was
 * destroyed is skipped and later dropped from the list. The flag `updating_` links the last two
 * passes.
 */
#include "engine_ext/oparticle/ParticleSystemManager.h"

#include "engine/app/Director.h"
#include "engine/app/MainThread.h"
#include "engine/schedule/Scheduler.h"
#include "engine_ext/oparticle/OParticleSystem.h"

namespace OPX {

namespace {

float frameTime() {
    return engine::Director::getInstance()->getDeltaTime();
}

}  // namespace

ParticleSystemManager* ParticleSystemManager::getInstance() {
    // Not deleted anywhere, so the `this` held by the scheduled callback stays valid.
    static auto* const instance = new ParticleSystemManager();
    return instance;
}

ParticleSystemManager::ParticleSystemManager() {
    engine::mainScheduler().schedule([this](float) { updateAll(); }, this, 0, false,
                                     "ParticleSystemManager_update");
}

void ParticleSystemManager::Add(OParticleSystem* system) {
    systems_.emplace_back(system);
}

void ParticleSystemManager::Remove(OParticleSystem* system) {
    std::erase(systems_, system);
}

template <typename Step>
void ParticleSystemManager::updateEach(Step step) {
    // A step can start a sub-emitter, which then joins the end of the list.
    for (size_t i = 0; i < systems_.size(); ++i) {
        if (OParticleSystem* const system = systems_[i].get())
            step(*system);
    }
}

void ParticleSystemManager::updateAll() {
    const float dt = frameTime();
    updateEach([dt](OParticleSystem& system) { system.Update0(dt); });
    updating_ = true;
    updateEach([dt](OParticleSystem& system) { system.Update1(dt); });
    SyncJobs();
    // Erased only after the passes, since updateEach() walks the list by index.
    std::erase_if(systems_, [](const auto& system) { return !system || system->Retire(); });
}

void ParticleSystemManager::SyncJobs() {
    // A shorter frame is finished together with the next one.
    constexpr float minTime = 0.0001f;
    // After a frame of 0.00005 s the flag stays set, and Update2 waits until a later frame is long
    // enough.
    if (!updating_ || frameTime() < minTime)
        return;
    updateEach([](OParticleSystem& system) { system.Update2(); });
    updating_ = false;
}

}  // namespace OPX
