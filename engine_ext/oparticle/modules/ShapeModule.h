#pragma once

#include <cstddef>
#include <cstdint>

#include "engine/math/Mat4.h"
#include "engine_ext/oparticle/AABB.h"
#include "engine_ext/oparticle/ParticleRandom.h"
#include "engine_ext/oparticle/ParticleSystemModule.h"

namespace OPX {

class ParticleSystemParticles;
class ParticleSystemReadOnlyState;

/// Decides where in the emitter new particles start, and in which direction they move off.
class ShapeModule : public ParticleSystemModule {
public:
    /// The values of `type`. Any other value counts as `none`.
    enum Type : int32_t {
        sphere,
        sphereShell,
        hemisphere,
        hemisphereShell,
        cone,
        box,
        none,
        coneShell,
        coneVolume,
        coneVolumeShell,
        circle,
    };

    ShapeModule() { enabled = true; }

    /// Seeds the random stream.
    void AwakeFromLoad(const ParticleSystemReadOnlyState& readOnlyState);

    /// Moves the particles from `first` to the last one to their places in the shape, and turns their
    /// velocities. `matrix` takes directions of the node's space into the space of the particles, and
    /// flips them if the node is flipped.
    void Start(const ParticleSystemReadOnlyState& readOnlyState, ParticleSystemParticles& particles,
               const engine::Mat4& matrix, size_t first);

    /// Extends `bounds` by the shape and by the distances that the particles travel, `reach` being the
    /// shortest (x) and the longest (y).
    void CalculateProceduralBounds(AABB& bounds, engine::Vec3 scale, engine::Vec2 reach) const;

    int32_t type = cone;
    float radius = 1;
    /// How much of the radius emits, from the outside in: 1 is the whole volume or disc and 0 only its
    /// surface.
    float radiusThickness = 1;
    /// The angle between a cone's axis and its side, in degrees.
    float angle = 25;
    /// The length of the cones that emit from their volume.
    float length = 5;
    /// The part of a circle that emits, in degrees.
    float arc = 360;
    /// Whether a circle spreads the particles that start together evenly over its arc.
    bool burstSpread = false;
    /// The share of its part of the arc in which such a particle starts at random.
    float spreadSpaceThickness = 1;
    float boxX = 1;
    float boxY = 1;
    float boxZ = 1;
    /// Whether the particles move off in random directions, instead of those of the shape.
    bool randomDirection = false;

private:
    ParticleRandom random_;
};

}  // namespace OPX
