#pragma once

#include <cstddef>
#include <cstdint>
#include <limits>
#include <vector>

#include "engine_ext/oparticle/curves/CubicSegment.h"

namespace OPX {

template <typename Value>
struct KeyframeTpl {
    constexpr KeyframeTpl() = default;
    constexpr KeyframeTpl(float time, Value value) : time(time), value(value) {}
    constexpr KeyframeTpl(float time, Value value, Value inSlope, Value outSlope)
        : time(time), value(value), inSlope(inSlope), outSlope(outSlope) {}

    /// A slope of +infinity on either end of a segment makes it a step, which holds the value of its left
    /// key.
    static constexpr float stepSlope = std::numeric_limits<float>::infinity();

    float time = 0;
    Value value = 0;
    /// The slope of the segment that ends at this key, per unit of time.
    Value inSlope = 0;
    /// The slope of the segment that starts at this key.
    Value outSlope = 0;
    /// Stored with the key, and not used by the curve.
    int32_t extra = 0;
};

/// A curve through keyframes, interpolated by cubic Hermite segments. It remembers the segment it evaluated
/// last, so reading it at slowly changing times is cheap. Main thread only, even for reading.
template <typename Value>
class AnimationCurveTpl {
public:
    using Keyframe = KeyframeTpl<Value>;

    /// What the curve does before its first and after its last key.
    enum Infinity : int32_t { pingPong = 0, repeat = 1, clamp = 2 };

    const std::vector<Keyframe>& GetKeys() const { return keys_; }
    /// Replaces the keys by a copy of [first, last), which must be in ascending order of time.
    void Assign(const Keyframe* first, const Keyframe* last);

    /// Sets what happens before the first key. `code` is that of scene files: 2 repeats the curve, 4 plays it
    /// back and forth, and any other value holds the first key's value.
    void SetPreInfinity(int32_t code);
    /// Sets what happens after the last key, with the same codes.
    void SetPostInfinity(int32_t code);

    /// Returns the value at time `t`. A curve without keys is 0 everywhere. NaN counts as the first key's
    /// time.
    Value Evaluate(float t) const;

    /// Returns the segment from key `index` to the next one. Its local time starts at 0.
    CubicSegment GetSegment(size_t index) const;

private:
    /// The segment that was evaluated last, valid for time <= t < timeEnd. An infinite `time` matches no t.
    struct Cache {
        size_t index = 0;
        float time = std::numeric_limits<float>::infinity();
        float timeEnd = 0;
        CubicSegment segment;
    };

    void InvalidateCache() { cache_ = {}; }
    float WrapTime(float t, Infinity infinity) const;
    size_t FindIndexForSampling(float t) const;

    std::vector<Keyframe> keys_;
    Infinity preInfinity_ = clamp;
    Infinity postInfinity_ = clamp;
    mutable Cache cache_;
};

using Keyframe = KeyframeTpl<float>;
using AnimationCurve = AnimationCurveTpl<float>;

extern template class AnimationCurveTpl<float>;

}  // namespace OPX
