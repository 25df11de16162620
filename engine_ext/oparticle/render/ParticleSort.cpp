/*
 * Puts the particles into drawing order in place. GenerateSortIndices gives each a key, std::sort
 * orders the keys, and Sort then swaps particles along the cycles of that permutation, taking
 * their looks along if given.
 */
#include "engine_ext/oparticle/render/ParticleSort.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine_ext/oparticle/render/ParticleSystemRendererData.h"

namespace OPX {
namespace {

float keyOf(const ParticleSystemParticles& particles, size_t i, int32_t mode, engine::Vec3 depthAxis) {
    // The time lived so far. Smaller keys come first, so ages 2 and 0.5 sort as 0.5, 2 or,
    // negated, as -2, -0.5.
    const float age = particles.startLifetime[i] - particles.lifetime[i];
    switch (mode) {
        case SortByDepth:
            return particles.position[i].dot(depthAxis);
        case SortYoungestFirst:
            return age;
        default:
            return -age;
    }
}

}  // namespace

void GenerateSortIndices(std::vector<ParticleSort>& order, engine::Vec3 depthAxis,
                         const ParticleSystemParticles& particles, int32_t mode) {
    order.resize(particles.array_size());
    for (uint32_t i = 0; i < order.size(); i++) {
        const float key = keyOf(particles, i, mode, depthAxis);
        // NaN would break the strict ordering that std::sort requires.
        order[i] = {i, std::isnan(key) ? 0 : key};
    }
}

void Sort(const engine::Mat4& world, ParticleSystemParticles& particles, int32_t mode,
          std::vector<ParticleSort>& order, ParticleSystemParticlesTempData* tempData) {
    if (mode < SortByDepth || mode > SortOldestFirst)
        return;
    // The third row of `world` yields a position's world z, apart from the offset that all
    // particles share.
    GenerateSortIndices(order, {world.m[2], world.m[6], world.m[10]}, particles, mode);
    std::sort(order.begin(), order.end(), ParticleSort::CompareValue);

    // Place k is for the particle at order[k].index. Follow each cycle of places back to its start.
    for (uint32_t start = 0; start < order.size(); start++) {
        uint32_t place = start;
        while (order[place].index != start) {
            // Marks the place as done, so later starts skip it. For the indices 2, 0, 1 the swaps
            // are 0 with 2 and then 2 with 1.
            const uint32_t from = std::exchange(order[place].index, place);
            particles.element_swap(place, from);
            if (tempData)
                tempData->element_swap(place, from);
            place = from;
        }
        order[place].index = place;
    }
}

}  // namespace OPX
