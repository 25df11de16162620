#pragma once

#include <cstdint>

namespace lumora {

// The corner of the parent that a stored position is measured from. Unknown values mean BottomLeft.
enum class PositionReferenceCorner : int32_t {
    BottomLeft = 0,
    TopLeft = 1,
    TopRight = 2,
    BottomRight = 3,
};

// The unit of a stored coordinate. An unknown unit makes the coordinate 0.
enum class PositionUnit : int32_t {
    Points = 0,
    ScaledPoints = 1,
    Percent = 2,  // A percentage of the parent's width or height.
};

// The unit of a stored width or height. An unknown unit makes the length 0.
enum class SizeUnit : int32_t {
    Points = 0,
    ScaledPoints = 1,
    Percent = 2,            // A percentage of the parent's width or height.
    ParentMinusPoints = 3,  // The parent's width or height minus the stored value.
    ParentMinusScaledPoints = 4,
};

}  // namespace lumora
