#pragma once

#include "engine/math/Geometry.h"
#include "lumora/reader/LayoutUnits.h"

namespace lumora {

/// Converts a stored point, measured from `corner` in the given units, to a position relative to the
/// container's lower left corner. `scale` applies only to scaled points.
engine::Vec2 getAbsolutePosition(float scale, engine::Vec2 point, PositionReferenceCorner corner,
                                 PositionUnit xUnit, PositionUnit yUnit, const engine::Size& container);

/// Converts a stored size from the given units to points. `scale` applies only to scaled points.
engine::Size getAbsoluteSize(float scale, const engine::Size& size, SizeUnit widthUnit, SizeUnit heightUnit,
                             const engine::Size& container);

}  // namespace lumora
