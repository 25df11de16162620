/*
 * Builds bone matrices from position, rotation, scale and shear, and chains them from parent to
 * child.
 */
#include "skeleton/BoneMatrix.h"

#include <cmath>

#include "skeleton/SkeletonData.h"

namespace skeleton {

BoneMatrix BoneMatrix::of(const BoneTransform& transform) {
    // A rotation of 90 turns the x axis to (0, -1) and the y axis to (1, 0).
    const float x = engine::degreesToRadians(transform.rotation + transform.shear.x);
    const float y = engine::degreesToRadians(transform.rotation + transform.shear.y);
    return {engine::Vec2(std::cos(x), -std::sin(x)) * transform.scale.x,
            engine::Vec2(std::sin(y), std::cos(y)) * transform.scale.y, transform.position};
}

BoneMatrix BoneMatrix::operator*(const BoneMatrix& inner) const {
    return {xAxis * inner.xAxis.x + yAxis * inner.xAxis.y, xAxis * inner.yAxis.x + yAxis * inner.yAxis.y,
            apply(inner.origin)};
}

engine::Vec2 BoneMatrix::invert(engine::Vec2 point) const {
    const engine::Vec2 offset = point - origin;
    // Solves offset = a * xAxis + b * yAxis by Cramer's rule. With the axes (2, 0) and (0, 4), the
    // offset (2, 4) gives (8, 8) / 8 = (1, 1).
    return engine::Vec2(offset.cross(yAxis), xAxis.cross(offset)) / area();
}

void computeMatrices(const std::vector<Bone>& bones, const Pose& pose, std::vector<BoneMatrix>* matrices) {
    matrices->resize(bones.size());
    for (size_t i = 0; i < bones.size(); ++i) {
        // The parent's matrix comes from this same pass, so parents must stand before their
        // children.
        const BoneMatrix local = BoneMatrix::of(pose.bones[i]);
        (*matrices)[i] = bones[i].parent == none ? local : (*matrices)[bones[i].parent] * local;
    }
}

}  // namespace skeleton
