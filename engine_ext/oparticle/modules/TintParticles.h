#pragma once

#include <algorithm>
#include <cstddef>
#include <vector>

#include "engine_ext/oparticle/ParticleRandom.h"
#include "engine_ext/oparticle/ParticleSystemParticles.h"
#include "engine_ext/oparticle/curves/MinMaxGradient.h"
#include "engine_ext/oparticle/modules/ModuleMath.h"

namespace OPX {

/// Returns what chooses between the minimum and the maximum of a particle's random colour.
inline uint8_t drawTint(uint32_t seed) {
    return ParticleRandom::toByte(ParticleRandom(seed).next());
}

/// Multiplies the colours of the particles [from, to) by `gradient`, which is read at the place that
/// `placeOf` returns for each index.
template <typename PlaceOf>
void tintParticles(const MinMaxGradient& gradient, uint32_t seedOffset,
                   const ParticleSystemParticles& particles, std::vector<engine::Color4B>& colors,
                   size_t from, size_t to, PlaceOf placeOf) {
    OptimizedMinMaxGradient prepared;
    gradient.InitializeOptimized(&prepared);
    const auto tintAll = [&](auto tintOf) {
        engine::Color4B* const out = colors.data();
        // Several places at a time are found faster than one by one.
        constexpr size_t batch = 64;
        float places[batch];
        for (size_t start = from; start < to; start += batch) {
            const size_t count = std::min(batch, to - start);
            for (size_t k = 0; k < count; k++)
                places[k] = placeOf(start + k);
            for (size_t k = 0; k < count; k++) {
                const size_t i = start + k;
                out[i] = multiplyColors(out[i], tintOf(places[k], particles.randomSeed[i] + seedOffset));
            }
        }
    };
    // The functions hold copies: the compiler can tell then that writing colours does not change the
    // gradients.
    switch (gradient.minMaxState) {
        case MinMaxGradient::gradient:
            return tintAll([max = prepared.max](float place, uint32_t) { return max.Evaluate(place); });
        case MinMaxGradient::randomBetweenGradients:
            return tintAll([prepared](float place, uint32_t seed) {
                return EvaluateRandomGradient(prepared, place, drawTint(seed));
            });
        default:
            return tintAll(
                [&](float place, uint32_t seed) { return gradient.Evaluate(place, drawTint(seed)); });
    }
}

}  // namespace OPX
