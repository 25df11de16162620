#pragma once

#include <vector>

#include "skeleton/Pose.h"

namespace skeleton {

struct Bone;

/// Takes points of a bone's space to another one.
struct BoneMatrix {
    engine::Vec2 xAxis{1, 0};
    engine::Vec2 yAxis{0, 1};
    engine::Vec2 origin;

    /// To the space that `transform` is given in.
    static BoneMatrix of(const BoneTransform& transform);

    engine::Vec2 apply(engine::Vec2 point) const { return xAxis * point.x + yAxis * point.y + origin; }
    /// Applies `inner` first.
    BoneMatrix operator*(const BoneMatrix& inner) const;
    /// 0 when the bone is squeezed to a line or a point.
    float area() const { return xAxis.cross(yAxis); }
    /// The point that apply() takes to `point`. The area must not be 0.
    engine::Vec2 invert(engine::Vec2 point) const;
};

/// Computes for every bone of `pose` the way into the skeleton's space.
void computeMatrices(const std::vector<Bone>& bones, const Pose& pose, std::vector<BoneMatrix>* matrices);

}  // namespace skeleton
