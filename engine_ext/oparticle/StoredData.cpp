/*
 * Copies stored curves and gradients into the objects that are evaluated at run time. The
 * functions for pairs with a minimum and a maximum call the simpler ones for each half, then copy
 * the mode and the constants. Key counts are limited on the way.
 */
#include "engine_ext/oparticle/StoredData.h"

#include <algorithm>

#include "engine_ext/oparticle/curves/MinMaxCurve.h"
#include "engine_ext/oparticle/curves/MinMaxGradient.h"

namespace OPX {

void TransferAnimationCurveFromData(AnimationCurve* curve, const AnimationCurveData& data, size_t maxKeys) {
    const KeyframeData* const keys = data.keyframes.data();
    curve->Assign(keys, keys + std::min(data.keyframes.size(), maxKeys));
    curve->SetPreInfinity(data.preInfinity);
    curve->SetPostInfinity(data.postInfinity);
}

void TransferGradientNEWFromData(GradientNEW* gradient, const GradientNEWData& data) {
    const size_t colors = std::min(data.colorKeys.size(), GradientNEW::maxKeys);
    const size_t alphas = std::min(data.alphaKeys.size(), GradientNEW::maxKeys);
    // Colour key i and alpha key i share the entry `key[i]` but have separate times. This loop
    // writes the whole entry with alpha 0, so it must run before the alpha loop.
    for (size_t i = 0; i < colors; i++) {
        gradient->key[i] = engine::toColor4B(data.colorKeys[i].color, 0);
        gradient->ctime[i] = data.colorKeys[i].time;
    }
    for (size_t i = 0; i < alphas; i++) {
        // Only the low byte is kept, so stored alphas must lie between 0 and 255.
        gradient->key[i].a = static_cast<uint8_t>(data.alphaKeys[i].alpha);
        gradient->atime[i] = data.alphaKeys[i].time;
    }
    gradient->m_NumColorKeys = static_cast<uint8_t>(colors);
    gradient->m_NumAlphaKeys = static_cast<uint8_t>(alphas);
}

void TransferMinMaxCurveFromData(MinMaxCurve* curve, const MinMaxCurveData& data) {
    // Two constants need just one key each, so any further stored keys are dropped in this mode.
    const size_t maxKeys = data.minMaxState == MinMaxCurve::randomBetweenConstants ? 1 : SIZE_MAX;
    TransferAnimationCurveFromData(&curve->editorCurves.max, data.maxCurve, maxKeys);
    TransferAnimationCurveFromData(&curve->editorCurves.min, data.minCurve, maxKeys);
    curve->scalar = data.scalar;
    curve->minMaxState = data.minMaxState;
    // Must come last, because it builds from the curves, the scalar and the mode set above.
    curve->isOptimizedCurve =
        BuildCurves(&curve->polyCurves, curve->editorCurves, curve->scalar, curve->minMaxState);
}

void TransferMinMaxGradientFromData(MinMaxGradient* gradient, const MinMaxGradientData& data) {
    TransferGradientNEWFromData(&gradient->maxGradient, data.maxGradient);
    TransferGradientNEWFromData(&gradient->minGradient, data.minGradient);
    gradient->minColor = data.minColor;
    gradient->maxColor = data.maxColor;
    gradient->minMaxState = static_cast<uint16_t>(data.minMaxState);
}

}  // namespace OPX
