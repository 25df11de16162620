#pragma once

#include "engine/math/Geometry.h"

namespace engine {

/// A 4x4 transform, column-major: the translation stands in m[12], m[13] and m[14].
struct Mat4 {
    float m[16];

    static const Mat4 identity;

    static Mat4 translation(float x, float y, float z);
    static Mat4 scaling(float x, float y, float z);
    /// Angles in degrees about each axis; applied x first, z last.
    static Mat4 rotation(Vec3 degrees);
    static Mat4 orthographic(float left, float right, float bottom, float top, float near, float far);
    static Mat4 perspective(float verticalDegrees, float aspect, float near, float far);
    static Mat4 lookAt(Vec3 eye, Vec3 target, Vec3 up);

    /// `a * b` applies b first.
    friend Mat4 operator*(const Mat4& a, const Mat4& b);
    friend bool operator==(const Mat4& a, const Mat4& b);

    /// The inverse; a matrix that has none gives the identity. One that flattens things onto the plane z = 0
    /// is inverted within that plane.
    Mat4 inverted() const;

    Vec2 transformPoint(Vec2 point) const {
        return {m[0] * point.x + m[4] * point.y + m[12], m[1] * point.x + m[5] * point.y + m[13]};
    }
    Vec3 transformPoint(Vec3 point) const {
        return {m[0] * point.x + m[4] * point.y + m[8] * point.z + m[12],
                m[1] * point.x + m[5] * point.y + m[9] * point.z + m[13],
                m[2] * point.x + m[6] * point.y + m[10] * point.z + m[14]};
    }
    /// The bounding box of the transformed rectangle.
    Rect transformRect(const Rect& rect) const;

    /// Splits into scale, rotation (unit quaternion) and translation. With a scale of 0 on any axis the
    /// rotation is the identity; every number is finite.
    void decompose(Vec3* scale, Vec4* rotation, Vec3* translation) const;
};

}  // namespace engine
