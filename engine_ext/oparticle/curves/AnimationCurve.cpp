#include "engine_ext/oparticle/curves/AnimationCurve.h"

#include <algorithm>
#include <cmath>

namespace OPX {

template <typename Value>
void AnimationCurveTpl<Value>::Assign(const Keyframe* first, const Keyframe* last) {
    keys_.assign(first, last);
    cache_ = {};
}

template <typename Value>
typename AnimationCurveTpl<Value>::Infinity AnimationCurveTpl<Value>::infinityOf(int32_t code) {
    switch (code) {
        case 2:
            return Infinity::repeat;
        case 4:
            return Infinity::pingPong;
        default:
            return Infinity::clamp;
    }
}

template <typename Value>
Value AnimationCurveTpl<Value>::Evaluate(float t) const {
    if (!(t >= cache_.time && t < cache_.timeEnd)) {
        if (keys_.size() < 2)
            return keys_.empty() ? 0 : keys_[0].value;
        t = WrapTime(t);
        if (t >= keys_.back().time)
            return keys_.back().value;
        CacheSegmentAt(t);
    }
    return cache_.segment.Evaluate(t - cache_.time);
}

/// Returns the time between the first and the last key that stands for `t`.
template <typename Value>
float AnimationCurveTpl<Value>::WrapTime(float t) const {
    const float begin = keys_.front().time;
    const float end = keys_.back().time;
    if (t >= begin && t < end)
        return t;
    const float length = end - begin;
    const Infinity infinity = t < begin ? preInfinity_ : postInfinity_;
    const bool canRepeat = length > 0 && std::isfinite(length) && std::isfinite(t);
    if (infinity == Infinity::clamp || !canRepeat)
        return t >= end ? end : begin;
    const float period = infinity == Infinity::repeat ? length : 2 * length;
    const float passed = (t - begin) - std::floor((t - begin) / period) * period;
    return begin + (passed > length ? period - passed : passed);
}

template <typename Value>
void AnimationCurveTpl<Value>::CacheSegmentAt(float t) const {
    // The first key after t, but at least the second key.
    const auto next = std::upper_bound(keys_.begin() + 1, keys_.end() - 1, t,
                                       [](float time, const Keyframe& key) { return time < key.time; });
    cache_ = {next[-1].time, next->time, GetSegment(static_cast<size_t>(next - keys_.begin()) - 1)};
}

template <typename Value>
CubicSegment AnimationCurveTpl<Value>::GetSegment(size_t index) const {
    const Keyframe& left = keys_[index];
    const Keyframe& right = keys_[index + 1];
    const Value startSlope = left.outSlope;
    const Value endSlope = right.inSlope;
    if (startSlope == Keyframe::stepSlope || endSlope == Keyframe::stepSlope)
        return {0, 0, 0, left.value};
    const float length = std::max(right.time - left.time, 1e-4f);
    const Value rise = right.value - left.value;
    return {(length * (startSlope + endSlope) - 2 * rise) / (length * length * length),
            (3 * rise - length * (2 * startSlope + endSlope)) / (length * length), startSlope, left.value};
}

template class AnimationCurveTpl<float>;

}  // namespace OPX
