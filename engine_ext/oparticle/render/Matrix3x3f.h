#pragma once

#include "engine/math/Mat4.h"

namespace OPX {

/// A 3x3 matrix in column-major order. Its columns are the images of the x, y and z axes.
struct Matrix3x3f {
    float m[9];

    Matrix3x3f& SetIdentity() { return SetScale({1, 1, 1}); }
    Matrix3x3f& SetScale(engine::Vec3 scale) {
        return *this = {{scale.x, 0, 0, 0, scale.y, 0, 0, 0, scale.z}};
    }
};

/// Stores in `out` the rotation that turns the z axis towards `view` and keeps the y axis near `up`. If the
/// two are parallel, or one of them has no length, it stores the identity and returns false.
bool LookRotationToMatrix(engine::Vec3 view, engine::Vec3 up, Matrix3x3f* out);

/// Stores in `out` the transform that applies `m` and does not move the origin.
void converterMatrix(engine::Mat4* out, const Matrix3x3f& m);

}  // namespace OPX
