#pragma once

#include <cstring>

#include "engine/math/Mat4.h"

namespace engine {

/// A SIMD vector of four floats that holds a matrix column or a point. It speeds up loops over
/// thousands of nodes.
using Column = float __attribute__((vector_size(16)));

inline Column columnOf(const Mat4& matrix, int index) {
    Column column;
    std::memcpy(&column, matrix.m + index * 4, sizeof column);
    return column;
}

}  // namespace engine
