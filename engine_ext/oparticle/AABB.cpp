/*
 * Bounds a transformed box by the images of its eight corners.
 */
#include "engine_ext/oparticle/AABB.h"

namespace OPX {

AABB TransformAABBSlow(const AABB& box, const engine::Mat4& transform) {
    // Starts inverted, so that the first corner replaces both min and max.
    AABB result{{99999, 99999, 99999}, {-99999, -99999, -99999}};
    for (const float x : {box.min.x, box.max.x}) {
        for (const float y : {box.min.y, box.max.y}) {
            for (const float z : {box.min.z, box.max.z})
                result.Include(transform.transformPoint(engine::Vec3(x, y, z)));
        }
    }
    return result;
}

}  // namespace OPX
