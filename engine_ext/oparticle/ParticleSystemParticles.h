#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Geometry.h"

namespace OPX {

/// Returns how far a particle is through its life: 0 at birth and 1 at death. It is NaN for a particle that
/// was born with no time to live.
constexpr float NormalizedAge(float startLifetime, float lifetime) {
    return (startLifetime - lifetime) / startLifetime;
}

/// The particles of a system, as one array for each attribute. All arrays in use have the same length, and
/// index i is the same particle in each. The arrays never give memory back, so a set that has reached its
/// peak allocates nothing more.
class ParticleSystemParticles {
public:
    /// The most emit accumulators that a set can have.
    static constexpr int maxEmitAccumulators = 2;

    size_t array_size() const { return position.size(); }
    /// Changes the number of particles. The caller must set every attribute of new ones.
    void array_resize(size_t count);
    /// Adds copies of all particles of `source`, which must use the same optional arrays.
    void array_append(ParticleSystemParticles& source);
    /// Overwrites particle `to` with particle `from`.
    void element_assign(size_t to, size_t from);
    void element_swap(size_t a, size_t b);

    /// Adds the array of rotational speeds, all 0. Does nothing if it is there already.
    void SetUsesRotationalSpeed();
    /// Adds emit accumulators, all 0, until there are `count`, or uses only the first `count` of them.
    void SetUsesEmitAccumulator(int count);

    /// In the node's space if the system moves with its node, and otherwise in world space, like the
    /// velocities.
    std::vector<engine::Vec3> position;
    /// Units per second.
    std::vector<engine::Vec3> velocity;
    /// What the modules add to the velocity in the current step.
    std::vector<engine::Vec3> animatedVelocity;
    /// Degrees.
    std::vector<float> rotation;
    /// Degrees per second. Only there if `usesRotationalSpeed` is set.
    std::vector<float> rotationalSpeed;
    /// Size and colour at birth. The modules change copies of them, in ParticleSystemParticlesTempData.
    std::vector<float> size;
    std::vector<engine::Color4B> color;
    /// Seeds the random streams of this particle.
    std::vector<uint32_t> randomSeed;
    /// Seconds left to live.
    std::vector<float> lifetime;
    std::vector<float> startLifetime;
    /// For each birth sub-emitter, the fraction of a particle that this one still owes. Only the first
    /// `numEmitAccumulators` arrays are in use.
    std::vector<float> emitAccumulator[maxEmitAccumulators];

    bool usesRotationalSpeed = false;
    int numEmitAccumulators = 0;

private:
    /// Calls `action` with each array in use and the same array of `other`.
    template <typename Action>
    void forEachArray(ParticleSystemParticles& other, Action action);
};

/// One particle, for the modules' UpdateSingle().
struct ParticleSystemParticle {
    engine::Vec3 velocity;
    engine::Vec3 animatedVelocity;
    uint32_t randomSeed = 0;
    float lifetime = 0;
    float startLifetime = 0;
};

/// Colours, sizes and pictures of the particles as they are drawn. It is computed anew for every frame; the
/// renderer keeps it to reuse the memory.
struct ParticleSystemParticlesTempData {
    std::vector<engine::Color4B> colors;
    std::vector<float> sizes;
    /// How far each particle is through its texture animation. Empty unless the UV module is enabled.
    std::vector<float> sheetIndex;
};

}  // namespace OPX
