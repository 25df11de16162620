#pragma once

#include <cmath>

#include "engine/math/Mat4.h"

namespace engine {
class Node;
}

namespace OPX {

/// Where a node is in the world. Multiply the matrices with the engine's `a * b`.
struct Transform {
    /// Returns the node's rotation and position in the world, without its scale.
    static engine::Mat4 GetLocalToWorldMatrixNoScale(const engine::Node* node);

    /// Returns the same with the scale.
    static engine::Mat4 GetLocalToWorldMatrix(const engine::Node* node);
    static engine::Vec3 GetPosition(const engine::Node* node);
};

/// Returns the transform that applies the rotation, a unit quaternion, and then the translation.
engine::Mat4 SetTR(engine::Vec3 translation, engine::Vec4 rotation);

/// Returns the rotation of a unit quaternion.
engine::Mat4 QuaternionToMatrix(engine::Vec4 rotation);

/// Stores the transform that applies `b` and then `a` in `out`. Both must be affine.
void MultiplyMatrices3x4(const engine::Mat4& a, const engine::Mat4& b, engine::Mat4* out);

/// Stores the inverse of an affine transform in `out`. If `in` flattens space, or nearly so, it stores zeros
/// and returns false.
bool InvertMatrix4x4_General3D(const engine::Mat4& in, engine::Mat4* out);

/// Returns the transform that mirrors the axes whose scale is negative.
engine::Mat4 flipOf(engine::Vec3 scale);

/// Returns the scale without its flips.
inline engine::Vec3 withoutFlips(engine::Vec3 scale) {
    return {std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)};
}

/// Returns where the transform takes the origin.
inline engine::Vec3 positionOf(const engine::Mat4& transform) {
    return {transform.m[12], transform.m[13], transform.m[14]};
}

/// Applies the rotation and scale of `matrix`, but not its translation.
inline engine::Vec3 transformDirection(const engine::Mat4& matrix, engine::Vec3 direction) {
    const float* const m = matrix.m;
    return {m[0] * direction.x + m[4] * direction.y + m[8] * direction.z,
            m[1] * direction.x + m[5] * direction.y + m[9] * direction.z,
            m[2] * direction.x + m[6] * direction.y + m[10] * direction.z};
}

/// Returns the vector that lies `t` of the way from `a` to `b`.
constexpr engine::Vec3 LerpV(engine::Vec3 a, engine::Vec3 b, float t) {
    return a * (1 - t) + b * t;
}

/// Returns the vector with each coordinate multiplied by the scale of its axis.
constexpr engine::Vec3 scaled(engine::Vec3 vector, engine::Vec3 scale) {
    return {vector.x * scale.x, vector.y * scale.y, vector.z * scale.z};
}

}  // namespace OPX
