/*
 * Ties all built-in particle systems to one shared ParticleKind, which each constructor passes to
 * ParticleEmitter. The static functions use the same object, so the count factor and the list of
 * running systems concern them all. On exit, a system reports its file name to its callback, if it
 * has both.
 */
#include "engine/particle/ParticleSystem.h"

#include <utility>

namespace engine {

namespace {

// Never destroyed, like the scenes that contain its systems.
ParticleKind& kind() {
    // Created on the first call, so it is ready even for a system constructed during static
    // initialization.
    static ParticleKind* const shared = new ParticleKind{};
    return *shared;
}

}  // namespace

ParticleSystem::ParticleSystem() : ParticleEmitter(kind()) {}
ParticleSystem::~ParticleSystem() = default;

ParticleSystem* ParticleSystem::create(const std::string& file) {
    return createWith<ParticleSystem>(&ParticleEmitter::initWithFile, file);
}

ParticleSystem* ParticleSystem::createWithTotalParticles(int count) {
    return createWith<ParticleSystem>(&ParticleEmitter::initWithTotalParticles, count);
}

void ParticleSystem::setTotalParticleCountFactor(float factor) {
    kind().countFactor = factor;
}

std::vector<ParticleSystem*> ParticleSystem::getAllParticleSystems() {
    return kind().listRunning<ParticleSystem>();
}

ParticleSystem::ExitCallback ParticleSystem::setCbOnExit(ExitCallback callback) {
    return std::exchange(exitCallback_, std::move(callback));
}

void ParticleSystem::notifyExit() {
    // Call a copy, because the callback may replace itself.
    const ExitCallback callback = exitCallback_;
    if (callback && !getPlistFile().empty())
        callback(getPlistFile(), this);
}

}  // namespace engine
