#pragma once

#include <cstddef>
#include <cstdint>

#include "engine/math/Color.h"

namespace OPX {

/// Returns the value `factor` / 256 of the way from `a` to `b`, rounded down. The factor is at most 256.
constexpr uint8_t blendChannels(uint8_t a, uint8_t b, int factor) {
    return static_cast<uint8_t>(a + (((b - a) * factor) >> 8));
}
constexpr engine::Color4B blendColors(engine::Color4B a, engine::Color4B b, int factor) {
    return {blendChannels(a.r, b.r, factor), blendChannels(a.g, b.g, factor), blendChannels(a.b, b.b, factor),
            blendChannels(a.a, b.a, factor)};
}

/// A gradient prepared for fast reading: the colour and the alpha keys are merged into one sorted list.
class OptimizedGradient {
public:
    /// Returns the colour at `t`, from 0 to 1. Without at least two keys it is white.
    engine::Color4B Evaluate(float t) const;

private:
    friend struct GradientNEW;
    static constexpr size_t maxKeys = 16;

    engine::Color4B colors_[maxKeys];
    uint32_t times_[maxKeys];
    /// 2^24 divided by the time since the previous key.
    uint32_t reciprocals_[maxKeys];
    uint32_t keyCount_ = 0;
};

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

}  // namespace OPX
