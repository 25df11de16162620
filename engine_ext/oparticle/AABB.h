#pragma once

#include <algorithm>

#include "engine/math/Geometry.h"
#include "engine/math/Mat4.h"

namespace OPX {

/// A box along the axes.
struct AABB {
    engine::Vec3 min;
    engine::Vec3 max;

    /// Grows the box to include `point`.
    void Include(engine::Vec3 point) {
        min = {std::min(min.x, point.x), std::min(min.y, point.y), std::min(min.z, point.z)};
        max = {std::max(max.x, point.x), std::max(max.y, point.y), std::max(max.z, point.z)};
    }
};

/// Returns the bounding box of the transformed box.
AABB TransformAABBSlow(const AABB& box, const engine::Mat4& transform);

}  // namespace OPX
