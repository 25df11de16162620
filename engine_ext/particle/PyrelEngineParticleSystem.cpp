#include "engine_ext/particle/PyrelEngineParticleSystem.h"

using engine::ParticleEmitter;

namespace {

// Never destroyed, because the scenes that contain these systems are not destroyed at exit either.
engine::ParticleKind& kind() {
    static auto* const shared =
        new engine::ParticleKind{.prefersSpriteFrames = true, .alwaysRestartsWhenShown = true};
    return *shared;
}

}  // namespace

PyrelEngineParticleSystem::PyrelEngineParticleSystem() : ParticleEmitter(kind()) {}
PyrelEngineParticleSystem::~PyrelEngineParticleSystem() = default;

PyrelEngineParticleSystem* PyrelEngineParticleSystem::create(const std::string& file) {
    return engine::createWith<PyrelEngineParticleSystem>(&ParticleEmitter::initWithFile, file);
}

PyrelEngineParticleSystem* PyrelEngineParticleSystem::createWithTotalParticles(int count) {
    return engine::createWith<PyrelEngineParticleSystem>(&ParticleEmitter::initWithTotalParticles, count);
}

void PyrelEngineParticleSystem::setTotalParticleCountFactor(float factor) {
    kind().countFactor = factor;
}

std::vector<PyrelEngineParticleSystem*> PyrelEngineParticleSystem::getAllPyrelEngineParticleSystems() {
    return kind().listRunning<PyrelEngineParticleSystem>();
}

void PyrelEngineParticleSystem::notifyExit() {
    // Call a copy, because the callback may replace itself.
    const ExitCallback callback = exitCallback_;
    if (callback && !getPlistFile().empty())
        callback(getPlistFile(), this);
}
