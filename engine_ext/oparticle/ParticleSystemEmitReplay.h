#pragma once

#include <cstddef>
#include <cstdint>

namespace OPX {

/// A batch of particles that a culled system computes anew in every frame.
struct ParticleSystemEmitReplay {
    /// The point of the cycle at which the batch was emitted.
    float t = 0;
    float aliveTime = 0;
    /// Place the continuous particles within the step that emitted them: number k is `emissionOffset` + k
    /// times `emissionGap` seconds older than `aliveTime`.
    float emissionOffset = 0;
    float emissionGap = 0;
    size_t numParticles = 0;
    /// How many of them, the first ones, were emitted continuously and not by a burst.
    size_t numContinuous = 0;
    /// Gives the particles the same random values in every frame.
    uint32_t randomSeed = 0;
};

}  // namespace OPX
