/*
 * Controls when a particle system runs, alone or together with the systems nested directly below
 * it. The playback flags in _state and the registration recorded in _isManaged decide this
 * together, since the ParticleSystemManager advances the system. Entering the scene prepares the
 * modules, may start playback, and registers a system that plays or has particles. Leaving the
 * scene unregisters it but keeps its particles and flags. Group commands climb to the topmost
 * system and walk down from there.
 */
#include "engine_ext/oparticle/OParticleSystem.h"

#include "engine/render/Material.h"
#include "engine/texture/Texture.h"
#include "engine_ext/oparticle/ParticleSystemManager.h"

namespace OPX {

namespace {

OParticleSystem* asParticleSystem(engine::Node* node) {
    return dynamic_cast<OParticleSystem*>(node);
}

}  // namespace

OParticleSystem* OParticleSystem::create() {
    return engine::create<OParticleSystem>();
}

OParticleSystem::~OParticleSystem() = default;

void OParticleSystem::onEnter() {
    AwakeFromLoad();
    Node::onEnter();
}

void OParticleSystem::onExit() {
    RemoveFromManager();
    Node::onExit();
}

void OParticleSystem::AddToManager() {
    if (_isManaged)
        return;
    // The node may have been moved in the meantime, which must not count as the emitter's velocity.
    followNode();
    ParticleSystemManager::getInstance()->Add(this);
    _isManaged = true;
}

void OParticleSystem::RemoveFromManager() {
    if (_isManaged)
        ParticleSystemManager::getInstance()->Remove(this);
    _isManaged = false;
}

void OParticleSystem::SyncJobs() {
    ParticleSystemManager::getInstance()->SyncJobs();
}

void OParticleSystem::AwakeFromLoad() {
    _initialModule.AwakeFromLoad(_readOnlyState);
    _shapeModule.AwakeFromLoad(_readOnlyState);
    followNode();
    if (_readOnlyState.playOnAwake)
        Play();
    // Leaving the scene keeps the state, so a system that was playing or still has particles
    // continues on re-entry, even without play on awake.
    if (_state.playing || GetParticleCount() > 0)
        AddToManager();
}

void OParticleSystem::Play() {
    if (isSubEmitter())
        return;
    _state.playing = true;
    _state.stopEmitting = false;
    _state.t = 0;
    _state.numLoops = 0;
    _state.accumulatedDt = 0;
    _state.emissionState = {};
    if (!_readOnlyState.prewarm)
        _state.delayT = _readOnlyState.startDelay;
    AddToManager();
}

void OParticleSystem::Clear() {
    _particles.array_resize(0);
    _stagingParticles.array_resize(0);
    _state.emitReplay.clear();
    // A system that still emits stays registered and fills up again.
    if (_state.stopEmitting) {
        _state.playing = false;
        RemoveFromManager();
    }
}

void OParticleSystem::KeepUpdating() {
    _state.playing = true;
    _state.stopEmitting = true;
    AddToManager();
}

void OParticleSystem::Cull() {
    _state.culled = true;
    Clear();
    // Clear() unregisters stopped systems only, so an emitting one has to be removed here.
    RemoveFromManager();
}

bool OParticleSystem::Retire() {
    // Staged particles count too, since they have yet to join the others.
    const bool isEmpty = GetParticleCount() == 0 && _stagingParticles.array_size() == 0;
    const bool isEmitting = _state.playing && !_state.stopEmitting;
    if (!isEmpty || isEmitting)
        return false;
    _state.playing = false;
    // Resets the flag without calling Remove(), which leaves dropping the system to the caller.
    _isManaged = false;
    return true;
}

template <typename Action>
void OParticleSystem::forEachInTree(Action action) {
    action(*this);
    for (engine::Node* const child : getChildren()) {
        if (OParticleSystem* const system = asParticleSystem(child))
            system->forEachInTree(action);
    }
}

// Recurses by itself instead of using forEachInTree(), because an invisible system must cut off
// its whole subtree.
void OParticleSystem::AwakeFromLoadTree() {
    if (!isVisible())
        return;
    AwakeFromLoad();
    for (engine::Node* const child : getChildren()) {
        if (OParticleSystem* const system = asParticleSystem(child))
            system->AwakeFromLoadTree();
    }
}

void OParticleSystem::PlayTree() {
    forEachInTree([](OParticleSystem& system) { system.Play(); });
}

void OParticleSystem::StopTree() {
    forEachInTree([](OParticleSystem& system) { system.Stop(); });
}

void OParticleSystem::ClearTree() {
    forEachInTree([](OParticleSystem& system) { system.Clear(); });
}

void OParticleSystem::StopAndClearTree() {
    // Stopping comes first, because Clear() ends playback and unregisters only if stopEmitting is
    // already set.
    StopTree();
    ClearTree();
}

void OParticleSystem::ClearAndPlayTree() {
    forEachInTree([](OParticleSystem& system) {
        system.Clear();
        system.AwakeFromLoad();
        system.Play();
    });
}

void OParticleSystem::PauseTree() {
    // The playing flag stays as it is, so ResumeTree() only has to register the system again.
    forEachInTree([](OParticleSystem& system) { system.RemoveFromManager(); });
}

void OParticleSystem::ResumeTree() {
    forEachInTree([](OParticleSystem& system) { system.AddToManager(); });
}

OParticleSystem* OParticleSystem::GetGroupRoot() {
    OParticleSystem* root = this;
    // A plain node ends the climb: if system A holds a plain node that holds system B, the root of
    // B is B itself.
    while (OParticleSystem* const parent = asParticleSystem(root->getParent()))
        root = parent;
    return root;
}

void OParticleSystem::triggerLumoraTimelineEvent(int event) {
    switch (event) {
        case 1:
            return ClearAndPlayGroup();
        case 2:
            return ClearGroup();
        case 3:
            return PauseGroup();
        case 4:
            return ResumeGroup();
        default:
            return;
    }
}

bool OParticleSystem::isSubEmitter() const {
    return _subEmitterModule.enabled && asParticleSystem(getParent());
}

}  // namespace OPX
