#include "engine_ext/oparticle/ParticleSystemParticles.h"

#include <algorithm>
#include <utility>

namespace OPX {

template <typename Action>
void ParticleSystemParticles::forEachArray(ParticleSystemParticles& other, Action action) {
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

void ParticleSystemParticles::array_append(ParticleSystemParticles& source) {
    forEachArray(source, [](auto& array, const auto& added) {
        array.insert(array.end(), added.begin(), added.end());
    });
}

void ParticleSystemParticles::element_assign(size_t to, size_t from) {
    forEachArray(*this, [to, from](auto& array, auto&) { array[to] = array[from]; });
}

void ParticleSystemParticles::element_swap(size_t a, size_t b) {
    forEachArray(*this, [a, b](auto& array, auto&) { std::swap(array[a], array[b]); });
}

void ParticleSystemParticles::SetUsesRotationalSpeed() {
    if (usesRotationalSpeed)
        return;
    usesRotationalSpeed = true;
    rotationalSpeed.assign(array_size(), 0);
}

void ParticleSystemParticles::SetUsesEmitAccumulator(int count) {
    count = std::min(count, maxEmitAccumulators);
    for (int i = numEmitAccumulators; i < count; ++i)
        emitAccumulator[i].assign(array_size(), 0);
    numEmitAccumulators = count;
}

}  // namespace OPX
