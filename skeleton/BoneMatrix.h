#pragma once

#include <vector>

#include "skeleton/Pose.h"

namespace skeleton {

struct Bone;

/// A 2-D affine transform from a bone's space to another space.
struct BoneMatrix {
    engine::Vec2 xAxis{1, 0};
    engine::Vec2 yAxis{0, 1};
    engine::Vec2 origin;

    /// Returns the matrix from the bone's space to its parent's space, in which `transform` is expressed.
    static BoneMatrix of(const BoneTransform& transform);

    engine::Vec2 apply(engine::Vec2 point) const { return xAxis * point.x + yAxis * point.y + origin; }
    /// Returns the combined transform, which applies `inner` first.
    BoneMatrix operator*(const BoneMatrix& inner) const;
    /// Returns the determinant, which is 0 if the bone is collapsed to a line or a point.
    float area() const { return xAxis.cross(yAxis); }
    /// Applies the inverse transform to `point`. area() must not be 0.
    engine::Vec2 invert(engine::Vec2 point) const;
};

/// Computes, for every bone in `pose`, the matrix from the bone's space to the skeleton's space.
void computeMatrices(const std::vector<Bone>& bones, const Pose& pose, std::vector<BoneMatrix>* matrices);

}  // namespace skeleton
