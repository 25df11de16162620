// How a particle system starts particles, its own and those that a parent system's particles emit.

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/particle/ParticleMath.h"
#include "engine_ext/oparticle/OParticleSystem.h"
#include "engine_ext/oparticle/ParticleRandom.h"
#include "engine_ext/oparticle/modules/ModuleMath.h"
#include "engine_ext/oparticle/render/Matrix3x3f.h"
#include "engine_ext/oparticle/render/Transform.h"

namespace OPX {

using engine::Mat4;
using engine::Vec3;

namespace {

/// Separates the random stream of the start speed from those of the modules.
constexpr uint32_t speedSeed = 0x96AA4DE3;

/// Returns the transform that moves the origin to `position` and turns the z axis towards `direction`.
Mat4 lookAlong(Vec3 direction, Vec3 position) {
    const Vec3 forward = direction.normalized();
    // An up vector of z would be parallel to a direction along z, so up moves over to y as the
    // direction nears z: for {1, 0, 0} it is {0, 0, 1}, and for {0, 0, 1} it is {0, 1, 0}.
    const Vec3 up = LerpV({0, 0, 1}, {0, 1, 0}, std::abs(forward.z));
    Matrix3x3f rotation;
    LookRotationToMatrix(forward, up, &rotation);
    Mat4 result;
    converterMatrix(&result, rotation);
    result.m[12] = position.x;
    result.m[13] = position.y;
    result.m[14] = position.z;
    return result;
}

}  // namespace

// Asks the emission module how many particles fall between fromT and toT, and packs the answer
// into a batch with the emitter's matrix and velocity. A culled system merely records the batch,
// and UpdateProcedural creates its particles later. stepsLeft is the number of steps that still
// follow in this frame.
void OParticleSystem::emitFromModules(float fromT, float toT, float dt, int stepsLeft) {
    if (!_emissionModule.enabled)
        return;
    Batch batch;
    batch.amount = _emissionModule.Emit(_readOnlyState, _state.emissionState, _state.emitterVelocity, fromT,
                                        toT, dt, _readOnlyState.lengthInSec);
    // Copied after Emit, because StartParticles works out the births within the step from the
    // accumulator that Emit leaves.
    batch.emissionState = _state.emissionState;
    batch.matrix = GetEmitterMatrix(_readOnlyState, _state);
    batch.emitterVelocity = _state.emitterVelocity;
    batch.t = toT;
    batch.dt = dt;
    batch.stepsLeft = stepsLeft;
    if (_state.culled)
        StartParticlesProcedural(batch);
    else
        StartParticles(_particles, batch);
}

// Multiplies the direction that the start modules left in velocity by the start speed, so it must
// run once per new particle and after those modules. The random value depends on the particle's
// seed alone, so a recreated particle gets the same speed again. At t = 1 in a system of 5
// seconds, the curve is read at 0.2.
void OParticleSystem::setStartSpeeds(ParticleSystemParticles& particles, size_t from, float t) {
    const Vec3 scale = withoutFlips(_readOnlyState.globalScale);
    for (size_t i = from; i < particles.array_size(); ++i) {
        const float random = ParticleRandom(particles.randomSeed[i] + speedSeed).nextFloat();
        const float speed = Evaluate(_initialModule.startSpeed, t / _readOnlyState.lengthInSec, random);
        particles.velocity[i] = scaled(particles.velocity[i] * speed, scale);
    }
}

void OParticleSystem::StartParticles(ParticleSystemParticles& particles, const Batch& batch) {
    const size_t from = particles.array_size();
    const size_t limit = static_cast<size_t>(_initialModule.maxNumParticles);
    if (batch.amount.total <= 0 || from >= limit)
        return;
    // With 90 particles, a maximum of 100 and a batch of 20, count becomes 100 and the other 10
    // are dropped.
    size_t count = std::min(from + batch.amount.total, limit);
    particles.array_resize(count);
    _initialModule.Start(_readOnlyState, particles, batch.matrix, from, batch.t);
    if (_shapeModule.enabled)
        _shapeModule.Start(_readOnlyState, particles, batch.matrix, from);

    // The inherited velocity is added after this, so that the start speed does not multiply it.
    setStartSpeeds(particles, from, batch.t);
    const Vec3 inheritedVelocity = batch.emitterVelocity * _initialModule.inheritVelocity;
    for (size_t i = from; i < count; ++i)
        particles.velocity[i] = particles.velocity[i] + inheritedVelocity;

    // Let each particle live through the part of the step that follows its birth. Start with the last one:
    // the particles that take the places of dead ones have had their turns then.
    for (size_t i = count; i-- > from;) {
        const int number = static_cast<int>(i - from);
        // Continuous particles are spread over the step, while those of bursts get an age of 0.
        // With an accumulator of 0.5 and an inverse amount of 0.25, particle 1 has a share of
        // 0.375, which is 0.015 seconds of a step of 0.04.
        const float share = number < batch.amount.continuous
                                ? engine::toFraction((batch.emissionState.accumulator + number) *
                                                     batch.emissionState.inverseAmount)
                                : 0;
        const float age = share * batch.dt;
        UpdateModulesPreSimulationIncremental(particles, i, i + 1, age);
        // The emitter was further back when the particle was born.
        const float timeSinceBirth = age + static_cast<float>(batch.stepsLeft) * batch.dt;
        // For an age of 0.01, a step of 0.02 and 2 steps left, this moves the particle back by
        // 0.05 seconds of emitter movement.
        particles.position[i] = particles.position[i] - inheritedVelocity * timeSinceBirth;
        particles.lifetime[i] -= age;
        if (particles.lifetime[i] < 0) {
            KillParticle(particles, i, count);
            continue;
        }
        particles.position[i] = particles.position[i] + totalVelocityOf(particles, i) * age;
        if (particles.usesRotationalSpeed)
            particles.rotation[i] += particles.rotationalSpeed[i] * age;
        updateBirthSubEmitters(particles, i, i + 1, age);
    }
    // KillParticle lowers count but leaves the array's size alone, so the dead are cut off here.
    particles.array_resize(count);
}

// Removes particle i by moving the last one into its place, so the order of particles is not kept.
// The caller has to walk downwards, or it would skip the one that was moved, and has to resize the
// array to count afterwards. The death sub-emitters come first because they read the particle's
// data before it is overwritten.
void OParticleSystem::KillParticle(ParticleSystemParticles& particles, size_t i, size_t& count) {
    for (const ParticleSystemSubEmitterData& subEmitter : _state.deathSubEmitters) {
        // So short an interval contains the bursts at time 0, and nothing else.
        ParticleSystemEmissionState emissionState;
        RecordEmit(subEmitter, emissionState, particles, i, 0, 0.0001f, 1);
    }
    --count;
    particles.element_assign(i, count);
}

// Rebuilds both lists from the child nodes at each Update0, so a child that was added, hidden or
// changed takes effect at the next one.
void OParticleSystem::SetupSubEmitters() {
    _state.birthSubEmitters.clear();
    _state.deathSubEmitters.clear();
    for (engine::Node* const child : getChildren()) {
        auto* const system = dynamic_cast<OParticleSystem*>(child);
        if (!system || !system->isVisible() || !system->isSubEmitter())
            continue;
        // The child must not emit on its own clock: its particles come from RecordEmit, through
        // Emit.
        system->_state.stopEmitting = true;
        // The start delay counts from the birth of the parent's particles, and does not hold up the child's.
        system->_state.delayT = 0;
        const ParticleSystemReadOnlyState& settings = system->_readOnlyState;
        // A looping child goes on for as long as the parent's particle lives.
        const float length = settings.looping ? std::numeric_limits<float>::max() : settings.lengthInSec;
        const ParticleSystemSubEmitterData data{system, settings.startDelay, length};
        const int type = system->_subEmitterModule.subEmitterType;
        // A birth sub-emitter needs an accumulator in each parent particle, so those beyond
        // maxEmitAccumulators are left out. Death sub-emitters start from a fresh state and need
        // none.
        if (type == subTypeDeath)
            _state.deathSubEmitters.push_back(data);
        else if (type == subTypeBirth &&
                 _state.birthSubEmitters.size() < ParticleSystemParticles::maxEmitAccumulators)
            _state.birthSubEmitters.push_back(data);
    }
}

// Lets the particles in [from, to) emit for the dt seconds that they have just lived. Their
// lifetimes must already be reduced by dt. The index k ties a sub-emitter to its accumulator
// array, so SetUsesEmitAccumulator must have run for the present list.
void OParticleSystem::updateBirthSubEmitters(ParticleSystemParticles& particles, size_t from, size_t to,
                                             float dt) {
    for (size_t k = 0; k < _state.birthSubEmitters.size(); ++k) {
        const ParticleSystemSubEmitterData& subEmitter = _state.birthSubEmitters[k];
        dynamic_array<float>& accumulators = particles.emitAccumulator[k];
        for (size_t i = from; i < to; ++i) {
            // The age at the start of the step: with a start lifetime of 2, a lifetime of 1.5 left
            // and a dt of 0.1, it is 0.4.
            const float age = engine::notNegative(particles.startLifetime[i] - particles.lifetime[i] - dt);
            // The delay may end within the step.
            const float stepStart = age - subEmitter.startDelay;
            const float t = engine::notNegative(stepStart);
            // With a delay of 0.5, an age of 0.49 and a dt of 0.03, stepStart is -0.01, so t is 0
            // and 0.02 seconds remain for emitting. At an age of 0.4 the time is negative and the
            // particle is skipped.
            const float time = std::min(dt, stepStart + dt);
            if (time <= 0 || t >= subEmitter.lengthInSec)
                continue;
            // The remainder is kept per particle, so that a rate of less than one particle per
            // step still adds up to whole ones.
            ParticleSystemEmissionState emissionState{0, accumulators[i]};
            RecordEmit(subEmitter, emissionState, particles, i, t, time, subEmitter.lengthInSec);
            accumulators[i] = emissionState.accumulator;
        }
    }
}

// Works out what one parent particle emits through a child and passes it on as a command in world
// space. A child that no longer exists is skipped. The emission state is updated even when nothing
// is emitted, and updateBirthSubEmitters relies on that to save the remainder.
void OParticleSystem::RecordEmit(const ParticleSystemSubEmitterData& subEmitter,
                                 ParticleSystemEmissionState& emissionState,
                                 const ParticleSystemParticles& particles, size_t i, float t, float dt,
                                 float length) {
    OParticleSystem* const child = subEmitter.emitter.get();
    if (!child)
        return;
    SubEmitterEmitCommand command;
    command.position = particles.position[i];
    command.velocity = totalVelocityOf(particles, i);
    if (_readOnlyState.moveWithTransform) {
        command.position = _state.localToWorld.transformPoint(command.position);
        command.velocity = transformDirection(_state.localToWorld, command.velocity);
    }
    // The interval ends at length: for t = 0.98, a dt of 0.03 and a length of 1 it ends at 1, not
    // 1.01.
    command.amount = child->_emissionModule.Emit(_readOnlyState, emissionState, command.velocity, t,
                                                 std::min(t + dt, length), dt, length);
    if (command.amount.total == 0)
        return;
    command.emissionState = emissionState;
    command.inheritValues = inheritFrom(particles, i, t, child->_subEmitterModule);
    command.deltaTime = dt;
    command.time = t;
    child->Emit(command);
}

// Collects the values that the child's settings ask for, as they are at this moment. The particle
// arrays hold colour and size without the effect of the modules, which otherwise goes into
// temporary data for drawing, so it is applied to copies here.
SubEmitterInheritValues OParticleSystem::inheritFrom(const ParticleSystemParticles& particles, size_t i,
                                                     float t, const SubEmitterModule& heir) const {
    const ParticleSystemParticle particle{
        .velocity = particles.velocity[i],
        .animatedVelocity = particles.animatedVelocity[i],
        .randomSeed = particles.randomSeed[i],
        .lifetime = particles.lifetime[i],
        .startLifetime = particles.startLifetime[i],
    };
    SubEmitterInheritValues values;
    if (heir.Inherits(SubEmitterModule::inheritColor)) {
        values.color = particles.color[i];
        if (_colorModule.enabled)
            _colorModule.UpdateSingle(particle, values.color);
        if (_colorBySpeedModule.enabled)
            _colorBySpeedModule.UpdateSingle(_readOnlyState, particle, values.color);
    }
    if (heir.Inherits(SubEmitterModule::inheritSize)) {
        // The parent's render scale is taken out again, so that it is not handed on within the
        // size.
        values.size = engine::notNegative(particles.size[i] / _readOnlyState.GetRenderScale());
        if (_sizeModule.enabled)
            _sizeModule.UpdateSingle(particle, values.size);
        if (_sizeBySpeedModule.enabled)
            _sizeBySpeedModule.UpdateSingle(_readOnlyState, particle, values.size);
    }
    if (heir.Inherits(SubEmitterModule::inheritRotation))
        values.rotation = particles.rotation[i];
    if (heir.Inherits(SubEmitterModule::inheritLifetime))
        values.lifetime = particles.lifetime[i];
    if (heir.Inherits(SubEmitterModule::inheritDuration))
        values.duration = t;
    return values;
}

// Starts particles on behalf of a parent's particle, facing along its velocity. They go into the
// staging array and join the others at the next AddStagingBuffer.
void OParticleSystem::Emit(const SubEmitterEmitCommand& command) {
    // A system that has had no particles for a while does not know where its node is now.
    if (!_isManaged)
        Update0(0);

    Batch batch;
    batch.amount = command.amount;
    batch.emissionState = command.emissionState;
    batch.matrix = lookAlong(command.velocity, command.position) * flipOf(_readOnlyState.globalScale);
    batch.emitterVelocity = command.velocity;
    // The command is in world space, but such a system keeps its particles in its own, so both
    // matrix and velocity are converted.
    if (_readOnlyState.moveWithTransform) {
        batch.matrix = _state.worldToLocal * batch.matrix;
        batch.emitterVelocity = transformDirection(_state.worldToLocal, command.velocity);
    }
    // In a looping system of 5 seconds, a command time of 7 becomes 2.
    batch.t = _readOnlyState.looping ? std::fmod(command.time, _readOnlyState.lengthInSec) : command.time;
    batch.dt = command.deltaTime;

    // The inherited values hold for this batch alone. Without the reset below, they would carry
    // over to particles that the system starts later.
    _initialModule.SetInheritedParams(command.inheritValues);
    StartParticles(_stagingParticles, batch);
    _initialModule.SetInheritedParams({});
    KeepUpdating();
}

}  // namespace OPX
