#include "engine_ext/oparticle/render/ParticleSort.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine_ext/oparticle/render/ParticleSystemRendererData.h"

namespace OPX {
namespace {

float keyOf(const ParticleSystemParticles& particles, size_t i, int32_t mode, engine::Vec3 depthAxis) {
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

void Sort(const engine::Mat4& world, ParticleSystemParticles& particles, int32_t mode,
          std::vector<ParticleSort>& order) {
    if (mode < SortByDepth || mode > SortOldestFirst)
        return;
    const engine::Vec3 depthAxis(world.m[2], world.m[6], world.m[10]);
    const auto count = static_cast<uint32_t>(particles.array_size());
    order.resize(count);
    for (uint32_t i = 0; i < count; i++) {
        const float key = keyOf(particles, i, mode, depthAxis);
        order[i] = {i, std::isnan(key) ? 0 : key};
    }
    std::sort(order.begin(), order.end(), ParticleSort::CompareValue);

    // Place k is for the particle at order[k].index. Follow each cycle of places back to its start.
    for (uint32_t start = 0; start < count; start++) {
        uint32_t place = start;
        while (order[place].index != start) {
            const uint32_t from = std::exchange(order[place].index, place);
            particles.element_swap(place, from);
            place = from;
        }
        order[place].index = place;
    }
}

}  // namespace OPX
