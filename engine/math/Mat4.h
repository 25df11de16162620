#pragma once

#include "engine/math/Geometry.h"

namespace engine {

/// A 4x4 transform in column-major order: the translation is in m[12], m[13] and m[14].
struct Mat4 {
    float m[16];

    static const Mat4 identity;

    static Mat4 translation(float x, float y, float z);
    static Mat4 scaling(float x, float y, float z);
    /// Returns a rotation by the given degrees about each axis, applied in the order x, y, z.
    static Mat4 rotation(Vec3 degrees);
    static Mat4 orthographic(float left, float right, float bottom, float top, float near, float far);
    static Mat4 perspective(float verticalDegrees, float aspect, float near, float far);
    static Mat4 lookAt(Vec3 eye, Vec3 target, Vec3 up);

    /// `a * b` applies b first.
    friend Mat4 operator*(const Mat4& a, const Mat4& b);
    friend bool operator==(const Mat4& a, const Mat4& b);
    /// Returns `*this * translation(x, y, z)`, but faster.
    Mat4 movedBy(float x, float y, float z) const;

    /// Returns the inverse, or the identity if the matrix is singular. A 2-D transform whose z scale is 0 is
    /// still inverted within the plane z = 0.
    Mat4 inverted() const;

    Vec2 transformPoint(Vec2 point) const {
        return {m[0] * point.x + m[4] * point.y + m[12], m[1] * point.x + m[5] * point.y + m[13]};
    }
    Vec3 transformPoint(Vec3 point) const {
        return {m[0] * point.x + m[4] * point.y + m[8] * point.z + m[12],
                m[1] * point.x + m[5] * point.y + m[9] * point.z + m[13],
                m[2] * point.x + m[6] * point.y + m[10] * point.z + m[14]};
    }
    /// Returns the bounding box of the transformed rectangle.
    Rect transformRect(const Rect& rect) const;

    /// Splits the matrix into scale, rotation (a unit quaternion) and translation. If the scale is 0 on any
    /// axis, the rotation is the identity, so the results stay finite.
    void decompose(Vec3* scale, Vec4* rotation, Vec3* translation) const;
};

}  // namespace engine
