#pragma once

#include <algorithm>
#include <bit>
#include <cstddef>
#include <cstdint>

#include "engine/math/Color.h"
#include "engine/particle/ParticleMath.h"

namespace OPX {

/// Returns the colour `factor` / 256 of the way from `a` to `b`, each channel rounded down. The factor is at
/// most 256.
constexpr engine::Color4B blendColors(engine::Color4B a, engine::Color4B b, uint32_t factor) {
    // Two channels at a time, with room for the products between them.
    constexpr uint32_t mask = 0x00FF00FF;
    const uint32_t from = std::bit_cast<uint32_t>(a);
    const uint32_t to = std::bit_cast<uint32_t>(b);
    const uint32_t even = (from & mask) + ((((to & mask) - (from & mask)) * factor) >> 8);
    const uint32_t odd = (from & ~mask) + (((to >> 8) & mask) - ((from >> 8) & mask)) * factor;
    return std::bit_cast<engine::Color4B>((even & mask) | (odd & ~mask));
}

class OptimizedGradient;

/// A colour gradient of up to eight colour keys and eight alpha keys. The default is white throughout.
struct GradientNEW {
    static constexpr size_t maxKeys = 8;
    /// The key time that stands for 1.
    static constexpr uint16_t endTime = 65535;

    /// Returns the colour at `t`, from 0 to 1; NaN counts as 0. Fewer than two colour keys give white, and
    /// fewer than two alpha keys give the alpha that the colour keys have.
    engine::Color4B Evaluate(float t) const;
    void InitializeOptimized(OptimizedGradient* out) const;

    /// Red, green and blue belong to colour key i, and alpha to alpha key i.
    engine::Color4B key[maxKeys] = {{},           {},           {0, 0, 0, 0}, {0, 0, 0, 0},
                                    {0, 0, 0, 0}, {0, 0, 0, 0}, {0, 0, 0, 0}, {0, 0, 0, 0}};
    /// The times of the colour keys, ascending.
    uint16_t ctime[maxKeys] = {0, endTime};
    /// The times of the alpha keys, ascending.
    uint16_t atime[maxKeys] = {0, endTime};
    uint8_t m_NumColorKeys = 2;
    uint8_t m_NumAlphaKeys = 2;
};

/// Returns the time `t`, from 0 to 1, in the unit of the keys.
inline uint32_t toKeyTime(float t) {
    const auto halves = static_cast<uint32_t>(engine::toFraction(t) * 2 * GradientNEW::endTime);
    return (halves + 1) / 2;
}

/// A gradient prepared for fast reading: the colour and the alpha keys are merged into one sorted list.
class OptimizedGradient {
public:
    /// Returns the colour at `t`, from 0 to 1. Without at least two keys it is white.
    engine::Color4B Evaluate(float t) const {
        if (keyCount_ < 2)
            return {};
        const uint32_t time = std::clamp(toKeyTime(t), times_[0], times_[keyCount_ - 1]);
        uint32_t key = 1;
        while (time > times_[key])
            key++;
        const uint32_t factor = ((time - times_[key - 1]) * reciprocals_[key]) >> 16;
        return blendColors(colors_[key - 1], colors_[key], factor);
    }

private:
    friend struct GradientNEW;
    static constexpr size_t maxKeys = 16;

    engine::Color4B colors_[maxKeys];
    uint32_t times_[maxKeys];
    /// 2^24 divided by the time since the previous key.
    uint32_t reciprocals_[maxKeys];
    uint32_t keyCount_ = 0;
};

}  // namespace OPX
