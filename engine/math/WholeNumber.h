#pragma once

#include <cmath>
#include <cstdint>
#include <limits>

namespace engine {

/// Returns the number cut towards zero. One that 32 bits cannot hold gives the nearest that they can, and NaN
/// gives 0.
inline int32_t toInt(double number) {
    using Limits = std::numeric_limits<int32_t>;
    if (std::isnan(number))
        return 0;
    if (number <= Limits::min())
        return Limits::min();
    if (number >= Limits::max())
        return Limits::max();
    return static_cast<int32_t>(number);
}

}  // namespace engine
