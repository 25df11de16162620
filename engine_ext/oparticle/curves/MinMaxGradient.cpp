/*
 * Picks a colour by the state, blending two colours or two gradients by r / 256, and prepares the
 * gradients for fast reading.
 */
#include "engine_ext/oparticle/curves/MinMaxGradient.h"

namespace OPX {

using engine::Color4B;

Color4B MinMaxGradient::Evaluate(float t, uint8_t r) const {
    switch (minMaxState) {
        case constant:
            return maxColor;
        case gradient:
            return maxGradient.Evaluate(t);
        case randomBetweenColors:
            return blendColors(minColor, maxColor, r);
        default:
            return blendColors(minGradient.Evaluate(t), maxGradient.Evaluate(t), r);
    }
}

void MinMaxGradient::InitializeOptimized(OptimizedMinMaxGradient* out) const {
    maxGradient.InitializeOptimized(&out->max);
    // In the other states `out->min` is left as it was, so EvaluateRandomGradient() may be used
    // only after preparing a gradient pair.
    if (minMaxState == randomBetweenGradients)
        minGradient.InitializeOptimized(&out->min);
}

Color4B EvaluateRandomGradient(const OptimizedMinMaxGradient& gradients, float t, uint8_t r) {
    return blendColors(gradients.min.Evaluate(t), gradients.max.Evaluate(t), r);
}

}  // namespace OPX
