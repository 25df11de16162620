#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/Mat4.h"
#include "engine_ext/oparticle/ParticleSystemParticles.h"

namespace OPX {

/// A particle's place in the drawing order. Particles with equal keys keep their order.
struct ParticleSort {
    uint32_t index;
    float key;

    static bool CompareValue(const ParticleSort& a, const ParticleSort& b) {
        return a.key < b.key || (a.key == b.key && a.index < b.index);
    }
};

/// Reorders `particles` by a ParticleSystemSortMode, or leaves them alone if `mode` is not one. `world` takes
/// the particles' positions to the world. `order` is scratch memory that the caller keeps for the next call.
/// If `tempData` is not null, it holds the particles' looks, which are reordered with them.
void Sort(const engine::Mat4& world, ParticleSystemParticles& particles, int32_t mode,
          std::vector<ParticleSort>& order, ParticleSystemParticlesTempData* tempData = nullptr);

/// Fills `order` with the particles as they are, and with the keys that one of the modes other than SortNone
/// sorts them by. `depthAxis` is the world's z axis in the space of the particles.
void GenerateSortIndices(std::vector<ParticleSort>& order, engine::Vec3 depthAxis,
                         const ParticleSystemParticles& particles, int32_t mode);

}  // namespace OPX
