#pragma once

#include <functional>
#include <ostream>

#include "engine/math/Color.h"

namespace engine {

inline constexpr Color4B red{255, 0, 0, 255};
inline constexpr Color4B green{0, 255, 0, 255};
inline constexpr Color4B blue{0, 0, 255, 255};
inline constexpr Color4B white{255, 255, 255, 255};
inline constexpr Color4B nothing{0, 0, 0, 0};

/// Returns a pattern for TestAssets::paint() with one colour in each quarter: red and green above blue and
/// white.
inline std::function<Color4B(int, int)> quarters(int width, int height) {
    return [=](int x, int y) {
        return y < height / 2 ? (x < width / 2 ? red : green) : (x < width / 2 ? blue : white);
    };
}

/// GoogleTest prints colours with these when a comparison fails.
inline void PrintTo(Color4B c, std::ostream* out) {
    *out << "rgba(" << int(c.r) << ", " << int(c.g) << ", " << int(c.b) << ", " << int(c.a) << ")";
}
inline void PrintTo(Color3B c, std::ostream* out) {
    *out << "rgb(" << int(c.r) << ", " << int(c.g) << ", " << int(c.b) << ")";
}

}  // namespace engine
