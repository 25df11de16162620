#pragma once

#include <cstdint>

namespace lumora {

// The corner of the parent that a stored position is measured from. Any other number is BottomLeft.
enum class PositionReferenceCorner : int32_t {
    BottomLeft = 0,
    TopLeft = 1,
    TopRight = 2,
    BottomRight = 3,
};

// The unit of a stored coordinate. With any other number the coordinate is 0.
enum class PositionUnit : int32_t {
    Points = 0,
    ScaledPoints = 1,
    Percent = 2,  // Of the parent's width or height.
};

// The unit of a stored width or height. With any other number the length is 0.
enum class SizeUnit : int32_t {
    Points = 0,
    ScaledPoints = 1,
    Percent = 2,            // Of the parent's width or height.
    ParentMinusPoints = 3,  // What the parent has left.
    ParentMinusScaledPoints = 4,
};

}  // namespace lumora
