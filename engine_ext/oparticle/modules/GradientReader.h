#pragma once

#include "engine_ext/oparticle/ParticleRandom.h"
#include "engine_ext/oparticle/curves/MinMaxGradient.h"

namespace OPX {

/// Reads a gradient for many particles.
class GradientReader {
public:
    /// `gradient` must outlive the reader and not change.
    explicit GradientReader(const MinMaxGradient& gradient) : gradient_(gradient) {
        gradient.InitializeOptimized(&optimized_);
    }

    /// Returns the colour at `t`, from 0 to 1. `seed` chooses between the minimum and the maximum of a random
    /// colour.
    engine::Color4B at(float t, uint32_t seed) const {
        switch (gradient_.minMaxState) {
            case MinMaxGradient::gradient:
                return optimized_.max.Evaluate(t);
            case MinMaxGradient::randomBetweenGradients:
                return EvaluateRandomGradient(optimized_, t, byteOf(seed));
            default:
                return gradient_.Evaluate(t, byteOf(seed));
        }
    }

    static uint8_t byteOf(uint32_t seed) { return ParticleRandom::toByte(ParticleRandom(seed).next()); }

private:
    const MinMaxGradient& gradient_;
    OptimizedMinMaxGradient optimized_;
};

}  // namespace OPX
