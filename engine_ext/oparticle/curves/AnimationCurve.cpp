/*
 * Evaluates keyframe curves piece by piece. A time outside the cached segment is first wrapped
 * into the range of the keys, then its segment is searched and turned into a cubic, which replaces
 * the cached one. Nearby times then need only the cubic.
 */
#include "engine_ext/oparticle/curves/AnimationCurve.h"

#include <algorithm>
#include <cmath>

namespace OPX {

template <typename Value>
void AnimationCurveTpl<Value>::Assign(const Keyframe* first, const Keyframe* last) {
    keys_.assign(first, last);
    // The cached cubic was computed from the old keys and would otherwise still answer for its
    // time span.
    InvalidateCache();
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
Value AnimationCurveTpl<Value>::evaluate(float t, Cache* cache) const {
    // Negated so that NaN, for which both comparisons are false, takes the long way and is handled
    // by WrapTime().
    if (!(t >= cache->time && t < cache->timeEnd)) {
        if (keys_.size() < 2)
            return keys_.empty() ? 0 : keys_[0].value;
        t = WrapTime(t);
        // The last key starts no segment, so its value is returned directly and the cache stays as
        // it is.
        if (t >= keys_.back().time)
            return keys_.back().value;
        int lhs = 0, rhs = 0;
        FindIndexForSampling(*cache, t, &lhs, &rhs);
        // The keys of a damaged file may be out of order.
        lhs = std::clamp(lhs, 0, static_cast<int>(keys_.size()) - 2);
        CalculateCacheData(cache, lhs, lhs + 1, 0);
    }
    return cache->segment.Evaluate(t - cache->time);
}

template <typename Value>
float AnimationCurveTpl<Value>::WrapTime(float t) const {
    const float begin = keys_.front().time;
    const float end = keys_.back().time;
    if (t >= begin && t < end)
        return t;
    const float length = end - begin;
    const Infinity infinity = t < begin ? preInfinity_ : postInfinity_;
    // Without a finite, positive length there is no period to divide by. Such curves, and times
    // that are NaN or infinite, are clamped instead.
    const bool canRepeat = length > 0 && std::isfinite(length) && std::isfinite(t);
    if (infinity == Infinity::clamp || !canRepeat)
        return t >= end ? end : begin;
    const float period = infinity == Infinity::repeat ? length : 2 * length;
    // Rounding down keeps this from being negative before the first key. With keys from 0 to 2,
    // repeating maps -0.5 to 1.5. Back and forth has a period of 4, so 3 lies on the way back and
    // becomes 4 - 3 = 1.
    const float passed = (t - begin) - std::floor((t - begin) / period) * period;
    return begin + (passed > length ? period - passed : passed);
}

template <typename Value>
void AnimationCurveTpl<Value>::FindIndexForSampling(const Cache& hint, float t, int* lhs, int* rhs) const {
    const auto isAfter = [](float time, const Keyframe& key) { return time < key.time; };
    const int last = static_cast<int>(keys_.size()) - 1;
    // Checks the index before reading keys, so a hint from outside the curve is merely rejected.
    const auto holds = [&](int key) {
        return key >= 0 && key < last && keys_[key].time <= t && t < keys_[key + 1].time;
    };
    // Times mostly move forward, so the hinted segment and its successor are tried before the
    // binary search. For keys at 0, 1 and 3, time 1.5 gives `lhs` 1 and `rhs` 2.
    if (holds(hint.index))
        *lhs = hint.index;
    else if (holds(hint.index + 1))
        *lhs = hint.index + 1;
    else
        *lhs = static_cast<int>(std::upper_bound(keys_.begin(), keys_.end(), t, isAfter) - keys_.begin()) - 1;
    *rhs = std::min(*lhs + 1, last);
}

template <typename Value>
void AnimationCurveTpl<Value>::CalculateCacheData(Cache* cache, int lhs, int rhs, float timeOffset) const {
    const Keyframe& left = keys_[static_cast<size_t>(lhs)];
    const Keyframe& right = keys_[static_cast<size_t>(rhs)];
    *cache = {lhs, left.time + timeOffset, right.time + timeOffset, segmentBetween(left, right)};
}

template <typename Value>
CubicSegment AnimationCurveTpl<Value>::segmentBetween(const Keyframe& left, const Keyframe& right) {
    const Value startSlope = left.outSlope;
    const Value endSlope = right.inSlope;
    // An infinite slope would spoil the coefficients below, so a step becomes a constant.
    if (startSlope == Keyframe::stepSlope || endSlope == Keyframe::stepSlope)
        return {0, 0, 0, left.value};
    // The lower limit avoids dividing by zero when two keys share a time.
    const float length = std::max(right.time - left.time, 1e-4f);
    const Value rise = right.value - left.value;
    // For length 2, rise 4 and flat ends, the first two coefficients are -8 / 8 = -1 and 12 / 4 =
    // 3. At time 2 that adds -8 + 12 = 4, the full rise.
    return {(length * (startSlope + endSlope) - 2 * rise) / (length * length * length),
            (3 * rise - length * (2 * startSlope + endSlope)) / (length * length), startSlope, left.value};
}

// The header declares this instantiation extern, so the members defined here are generated for
// float at this point.
template class AnimationCurveTpl<float>;

}  // namespace OPX
