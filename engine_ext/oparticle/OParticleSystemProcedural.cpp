// What a particle system computes without simulating steps: the particles of a culled system, and bounds.

#include <algorithm>

#include "engine_ext/oparticle/OParticleSystem.h"
#include "engine_ext/oparticle/ParticleRandom.h"
#include "engine_ext/oparticle/modules/ModuleMath.h"

namespace OPX {

using engine::Vec3;

// Stores a short record from which UpdateProcedural can recreate the batch, instead of particles.
// Records count towards the maximum in full until they are removed: with a maximum of 100, records
// of 60 and 30 and a batch of 25, there is room for 10.
void OParticleSystem::StartParticlesProcedural(const Batch& batch) {
    int count = _initialModule.maxNumParticles;
    for (const ParticleSystemEmitReplay& replay : _state.emitReplay)
        count -= static_cast<int>(replay.numParticles);
    count = std::min(count, batch.amount.total);
    if (count <= 0)
        return;
    ParticleSystemEmitReplay replay;
    replay.t = batch.t;
    replay.emissionOffset = batch.emissionState.accumulator;
    // The seconds between two continuous particles: an inverse amount of 0.25 and a step of 0.04
    // give 0.01.
    replay.emissionGap = batch.emissionState.inverseAmount * batch.dt;
    replay.numParticles = count;
    replay.numContinuous = batch.amount.continuous;
    replay.randomSeed = GetGlobalRandomSeed();
    _state.emitReplay.push_back(replay);
}

// Rebuilds the particle array from the records each time, so nothing carries over in it from the
// frame before. The same seed gives a record's particles the same random values again, and only
// their age differs.
void OParticleSystem::UpdateProcedural() {
    const Vec3 gravity = _initialModule.GetGravity(_readOnlyState, _state);
    _particles.array_resize(0);
    for (ParticleSystemEmitReplay& replay : _state.emitReplay) {
        // The seed changes in a copy, so that the system's own settings keep theirs.
        ParticleSystemReadOnlyState settings = _readOnlyState;
        settings.randomSeed = replay.randomSeed;
        _initialModule.AwakeFromLoad(settings);
        // Take an unrelated stream, so that a particle's place does not depend on its colour. Streams with
        // similar seeds begin alike.
        settings.randomSeed = ParticleRandom(replay.randomSeed).next();
        _shapeModule.AwakeFromLoad(settings);

        // The particles of earlier records lie below this index and are finished, so the steps
        // below leave them alone.
        const size_t from = GetParticleCount();
        _initialModule.GenerateProcedural(_readOnlyState, _state, _particles, replay);
        if (_shapeModule.enabled)
            _shapeModule.Start(_readOnlyState, _particles, GetEmitterMatrix(_readOnlyState, _state), from);
        setStartSpeeds(_particles, from, replay.t);
        // The dead particles have taken their random values, so that the others keep theirs.
        size_t count = GetParticleCount();
        for (size_t i = count; i-- > from;) {
            if (_particles.lifetime[i] < 0) {
                _particles.element_assign(i, --count);
                continue;
            }
            const float age = _particles.startLifetime[i] - _particles.lifetime[i];
            // The path under constant gravity: after 2 seconds with a gravity of -10, the fall is
            // -20. The position comes first because it needs the velocity from before gravity has
            // changed it.
            _particles.position[i] =
                _particles.position[i] + _particles.velocity[i] * age + gravity * (0.5f * age * age);
            _particles.velocity[i] = _particles.velocity[i] + gravity * age;
        }
        _particles.array_resize(count);
        // A record without living particles is marked here and erased after the loop, since
        // erasing now would upset the iteration.
        if (count == from)
            replay.numParticles = 0;
    }
    std::erase_if(_state.emitReplay, [](const auto& replay) { return replay.numParticles == 0; });

    if (_rotationModule.enabled)
        _rotationModule.UpdateProcedural(_particles);
    if (_velocityModule.enabled)
        _velocityModule.UpdateProcedural(_readOnlyState, _state, _particles);
    if (_forceModule.enabled)
        _forceModule.UpdateProcedural(_readOnlyState, _state, _particles);
}

// Recomputes the box in _state.bounds and returns a reference to it, which the next call
// overwrites. A system that supports the procedural way gets a box from the extremes of its
// settings, and others get one around their present positions.
const AABB& OParticleSystem::UpdateBounds() {
    AABB& box = _state.bounds;
    box = {};
    if (GetParticleCount() == 0)
        return box;
    if (!CheckSupportsProcedural(*this)) {
        box.min = box.max = _particles.position[0];
        for (const Vec3 position : _particles.position)
            box.Include(position);
        return box;
    }
    const float lifetime = _initialModule.startLifetime.FindMinMax().y;
    // The shortest and longest way along z: speeds of 1 to 3, a lifetime of 2 and a scale of 1
    // give 2 and 6.
    const engine::Vec2 reach =
        _initialModule.startSpeed.FindMinMax() * (lifetime * _readOnlyState.GetRenderScale());
    box.Include({0, 0, reach.x});
    box.Include({0, 0, reach.y});
    if (_shapeModule.enabled)
        _shapeModule.CalculateProceduralBounds(box, _readOnlyState.globalScale, reach);

    // The particles may fall and be carried away from wherever they are in that box.
    const auto extend = [&box](Vec3 min, Vec3 max) {
        // The first Include may change the box, so both corners are taken from a copy. A height of
        // 0 to 5 and a fall of -20 give a range of -20 to 5.
        const AABB old = box;
        box.Include(old.min + min);
        box.Include(old.max + max);
    };
    const Vec3 fall = _initialModule.GetGravity(_readOnlyState, _state) * (0.5f * lifetime * lifetime);
    extend(fall, fall);
    if (_velocityModule.enabled) {
        const AABB way = _velocityModule.CalculateProceduralBounds(_state.localToWorld, lifetime);
        extend(way.min, way.max);
    }
    if (_forceModule.enabled) {
        const AABB way = _forceModule.CalculateProceduralBounds(_state.localToWorld, lifetime);
        extend(way.min, way.max);
    }
    return box;
}

}  // namespace OPX
