/*
 * Keeps the parallel arrays of a particle set in step. Resizing, merging, copying, swapping and
 * placing in outside memory all go through forEachArray(), which alone decides which arrays take
 * part and in what order. A new attribute therefore has to be added there, or its array would fall
 * out of line with the others.
 */
#include "engine_ext/oparticle/ParticleSystemParticles.h"

#include <algorithm>
#include <cassert>
#include <type_traits>
#include <utility>

namespace OPX {

// The order of the calls is also the memory layout that array_assign_external() produces. Which
// optional arrays take part depends on this set's settings, not on those of `other`.
template <typename Set, typename Action>
void ParticleSystemParticles::forEachArray(Set& other, Action action) {
    action(position, other.position);
    action(velocity, other.velocity);
    action(animatedVelocity, other.animatedVelocity);
    action(rotation, other.rotation);
    if (usesRotationalSpeed)
        action(rotationalSpeed, other.rotationalSpeed);
    action(size, other.size);
    action(color, other.color);
    action(randomSeed, other.randomSeed);
    action(lifetime, other.lifetime);
    action(startLifetime, other.startLifetime);
    for (int i = 0; i < numEmitAccumulators; ++i)
        action(emitAccumulator[i], other.emitAccumulator[i]);
}

void ParticleSystemParticles::array_resize(size_t count) {
    forEachArray(*this, [count](auto& array, auto&) { array.resize(count); });
}

void ParticleSystemParticles::array_merge_preallocated(const ParticleSystemParticles& source, size_t offset) {
    forEachArray(source, [offset](auto& array, const auto& added) {
        // With `offset` 10 and 5 added particles, this set must already hold at least 15.
        assert(offset + added.size() <= array.size());
        std::copy(added.begin(), added.end(), array.begin() + offset);
    });
}

void ParticleSystemParticles::element_assign(size_t to, size_t from) {
    forEachArray(*this, [to, from](auto& array, auto&) { array[to] = array[from]; });
}

void ParticleSystemParticles::element_swap(size_t a, size_t b) {
    forEachArray(*this, [a, b](auto& array, auto&) { std::swap(array[a], array[b]); });
}

void ParticleSystemParticlesTempData::element_swap(size_t a, size_t b) {
    std::swap(colors[a], colors[b]);
    std::swap(sizes[a], sizes[b]);
    if (!sheetIndex.empty())
        std::swap(sheetIndex[a], sheetIndex[b]);
}

void ParticleSystemParticles::SetUsesRotationalSpeed() {
    if (usesRotationalSpeed)
        return;
    usesRotationalSpeed = true;
    // While unused, the array is left out of array_resize(), so it has to get its length here.
    rotationalSpeed.assign(array_size(), 0);
}

void ParticleSystemParticles::SetUsesEmitAccumulator(int count) {
    count = std::min(count, maxEmitAccumulators);
    // Starts after the accumulators in use, so these keep the fractions they have gathered.
    for (int i = numEmitAccumulators; i < count; ++i)
        emitAccumulator[i].assign(array_size(), 0);
    numEmitAccumulators = count;
}

void ParticleSystemParticles::array_assign_external(void* block, size_t count) {
    auto* next = static_cast<std::byte*>(block);
    forEachArray(*this, [&next, count](auto& array, auto&) {
        using Element = std::remove_reference_t<decltype(array[0])>;
        // The arrays follow each other without padding: for 10 particles, `velocity` begins 10 *
        // sizeof(Vec3) bytes into the block.
        array.assign_external(reinterpret_cast<Element*>(next), count);
        next += count * sizeof(Element);
    });
}

}  // namespace OPX
