/*
 * Builds a rotation from two directions by cross products, and widens a 3x3 matrix to a 4x4 one.
 */
#include "engine_ext/oparticle/render/Matrix3x3f.h"

namespace OPX {

using engine::Vec3;

bool LookRotationToMatrix(Vec3 view, Vec3 up, Matrix3x3f* out) {
    const float minLength = 1e-5f;
    // Set first, so that each early return leaves the identity.
    out->SetIdentity();
    // Written as a negation so that NaN fails too.
    if (!(view.length() >= minLength))
        return false;
    const Vec3 z = view.normalized();
    const Vec3 side = up.cross(z);
    if (!(side.length() >= minLength))
        return false;
    const Vec3 x = side.normalized();
    const Vec3 y = z.cross(x);
    if (!(std::abs(y.dot(y) - 1) < 1e-6f))
        return false;
    *out = {{x.x, x.y, x.z, y.x, y.y, y.z, z.x, z.y, z.z}};
    return true;
}

void converterMatrix(engine::Mat4* out, const Matrix3x3f& matrix) {
    const float* const m = matrix.m;
    *out = {{m[0], m[1], m[2], 0, m[3], m[4], m[5], 0, m[6], m[7], m[8], 0, 0, 0, 0, 1}};
}

}  // namespace OPX
