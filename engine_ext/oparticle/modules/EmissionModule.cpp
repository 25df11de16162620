#include "engine_ext/oparticle/modules/EmissionModule.h"

#include <algorithm>

#include "engine_ext/oparticle/modules/ModuleMath.h"

namespace OPX {

namespace {

/// The most particles that are started continuously in one interval.
constexpr float maxContinuous = 1'000'000;

/// Bursts fire this many seconds late. Many are set to a time at which a step ends, and the steps of a
/// sub-emitter join only to within rounding, so that such a burst could fire twice or never.
constexpr float burstDelay = 0.00005f;

/// Returns the whole particles among `amount` and those still owed, and keeps the fraction for the next
/// interval.
int32_t takeWhole(float amount, ParticleSystemEmissionState& emissionState) {
    amount = engine::notNegative(amount);
    const float due = std::min(emissionState.accumulator + amount, maxContinuous);
    const int32_t count = static_cast<int32_t>(due);
    emissionState.accumulator = due - static_cast<float>(count);
    emissionState.inverseAmount = amount < 0.0001f ? 1 : 1 / amount;
    return count;
}

/// Returns how many particles are started by the bursts that fire after `from` and until `to`.
int32_t countBursts(const EmissionModule& module, float from, float to) {
    int32_t count = 0;
    for (int i = 0; i < std::min(module.m_BurstCount, EmissionModule::maxBursts); i++) {
        const float time = module.time[i] + burstDelay;
        if (time > from && time <= to)
            count += module.cnt[i];
    }
    return count;
}

}  // namespace

EmissionModule::Amount EmissionModule::Emit(const ParticleSystemReadOnlyState& readOnlyState,
                                            ParticleSystemEmissionState& emissionState, engine::Vec3 velocity,
                                            float from, float to, float dt, float length) const {
    const auto rateAt = [&](float t) { return engine::notNegative(Evaluate(rate, t / length, 1)); };
    if (m_Type == overDistance) {
        const float distance = scaled(velocity, inverseScale(readOnlyState.globalScale)).length() * dt;
        const int32_t count = takeWhole(rateAt(to) * distance, emissionState);
        return {count, count};
    }
    from = std::max(from, 0.0f);
    to = std::max(to, 0.0f);
    float amount = 0;
    int32_t bursts = 0;
    if (to < from) {
        // The interval reaches into a new cycle. Count that part, and then the rest of the old cycle.
        amount = to * rateAt(to);
        bursts = countBursts(*this, 0, to);
        to = length;
        bursts += countBursts(*this, from, length + burstDelay);
    } else {
        bursts = countBursts(*this, from, to);
    }
    amount += (to - from) * rateAt(to);
    const int32_t count = takeWhole(amount, emissionState);
    return {count + bursts, count};
}

}  // namespace OPX
