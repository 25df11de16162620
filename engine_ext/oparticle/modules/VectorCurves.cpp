/*
 * Scales the range of each curve into a box and, for curves in world space, takes that box into
 * the node's space with the inverse matrix.
 */
#include "engine_ext/oparticle/modules/VectorCurves.h"

namespace OPX {

AABB VectorCurves::FindBox(engine::Vec2 (MinMaxCurve::*findRange)() const, float factor,
                           const engine::Mat4& localToWorldNoScale) const {
    const engine::Vec2 xs = (x.*findRange)() * factor;
    const engine::Vec2 ys = (y.*findRange)() * factor;
    const engine::Vec2 zs = (z.*findRange)() * factor;
    // Each range holds its minimum in x and its maximum in y.
    const AABB box{{xs.x, ys.x, zs.x}, {xs.y, ys.y, zs.y}};
    return inWorldSpace ? TransformAABBSlow(box, localToWorldNoScale.inverted()) : box;
}

}  // namespace OPX
