#pragma once

#include "engine/particle/ParticleArrays.h"

namespace engine {

/// The state of all particles of a system, with one array per attribute so that an update can process one
/// attribute at a time. Live particles are packed at the front.
class ParticleData : public ParticleArrays {
public:
    /// Allocates zeroed storage for `capacity` particles, discarding the previous contents.
    void allocate(size_t capacity);

    // x and y are relative to the start position, which is where the emitter was when the
    // particle was emitted.
    float* x = nullptr;
    float* y = nullptr;
    float* startX = nullptr;
    float* startY = nullptr;

    // Colour channels from 0 to 1, and their change per second.
    float* red = nullptr;
    float* green = nullptr;
    float* blue = nullptr;
    float* alpha = nullptr;
    float* redChange = nullptr;
    float* greenChange = nullptr;
    float* blueChange = nullptr;
    float* alphaChange = nullptr;

    float* size = nullptr;
    float* sizeChange = nullptr;
    // Degrees, clockwise.
    float* rotation = nullptr;
    float* rotationChange = nullptr;
    // Seconds.
    float* timeToLive = nullptr;

    // Gravity mode.
    float* directionX = nullptr;
    float* directionY = nullptr;
    float* radialAccel = nullptr;
    float* tangentialAccel = nullptr;

    // Radius mode; angles in radians.
    float* angle = nullptr;
    float* angleChange = nullptr;
    float* radius = nullptr;
    float* radiusChange = nullptr;
};

}  // namespace engine
