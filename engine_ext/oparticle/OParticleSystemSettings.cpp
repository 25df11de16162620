#include <algorithm>

#include "engine/particle/ParticleEmitter.h"
#include "engine/particle/ParticleMath.h"
#include "engine_ext/oparticle/OParticleSystem.h"

namespace OPX {
namespace {

// Returns the highest value of a constant or of a random choice between constants, which is all that most
// systems use for their rate and lifetime.
float highestConstant(const MinMaxCurve& curve) {
    const auto& [max, min] = curve.editorCurves;
    if (curve.minMaxState != MinMaxCurve::randomBetweenConstants || max.GetKeys().empty() ||
        min.GetKeys().empty())
        return curve.scalar;
    return std::max(max.GetKeys()[0].value * curve.scalar, min.GetKeys()[0].value * curve.scalar);
}

}  // namespace

void OParticleSystem::setInitialModuleMaxNumParticles(int count) {
    _initialModule.maxNumParticles = std::clamp(count, 0, engine::ParticleEmitter::maxParticles);
}

void OParticleSystem::setEmissionModuleBurstData(const EmissionData& data) {
    const size_t burstCount = std::min<size_t>(data.bursts.size(), EmissionModule::maxBursts);
    _emissionModule.m_BurstCount = static_cast<uint8_t>(burstCount);
    float particles = highestConstant(_initialModule.startLifetime) * highestConstant(_emissionModule.rate);
    for (size_t i = 0; i < burstCount; i++) {
        _emissionModule.time[i] = data.bursts[i].time;
        _emissionModule.cnt[i] = data.bursts[i].count;
        particles += data.bursts[i].count;
    }
    // Make room now, so that the burst does not have to.
    allocMemory(engine::cutToWhole(particles, _initialModule.maxNumParticles));
}

}  // namespace OPX
