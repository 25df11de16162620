#include "engine_ext/oparticle/curves/GradientNEW.h"

#include <algorithm>

namespace OPX {

using engine::Color4B;

namespace {

/// Copies the times of `count` keys and returns the end of the copy. The second of two keys at the same time
/// is moved on by one unit, so that the colour still jumps between them.
uint32_t* copyTimes(const uint16_t* times, size_t count, uint32_t* out) {
    for (size_t i = 0; i < count; i++)
        *out++ = times[i] + (i > 0 && times[i] == times[i - 1]);
    return out;
}

/// A place between two neighbouring keys.
struct KeyStep {
    /// The second of the two.
    size_t key;
    /// The way from the first key to the second, from 0 to 256.
    uint32_t factor;
};

/// Returns the step of `count` keys, at least two, that `time` is in.
KeyStep findStep(const uint16_t* times, size_t count, uint32_t time) {
    time = std::clamp<uint32_t>(time, times[0], std::max(times[0], times[count - 1]));
    size_t key = 1;
    while (key + 1 < count && times[key] < time)
        key++;
    const uint32_t length = std::max(times[key] - times[key - 1], 1);
    const uint32_t passed = std::min(time - std::min<uint32_t>(time, times[key - 1]), length);
    return {key, (passed << 16) / length >> 8};
}

}  // namespace

Color4B GradientNEW::Evaluate(float t) const {
    const uint32_t time = toKeyTime(t);
    Color4B color;
    if (m_NumColorKeys >= 2) {
        const KeyStep step = findStep(ctime, m_NumColorKeys, time);
        color = blendColors(key[step.key - 1], key[step.key], step.factor);
    }
    if (m_NumAlphaKeys >= 2) {
        const KeyStep step = findStep(atime, m_NumAlphaKeys, time);
        color.a = blendColors(key[step.key - 1], key[step.key], step.factor).a;
    }
    return color;
}

void GradientNEW::InitializeOptimized(OptimizedGradient* out) const {
    uint32_t* const times = out->times_;
    uint32_t* end = copyTimes(ctime, m_NumColorKeys, times);
    end = copyTimes(atime, m_NumAlphaKeys, end);
    std::sort(times, end);
    out->keyCount_ = static_cast<uint32_t>(std::unique(times, end) - times);
    for (uint32_t i = 0; i < out->keyCount_; i++) {
        out->colors_[i] = Evaluate(static_cast<float>(times[i]) / endTime);
        out->reciprocals_[i] = i > 0 ? 0x1000000 / (times[i] - times[i - 1]) + 1 : 0;
    }
}

}  // namespace OPX
