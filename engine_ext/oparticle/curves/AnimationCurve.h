#pragma once

#include <cstddef>
#include <cstdint>
#include <limits>
#include <vector>

#include "engine_ext/oparticle/curves/CubicSegment.h"

namespace OPX {

template <typename Value>
struct KeyframeTpl {
    /// A slope of +infinity on either end of a segment makes it a step, which holds the value of its left
    /// key.
    static constexpr Value stepSlope = std::numeric_limits<Value>::infinity();

    float time = 0;
    Value value = 0;
    /// The slope of the segment that ends at this key, per unit of time.
    Value inSlope = 0;
    /// The slope of the segment that starts at this key.
    Value outSlope = 0;
    /// Stored with the key, and not used by the curve.
    int32_t extra = 0;
};

/// A curve through keyframes, interpolated by cubic Hermite segments. It remembers the segment that it
/// evaluated last, so reading it at slowly changing times is cheap. Main thread only, even for reading.
template <typename Value>
class AnimationCurveTpl {
public:
    using Keyframe = KeyframeTpl<Value>;

    const std::vector<Keyframe>& GetKeys() const { return keys_; }
    /// Replaces the keys by a copy of [first, last), which must be in ascending order of time.
    void Assign(const Keyframe* first, const Keyframe* last);

    /// Sets what happens before the first key. `code` is that of scene files: 2 repeats the curve, 4 plays it
    /// back and forth, and any other value holds the first key's value.
    void SetPreInfinity(int32_t code) { preInfinity_ = infinityOf(code); }
    /// Sets what happens from the last key on, with the same codes.
    void SetPostInfinity(int32_t code) { postInfinity_ = infinityOf(code); }

    /// Returns the value at time `t`. Without keys it is 0. NaN counts as the first key's time.
    Value Evaluate(float t) const { return evaluate(t, &cache_); }

    /// Returns the segment from key `index` to the next one, read at the time since the key.
    CubicSegment GetSegment(size_t index) const { return segmentBetween(keys_[index], keys_[index + 1]); }

    /// One segment, for evaluating many times in a row. It holds for time <= t < timeEnd, at first for no t.
    struct Cache {
        /// The key at its start.
        int32_t index = 0;
        float time = 0;
        float timeEnd = 0;
        /// Read at the time since `time`.
        CubicSegment segment;
    };

    // ---- The steps of Evaluate(). All but the last require at least two keys.

    /// Returns the time between the first and the last key that stands for `t`.
    float WrapTime(float t) const;
    /// Stores the indices of the last key at or before `t`, which is -1 if there is none, and of the next
    /// one. The segment in `hint` is tried first.
    void FindIndexForSampling(const Cache& hint, float t, int* lhs, int* rhs) const;
    /// Stores the segment from key `lhs` to key `rhs`, moved by `timeOffset`, in `cache`.
    void CalculateCacheData(Cache* cache, int lhs, int rhs, float timeOffset) const;
    /// Forgets the segment that was evaluated last.
    void InvalidateCache() { cache_ = {}; }

    // ---- Other operations

    /// Works like Evaluate(), but does not remember the segment.
    Value EvaluateWithoutCache(float t) const {
        Cache cache;
        return evaluate(t, &cache);
    }

private:
    enum class Infinity { pingPong, repeat, clamp };
    static Infinity infinityOf(int32_t code);
    static CubicSegment segmentBetween(const Keyframe& left, const Keyframe& right);
    Value evaluate(float t, Cache* cache) const;

    std::vector<Keyframe> keys_;
    Infinity preInfinity_ = Infinity::clamp;
    Infinity postInfinity_ = Infinity::clamp;

    /// The segment that was evaluated last.
    mutable Cache cache_;
};

using Keyframe = KeyframeTpl<float>;
using AnimationCurve = AnimationCurveTpl<float>;

extern template class AnimationCurveTpl<float>;

}  // namespace OPX
