#pragma once

#include <cstdint>

#include "engine/math/Geometry.h"
#include "engine_ext/oparticle/ParticleSystemEmissionState.h"
#include "engine_ext/oparticle/ParticleSystemModule.h"
#include "engine_ext/oparticle/curves/MinMaxCurve.h"

namespace OPX {

class ParticleSystemReadOnlyState;

/// Decides how many particles a system starts: continuously, and in bursts at fixed times of the cycle.
class EmissionModule : public ParticleSystemModule {
public:
    static constexpr uint8_t maxBursts = 4;

    /// The values of `m_Type`.
    enum Type : int32_t { overTime = 0, overDistance = 1 };

    /// A number of particles to start.
    struct Amount {
        /// All of them.
        int32_t total = 0;
        /// Those that are not part of a burst.
        int32_t continuous = 0;
    };

    EmissionModule() { enabled = true; }

    /// Returns how many particles are due in the interval [from, to] of a cycle of `length` seconds. `to` is
    /// the smaller one if a new cycle has begun in the interval. `dt` is the interval's length, and
    /// `velocity` the emitter's. `emissionState` carries fractions of a particle over to the next interval.
    Amount Emit(const ParticleSystemReadOnlyState& readOnlyState, ParticleSystemEmissionState& emissionState,
                engine::Vec3 velocity, float from, float to, float dt, float length) const;

    int32_t m_Type = overTime;
    /// Particles per second, or per unit of distance, over the cycle.
    MinMaxCurve rate;
    /// The bursts' times, in seconds from the start of the cycle, and their numbers of particles. Only the
    /// first `m_BurstCount` are in use.
    float time[maxBursts] = {};
    uint16_t cnt[maxBursts] = {30, 30, 30, 30};
    uint8_t m_BurstCount = 0;
};

}  // namespace OPX
