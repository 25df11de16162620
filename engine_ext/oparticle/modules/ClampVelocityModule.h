#pragma once

#include <cstddef>

#include "engine_ext/oparticle/ParticleSystemModule.h"
#include "engine_ext/oparticle/curves/MinMaxCurve.h"

namespace OPX {

class ParticleSystemParticles;
class ParticleSystemReadOnlyState;
struct ParticleSystemState;

/// Slows the particles down, by a speed limit and by drag.
class ClampVelocityModule : public ParticleSystemModule {
public:
    /// Changes the velocities of the particles [from, to) for a step of `dt` seconds. Animated velocities
    /// count for the limit and for the drag, but stay as they are.
    void Update(const ParticleSystemReadOnlyState& readOnlyState, const ParticleSystemState& state,
                ParticleSystemParticles& particles, size_t from, size_t to, float dt) const;

    /// The limit on each axis over the particle's life, used if `separateAxis` is set.
    MinMaxCurve x;
    MinMaxCurve y;
    MinMaxCurve z;
    /// The limit for the speed as a whole, used otherwise.
    MinMaxCurve magnitude;
    /// The speed that a particle loses in a second, over its life.
    MinMaxCurve drag;
    /// Whether the separate axes are those of the world, or of the node.
    bool inWorldSpace = false;
    bool separateAxis = false;
    /// Whether the drag is multiplied by the area of the particle.
    bool multiplyDragByParticleSize = false;
    /// Whether the drag is multiplied by the square of the particle's speed.
    bool multiplyDragByParticleVelocity = false;
    /// The share of a speed beyond the limit that is lost within a thirtieth of a second. There is no limit
    /// if this is 0 or less.
    float dampen = 1;

private:
    void limitAxes(const ParticleSystemReadOnlyState& readOnlyState, const ParticleSystemState& state,
                   ParticleSystemParticles& particles, size_t from, size_t to, float share) const;
    void limitSpeed(const ParticleSystemReadOnlyState& readOnlyState, ParticleSystemParticles& particles,
                    size_t from, size_t to, float share) const;
    void applyDrag(ParticleSystemParticles& particles, size_t from, size_t to, float dt) const;
};

}  // namespace OPX
