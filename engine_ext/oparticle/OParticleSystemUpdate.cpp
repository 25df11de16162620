// The simulation of a particle system: time passes in steps, and the modules move the particles.

#include <algorithm>
#include <cmath>

#include "engine/particle/ParticleEmitter.h"
#include "engine/particle/ParticleMath.h"
#include "engine_ext/oparticle/OParticleSystem.h"
#include "engine_ext/oparticle/render/Transform.h"

namespace OPX {

using engine::Vec3;

namespace {

/// A long frame is simulated in several steps of this many seconds at most.
constexpr float maxStep = 0.03f;
/// Shorter steps are left out.
constexpr float minStep = 0.00001f;
/// The most that a system's clock can advance in one frame, so that a huge speed does not stop the game.
constexpr float maxFrameTime = 3;

}  // namespace

// Refreshes both matrices together, so that they stay inverses of each other. They leave out the
// node's scale, which is stored in _readOnlyState.
void OParticleSystem::followNode() {
    _state.localToWorld = Transform::GetLocalToWorldMatrixNoScale(this);
    InvertMatrix4x4_General3D(_state.localToWorld, &_state.worldToLocal);
    _readOnlyState.SetGlobalScale(*this);
}

// Prepares a frame: it reads the node's transform, takes in staged particles and finds the
// sub-emitters. The old position has to be read before followNode replaces the matrix. With a dt
// of 0, as in Emit, the velocity is not recomputed, which avoids a division by zero. It is zero
// when particles move with the node, because they follow it anyway.
void OParticleSystem::Update0(float dt) {
    const Vec3 oldPosition = positionOf(_state.localToWorld);
    followNode();
    if (_readOnlyState.moveWithTransform)
        _state.emitterVelocity = {};
    else if (_state.playing && dt > 0.0001f)
        _state.emitterVelocity = (positionOf(_state.localToWorld) - oldPosition) * (1 / dt);

    AddStagingBuffer();
    SetupSubEmitters();
    // StartParticles can fill either array, and staged particles are merged into the main one, so
    // both need the same optional fields.
    for (ParticleSystemParticles* const particles : {&_particles, &_stagingParticles}) {
        if (_rotationModule.enabled || _rotationBySpeedModule.enabled)
            particles->SetUsesRotationalSpeed();
        particles->SetUsesEmitAccumulator(static_cast<int>(_state.birthSubEmitters.size()));
    }
}

void OParticleSystem::Update1(float dt) {
    const float time = std::min(engine::notNegative(_readOnlyState.speed * dt), maxFrameTime);
    // A time of 0.1 makes 4 steps of 0.025. The lower bound of 1 avoids dividing by zero when no
    // time has passed, and the next check then returns.
    const float step = time / std::max(std::ceil(time / maxStep), 1.0f);
    if (!_state.playing || step < minStep)
        return;
    _state.accumulatedDt += time;
    // Emission over distance happens once for the whole frame rather than in each step. For a
    // looping system of 5 seconds, an interval from 4.9 that lasts 0.2 ends at 0.1, so the end can
    // be lower than the start.
    if (_emissionModule.m_Type == EmissionModule::overDistance) {
        const float length = _readOnlyState.lengthInSec;
        const float end = _state.t + _state.accumulatedDt;
        emitFromModules(_state.t, _readOnlyState.looping ? std::fmod(end, length) : std::min(end, length),
                        time, 0);
    }

    Update1Incremental(step);
    if (_state.culled)
        UpdateProcedural();
}

// Uses up the start delay first, then runs as many whole steps as fit and keeps the rest for the
// next frame. With 0.1 seconds, a delay of 0.02 and a step of 0.025, it runs 3 steps and keeps
// 0.005.
void OParticleSystem::Update1Incremental(float step) {
    const float delay = std::min(_state.delayT, _state.accumulatedDt);
    if (delay > 0) {
        _state.delayT -= delay;
        _state.accumulatedDt -= delay;
    }
    const int stepCount = static_cast<int>(_state.accumulatedDt / step);
    for (int i = 1; i <= stepCount; ++i)
        simulateStep(step, stepCount - i);
    _state.accumulatedDt = engine::notNegative(_state.accumulatedDt - static_cast<float>(stepCount) * step);
}

// Advances the clock, then the living particles, and emits last. StartParticles already ages new
// particles for their part of the step, so emitting earlier would age them twice.
void OParticleSystem::simulateStep(float step, int stepsLeft) {
    const float fromT = _state.t;
    _state.Tick(_readOnlyState, step);
    if (!_readOnlyState.looping && _state.t >= _readOnlyState.lengthInSec)
        _state.stopEmitting = true;

    if (_state.culled) {
        // A culled system has no particles to move, so its records merely grow older.
        for (ParticleSystemEmitReplay& replay : _state.emitReplay)
            replay.aliveTime += step;
    } else {
        UpdateModulesPreSimulationIncremental(_particles, 0, GetParticleCount(), step);
        SimulateParticles(step);
        updateBirthSubEmitters(_particles, 0, GetParticleCount(), step);
    }
    if (_emissionModule.m_Type != EmissionModule::overDistance && !_state.stopEmitting)
        emitFromModules(fromT, _state.t, step, stepsLeft);
    AddStagingBuffer();
}

// Works on the range [from, to), so that StartParticles can use it for a single newborn particle.
// The clamp comes after velocity and force, and rotation by speed after the clamp, so a later
// module sees what the earlier ones did.
void OParticleSystem::UpdateModulesPreSimulationIncremental(ParticleSystemParticles& particles, size_t from,
                                                            size_t to, float dt) {
    _initialModule.Update(_readOnlyState, _state, particles, from, to, dt);
    if (_rotationModule.enabled)
        _rotationModule.Update(particles, from, to);
    if (_velocityModule.enabled)
        _velocityModule.Update(_readOnlyState, _state, particles, from, to);
    if (_forceModule.enabled)
        _forceModule.Update(_readOnlyState, _state, particles, from, to, dt);
    if (_clampVelocityModule.enabled)
        _clampVelocityModule.Update(_readOnlyState, _state, particles, from, to, dt);
    if (_rotationBySpeedModule.enabled)
        _rotationBySpeedModule.Update(_readOnlyState, particles, from, to);
}

void OParticleSystem::SimulateParticles(float dt) {
    size_t count = GetParticleCount();
    // Walking downwards means that the particle KillParticle moves into a gap has already been
    // aged.
    for (size_t i = count; i-- > 0;) {
        _particles.lifetime[i] -= dt;
        if (_particles.lifetime[i] < 0)
            KillParticle(_particles, i, count);
    }
    _particles.array_resize(count);

    for (size_t i = 0; i < count; ++i)
        _particles.position[i] =
            _particles.position[i] + (_particles.velocity[i] + _particles.animatedVelocity[i]) * dt;
    if (_particles.usesRotationalSpeed) {
        for (size_t i = 0; i < count; ++i)
            _particles.rotation[i] += _particles.rotationalSpeed[i] * dt;
    }
}

void OParticleSystem::Update2() {
    AddStagingBuffer();
}

// Moves the staged particles to the end of the main array and empties the staging array. Whatever
// exceeds the overall limit is dropped.
void OParticleSystem::AddStagingBuffer() {
    if (_stagingParticles.array_size() == 0)
        return;
    // A sub-emitter's own maximum holds for each frame alone.
    constexpr size_t limit = engine::ParticleEmitter::maxParticles;
    const size_t count = GetParticleCount();
    // The subtraction is unsigned, so count must not exceed limit. setInitialModuleMaxNumParticles
    // helps to keep this by clamping the maximum to the same value.
    _stagingParticles.array_resize(std::min(_stagingParticles.array_size(), limit - count));
    // The merge does not make room itself, so the array has to grow first.
    _particles.array_resize(count + _stagingParticles.array_size());
    _particles.array_merge_preallocated(_stagingParticles, count);
    _stagingParticles.array_resize(0);
}

void OParticleSystem::GetNumTiles(int& tilesX, int& tilesY) const {
    tilesX = tilesY = 1;
    if (_uvModule.enabled)
        _uvModule.GetNumTiles(tilesX, tilesY);
}

// Applies colour, size and sheet modules to copies for drawing. The particles keep their
// unmodified values, otherwise the effect would build up from frame to frame.
void OParticleSystem::UpdateModulesNonIncremental(ParticleSystemParticlesTempData& tempData) {
    const size_t count = GetParticleCount();
    tempData.colors.assign(_particles.color.begin(), _particles.color.end());
    tempData.sizes.assign(_particles.size.begin(), _particles.size.end());
    tempData.sheetIndex.resize(_uvModule.enabled ? count : 0);
    if (_colorModule.enabled)
        _colorModule.Update(_particles, tempData.colors, 0, count);
    if (_colorBySpeedModule.enabled)
        _colorBySpeedModule.Update(_readOnlyState, _particles, tempData.colors, 0, count);
    if (_sizeModule.enabled)
        _sizeModule.Update(_particles, tempData.sizes, 0, count);
    if (_sizeBySpeedModule.enabled)
        _sizeBySpeedModule.Update(_readOnlyState, _particles, tempData.sizes, 0, count);
    if (_uvModule.enabled) {
        _uvModule.Update(_particles, tempData.sheetIndex, 0, count);
        _uvModule.RefreshFrames(_renderer.data.m_Frames, _sheet);
    }
}

}  // namespace OPX
