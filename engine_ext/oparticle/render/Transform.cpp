#include "engine_ext/oparticle/render/Transform.h"

#include "engine/scene/Node.h"

namespace OPX {

using engine::Mat4;
using engine::Vec3;
using engine::Vec4;

Mat4 Transform::GetLocalToWorldMatrixNoScale(const engine::Node* node) {
    // A matrix does not tell whether a node is flipped or turned, so take out its flips first.
    const Mat4 flip = flipOf({node->getScaleX(), node->getScaleY(), node->getScaleZ()});
    Vec3 scale, translation;
    Vec4 rotation;
    (node->getNodeToWorldTransform() * flip).decompose(&scale, &rotation, &translation);
    return SetTR(translation, rotation);
}

Mat4 Transform::GetLocalToWorldMatrix(const engine::Node* node) {
    return node->getNodeToWorldTransform();
}

Vec3 Transform::GetPosition(const engine::Node* node) {
    return positionOf(GetLocalToWorldMatrix(node));
}

Mat4 flipOf(Vec3 scale) {
    const auto signOf = [](float factor) { return std::copysign(1.0f, factor); };
    return Mat4::scaling(signOf(scale.x), signOf(scale.y), signOf(scale.z));
}

Mat4 SetTR(Vec3 t, Vec4 q) {
    Mat4 matrix = QuaternionToMatrix(q);
    matrix.m[12] = t.x;
    matrix.m[13] = t.y;
    matrix.m[14] = t.z;
    return matrix;
}

Mat4 QuaternionToMatrix(Vec4 q) {
    const auto [x, y, z, w] = q;
    return {{1 - 2 * (y * y + z * z), 2 * (x * y + w * z), 2 * (x * z - w * y), 0,  //
             2 * (x * y - w * z), 1 - 2 * (x * x + z * z), 2 * (y * z + w * x), 0,  //
             2 * (x * z + w * y), 2 * (y * z - w * x), 1 - 2 * (x * x + y * y), 0,  //
             0, 0, 0, 1}};
}

void MultiplyMatrices3x4(const Mat4& a, const Mat4& b, Mat4* out) {
    *out = a * b;
}

bool InvertMatrix4x4_General3D(const Mat4& in, Mat4* out) {
    const float* const m = in.m;
    const float volume = Vec3(m[0], m[1], m[2]).cross({m[4], m[5], m[6]}).dot({m[8], m[9], m[10]});
    if (!(volume * volume >= 1e-25f)) {
        *out = {};
        return false;
    }
    *out = in.inverted();
    return true;
}

}  // namespace OPX
