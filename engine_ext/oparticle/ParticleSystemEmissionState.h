#pragma once

namespace OPX {

/// What an emission step leaves for the next one, and for the placing of the new particles within the step.
struct ParticleSystemEmissionState {
    /// 1 / the number of particles due in the last interval, fractions included, or 1 if that was about 0.
    float inverseAmount = 0;
    /// The fraction of a particle that is still owed.
    float accumulator = 0;
};

}  // namespace OPX
