#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Geometry.h"
#include "engine_ext/oparticle/dynamic_array.h"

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
    /// Overwrites the particles from `offset` on with those of `source`, for which there must be room. Both
    /// sets must use the same optional arrays.
    void array_merge_preallocated(const ParticleSystemParticles& source, size_t offset);
    /// Overwrites particle `to` with particle `from`.
    void element_assign(size_t to, size_t from);
    void element_swap(size_t a, size_t b);

    /// Adds the array of rotational speeds, all 0. Does nothing if it is there already.
    void SetUsesRotationalSpeed();
    /// Adds emit accumulators, all 0, until there are `count`, or uses only the first `count` of them.
    void SetUsesEmitAccumulator(int count);

    // ---- Sets of particles in the caller's memory

    /// Makes this the set of the `count` particles in `block`: one array after the other, in the order in
    /// which they are declared below, without those that are not in use. The set frees its own memory and
    /// uses the block until it has to grow. The block must be aligned to 4 bytes.
    void array_assign_external(void* block, size_t count);
    /// Returns how many bytes of a block to reserve for each particle, whichever arrays are in use.
    static constexpr size_t GetParticleSize() { return 84; }

    /// In the node's space if the system moves with its node, and otherwise in world space, like the
    /// velocities.
    dynamic_array<engine::Vec3> position;
    /// Units per second.
    dynamic_array<engine::Vec3> velocity;
    /// What the modules add to the velocity in the current step.
    dynamic_array<engine::Vec3> animatedVelocity;
    /// Degrees.
    dynamic_array<float> rotation;
    /// Degrees per second. Only there if `usesRotationalSpeed` is set.
    dynamic_array<float> rotationalSpeed;
    /// Size and colour at birth. The modules change copies of them, in ParticleSystemParticlesTempData.
    dynamic_array<float> size;
    dynamic_array<engine::Color4B> color;
    /// Seeds the random streams of this particle.
    dynamic_array<uint32_t> randomSeed;
    /// Seconds left to live.
    dynamic_array<float> lifetime;
    dynamic_array<float> startLifetime;
    /// For each birth sub-emitter, the fraction of a particle that this one still owes. Only the first
    /// `numEmitAccumulators` arrays are in use.
    dynamic_array<float> emitAccumulator[maxEmitAccumulators];

    bool usesRotationalSpeed = false;
    int numEmitAccumulators = 0;

private:
    /// Calls `action` with each array in use and the same array of `other`, another set or this one.
    template <typename Set, typename Action>
    void forEachArray(Set& other, Action action);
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

    void element_swap(size_t a, size_t b);
};

}  // namespace OPX
