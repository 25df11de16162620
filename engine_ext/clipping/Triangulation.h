#pragma once

#include <span>
#include <vector>

#include "engine/math/Geometry.h"

/// Splits a counter-clockwise polygon into triangles and returns three points per triangle. Returns an empty
/// list for fewer than three vertices. If the polygon intersects itself, the triangles may cover only part of
/// it or extend beyond its edges.
std::vector<engine::Vec2> triangulate(std::span<const engine::Vec2> polygon);
