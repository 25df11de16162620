#pragma once

#include "engine/particle/ParticleArrays.h"

/// What a PyrelParticleSystem knows about its particles beyond engine::ParticleData. The same slot belongs to
/// the same particle in both. A "change" is the whole change over a particle's life, which a curve deals out.
class PyrelParticleDataExpansion : public engine::ParticleArrays {
public:
    /// Allocates zeroed storage for `count` particles, discarding the previous contents.
    void init(size_t count) {
        allocateArrays(count, {&startAlpha, &alphaChange,      &width,        &startWidth,    &widthChange,
                               &height,     &startHeight,      &heightChange, &startRotation, &rotationChange,
                               &life,       &lifeRate,         &lifePercent,  &frameIndex,    &startFrame,
                               &depth,      &depthSpeedFactor, &speedBoost,   &previousX,     &previousY});
    }

    float* startAlpha = nullptr;
    float* alphaChange = nullptr;
    float* width = nullptr;
    float* startWidth = nullptr;
    float* widthChange = nullptr;
    float* height = nullptr;
    float* startHeight = nullptr;
    float* heightChange = nullptr;
    // Degrees, clockwise.
    float* startRotation = nullptr;
    float* rotationChange = nullptr;

    // The time to live at birth in seconds, the percent of it that pass in a second, and the percent that
    // have passed.
    float* life = nullptr;
    float* lifeRate = nullptr;
    float* lifePercent = nullptr;

    // Whole numbers: the sprite frame that is shown, and the one that was shown at birth.
    float* frameIndex = nullptr;
    float* startFrame = nullptr;

    float* depth = nullptr;
    // Multiplies the curve of the depth speed.
    float* depthSpeedFactor = nullptr;
    // Added to the particle's speed 60 times a second.
    float* speedBoost = nullptr;

    // Where the particle was a frame ago. Only for particles that turn along their circle.
    float* previousX = nullptr;
    float* previousY = nullptr;
};
