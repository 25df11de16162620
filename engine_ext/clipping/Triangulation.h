#pragma once

#include <span>
#include <vector>

#include "engine/math/Geometry.h"

/// Cuts a polygon, its corners in counter-clockwise order, into triangles: three points for each. Fewer than
/// three corners give none. A polygon that crosses itself is covered in part, or beyond its edges.
std::vector<engine::Vec2> triangulate(std::span<const engine::Vec2> polygon);
