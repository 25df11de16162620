#pragma once

#include "engine/math/Geometry.h"
#include "lumora/reader/LayoutUnits.h"

namespace lumora {

/// The place in the container, from its lower left corner, of a point that scene files measure from `corner`.
/// `scale` counts for scaled points only.
engine::Vec2 getAbsolutePosition(float scale, engine::Vec2 point, PositionReferenceCorner corner,
                                 PositionUnit xUnit, PositionUnit yUnit, const engine::Size& container);

/// The same for a stored size.
engine::Size getAbsoluteSize(float scale, const engine::Size& size, SizeUnit widthUnit, SizeUnit heightUnit,
                             const engine::Size& container);

}  // namespace lumora
