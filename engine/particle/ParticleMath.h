#pragma once

#include <algorithm>
#include <bit>
#include <cstdint>
#include <cstdlib>

// The arithmetic that particle simulations share. Their settings come from files, so it copes with any
// number.

namespace engine {

/// Generates pseudo-random numbers in the range [-1, 1). Each generator is seeded from the C library's.
class Variation {
public:
    float next() {
        seed_ = seed_ * 134775813 + 1;
        return std::bit_cast<float>(0x40000000 | (seed_ & 0x7fff) << 8) - 3;
    }
    float around(float value, float variance) { return value + variance * next(); }

private:
    uint32_t seed_ = static_cast<uint32_t>(std::rand());
};

/// Returns `value`, or 0 if it is negative or NaN.
inline float notNegative(float value) {
    return std::max(0.0f, value);
}

/// Returns `value`, limited to [0, 1]. NaN becomes 0.
inline float toFraction(float value) {
    return std::min(notNegative(value), 1.0f);
}

/// Truncates `value` to an integer from 0 to `limit`, which must not be negative. NaN becomes 0.
inline int cutToWhole(float value, int limit) {
    if (value >= static_cast<float>(limit))
        return limit;
    return value > 0 ? static_cast<int>(value) : 0;
}

}  // namespace engine
