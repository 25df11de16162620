#pragma once

#include <cstdint>

#include "engine/math/Color.h"
#include "engine_ext/oparticle/curves/GradientNEW.h"

namespace OPX {

/// The prepared gradients of a MinMaxGradient.
struct OptimizedMinMaxGradient {
    OptimizedGradient max;
    /// Only set if the colour is drawn at random between two gradients.
    OptimizedGradient min;
};

/// A colour of a particle system that can be constant, follow a gradient, or be drawn at random between two
/// colours or two gradients. The default is the constant white.
struct MinMaxGradient {
    /// The values of `minMaxState`.
    enum State : uint16_t { constant = 0, gradient = 1, randomBetweenColors = 2, randomBetweenGradients = 3 };

    /// Returns the colour at `t`, from 0 to 1. `r` chooses between the minimum and the maximum of a random
    /// colour.
    engine::Color4B Evaluate(float t, uint8_t r) const;
    /// Prepares the gradients that the state uses.
    void InitializeOptimized(OptimizedMinMaxGradient* out) const;

    GradientNEW maxGradient;
    GradientNEW minGradient;
    engine::Color4B minColor;
    engine::Color4B maxColor;
    uint16_t minMaxState = constant;
};

/// Returns the colour between the two gradients at `t` that `r` chooses.
engine::Color4B EvaluateRandomGradient(const OptimizedMinMaxGradient& gradients, float t, uint8_t r);

}  // namespace OPX
