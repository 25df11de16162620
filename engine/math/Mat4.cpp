/*
 * Builds, multiplies, inverts and splits column-major 4x4 transforms. Products and movedBy() work
 * on whole columns as SIMD vectors, while inverted() takes a short path for flat 2-D transforms
 * and a general one for the rest. Both paths fall back to the identity when canDivideBy() rejects
 * the determinant. Results are built separately from the operands, so `a = a * b` works.
 */
#include "engine/math/Mat4.h"

#include <algorithm>
#include <cstring>

#include "engine/math/Column.h"

namespace engine {
namespace {

// Returns true if z is independent of x and y, as it is in the transform of every 2-D node.
bool isFlat(const float* m) {
    // The comparisons are exact. m[3], m[7], m[11] and m[15] rule out perspective, and the other
    // zeros rule out a tilt out of the plane. m[10] and m[14] are left free, so z may still be
    // scaled and moved.
    return m[2] == 0 && m[3] == 0 && m[6] == 0 && m[7] == 0 && m[8] == 0 && m[9] == 0 && m[11] == 0 &&
           m[15] == 1;
}

bool canDivideBy(float determinant) {
    // A determinant such as 1e-39 is not 0, but its reciprocal overflows a float to infinity. NaN
    // fails the first test too.
    return std::isfinite(1 / determinant) && determinant != 0;
}

Mat4 invertedFlat(const float* m) {
    const float determinant = m[0] * m[5] - m[1] * m[4];
    if (!canDivideBy(determinant))
        return Mat4::identity;
    const float k = 1 / determinant;
    const float a = m[5] * k, b = -m[1] * k, c = -m[4] * k, d = m[0] * k;
    // A node that scales up from 0 may have a z scale of 0, but its x-y part can still be inverted.
    const float depth = canDivideBy(m[10]) ? 1 / m[10] : 1;
    // The translation goes through the inverted x-y part and is negated. With a scale of 2 and a
    // translation of (10, 6), a and d are 0.5, so it becomes (-5, -3), which takes (10, 6) back to
    // the origin.
    return {{a, b, 0, 0,      //
             c, d, 0, 0,      //
             0, 0, depth, 0,  //
             -(a * m[12] + c * m[13]), -(b * m[12] + d * m[13]), -m[14] * depth, 1}};
}

// Converts an orthonormal basis to a unit quaternion.
Vec4 quaternionOf(Vec3 x, Vec3 y, Vec3 z) {
    // Each branch takes the square root for a component that is not close to 0, because the others
    // are divided by it: w if the trace is positive, otherwise the axis with the largest diagonal
    // element. The identity has trace 3, so s is 0.25 and w is 1. A half turn about x has trace -1
    // and takes the next branch, where x becomes 1.
    const float trace = x.x + y.y + z.z;
    if (trace > 0) {
        const float s = 0.5f / std::sqrt(trace + 1);
        return {(y.z - z.y) * s, (z.x - x.z) * s, (x.y - y.x) * s, 0.25f / s};
    }
    if (x.x > y.y && x.x > z.z) {
        const float s = 0.5f / std::sqrt(1 + x.x - y.y - z.z);
        return {0.25f / s, (y.x + x.y) * s, (z.x + x.z) * s, (y.z - z.y) * s};
    }
    if (y.y > z.z) {
        const float s = 0.5f / std::sqrt(1 + y.y - x.x - z.z);
        return {(y.x + x.y) * s, 0.25f / s, (z.y + y.z) * s, (z.x - x.z) * s};
    }
    const float s = 0.5f / std::sqrt(1 + z.z - x.x - y.y);
    return {(z.x + x.z) * s, (z.y + y.z) * s, 0.25f / s, (x.y - y.x) * s};
}

}  // namespace

const Mat4 Mat4::identity = {{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}};

Mat4 Mat4::translation(float x, float y, float z) {
    return {{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, x, y, z, 1}};
}

Mat4 Mat4::scaling(float x, float y, float z) {
    return {{x, 0, 0, 0, 0, y, 0, 0, 0, 0, z, 0, 0, 0, 0, 1}};
}

Mat4 Mat4::rotation(Vec3 degrees) {
    const float x = degreesToRadians(degrees.x), y = degreesToRadians(degrees.y),
                z = degreesToRadians(degrees.z);
    const float cx = std::cos(x), sx = std::sin(x);
    const float cy = std::cos(y), sy = std::sin(y);
    const float cz = std::cos(z), sz = std::sin(z);
    // This is the product of the z, y and x rotations, written out by columns. For 90 degrees
    // about z alone, the first column is (0, 1, 0): the x axis turns onto the y axis.
    return {{cz * cy, sz * cy, -sy, 0,                                    //
             cz * sy * sx - sz * cx, sz * sy * sx + cz * cx, cy * sx, 0,  //
             cz * sy * cx + sz * sx, sz * sy * cx - cz * sx, cy * cx, 0,  //
             0, 0, 0, 1}};
}

Mat4 Mat4::orthographic(float left, float right, float bottom, float top, float near, float far) {
    const float width = right - left, height = top - bottom, depth = far - near;
    // Maps the box to -1 to 1 on each axis. The view looks along negative z, so z = -near becomes
    // -1 and z = -far becomes 1. Opposite sides must differ, or this divides by 0.
    return {{2 / width, 0, 0, 0,   //
             0, 2 / height, 0, 0,  //
             0, 0, -2 / depth, 0,  //
             -(right + left) / width, -(top + bottom) / height, -(far + near) / depth, 1}};
}

Mat4 Mat4::perspective(float verticalDegrees, float aspect, float near, float far) {
    // `f` is 1 for a vertical angle of 90 degrees and grows as the angle narrows. The -1 below
    // puts -z into w, and the later division by w makes distant things smaller.
    const float f = 1 / std::tan(degreesToRadians(verticalDegrees) / 2);
    const float depth = near - far;
    return {{f / aspect, 0, 0, 0,             //
             0, f, 0, 0,                      //
             0, 0, (far + near) / depth, -1,  //
             0, 0, 2 * far * near / depth, 0}};
}

Mat4 Mat4::lookAt(Vec3 eye, Vec3 target, Vec3 up) {
    // The camera looks along its own negative z axis, so this axis points away from the target.
    // `up` need not be perpendicular to it, but must not be parallel, as `right` would then be the
    // zero vector.
    const Vec3 back = (eye - target).normalized();
    const Vec3 right = up.cross(back).normalized();
    const Vec3 top = back.cross(right);
    // The axes form the rows, since the transpose of a rotation is its inverse. The last column
    // moves the eye to the origin.
    return {{right.x, top.x, back.x, 0,  //
             right.y, top.y, back.y, 0,  //
             right.z, top.z, back.z, 0,  //
             -right.dot(eye), -top.dot(eye), -back.dot(eye), 1}};
}

Mat4 operator*(const Mat4& a, const Mat4& b) {
    const Column x = columnOf(a, 0), y = columnOf(a, 1), z = columnOf(a, 2), w = columnOf(a, 3);
    Mat4 result;
    for (int i = 0; i < 16; i += 4) {
        // Each column of the product is the sum of the columns of `a`, weighted by the four
        // elements of the same column of `b`.
        const Column column = x * b.m[i] + y * b.m[i + 1] + z * b.m[i + 2] + w * b.m[i + 3];
        std::memcpy(result.m + i, &column, sizeof column);
    }
    return result;
}

Mat4 Mat4::movedBy(float x, float y, float z) const {
    Mat4 result = *this;
    // A translation on the right changes only the last column, so the other three are kept from
    // the copy.
    const Column place =
        columnOf(*this, 0) * x + columnOf(*this, 1) * y + columnOf(*this, 2) * z + columnOf(*this, 3);
    std::memcpy(result.m + 12, &place, sizeof place);
    return result;
}

bool operator==(const Mat4& a, const Mat4& b) {
    return std::equal(a.m, a.m + 16, b.m);
}

Mat4 Mat4::inverted() const {
    if (isFlat(m))
        return invertedFlat(m);

    // The 2x2 determinants of the left and of the right half, by pairs of rows.
    const float a0 = m[0] * m[5] - m[1] * m[4], b0 = m[8] * m[13] - m[9] * m[12];
    const float a1 = m[0] * m[6] - m[2] * m[4], b1 = m[8] * m[14] - m[10] * m[12];
    const float a2 = m[0] * m[7] - m[3] * m[4], b2 = m[8] * m[15] - m[11] * m[12];
    const float a3 = m[1] * m[6] - m[2] * m[5], b3 = m[9] * m[14] - m[10] * m[13];
    const float a4 = m[1] * m[7] - m[3] * m[5], b4 = m[9] * m[15] - m[11] * m[13];
    const float a5 = m[2] * m[7] - m[3] * m[6], b5 = m[10] * m[15] - m[11] * m[14];
    // Each determinant of the left half is multiplied by that of the right half for the other two
    // rows, with the sign of that choice of rows.
    const float determinant = a0 * b5 - a1 * b4 + a2 * b3 + a3 * b2 - a4 * b1 + a5 * b0;
    if (!canDivideBy(determinant))
        return identity;

    // These are the cofactors, already transposed. Dividing them by the determinant gives the
    // inverse.
    Mat4 result = {{m[5] * b5 - m[6] * b4 + m[7] * b3, -m[1] * b5 + m[2] * b4 - m[3] * b3,
                    m[13] * a5 - m[14] * a4 + m[15] * a3, -m[9] * a5 + m[10] * a4 - m[11] * a3,
                    -m[4] * b5 + m[6] * b2 - m[7] * b1, m[0] * b5 - m[2] * b2 + m[3] * b1,
                    -m[12] * a5 + m[14] * a2 - m[15] * a1, m[8] * a5 - m[10] * a2 + m[11] * a1,
                    m[4] * b4 - m[5] * b2 + m[7] * b0, -m[0] * b4 + m[1] * b2 - m[3] * b0,
                    m[12] * a4 - m[13] * a2 + m[15] * a0, -m[8] * a4 + m[9] * a2 - m[11] * a0,
                    -m[4] * b3 + m[5] * b1 - m[6] * b0, m[0] * b3 - m[1] * b1 + m[2] * b0,
                    -m[12] * a3 + m[13] * a1 - m[14] * a0, m[8] * a3 - m[9] * a1 + m[10] * a0}};
    for (float& element : result.m)
        element /= determinant;
    return result;
}

Rect Mat4::transformRect(const Rect& rect) const {
    // Any corner can become an extreme after a rotation, so all four are needed. A unit square
    // turned by 45 degrees about its lower left corner spans about -0.71 to 0.71 in x and 0 to
    // 1.41 in y.
    const Vec2 a = transformPoint(Vec2(rect.minX(), rect.minY()));
    const Vec2 b = transformPoint(Vec2(rect.maxX(), rect.minY()));
    const Vec2 c = transformPoint(Vec2(rect.minX(), rect.maxY()));
    const Vec2 d = transformPoint(Vec2(rect.maxX(), rect.maxY()));
    const auto [minX, maxX] = std::minmax({a.x, b.x, c.x, d.x});
    const auto [minY, maxY] = std::minmax({a.y, b.y, c.y, d.y});
    return {minX, minY, maxX - minX, maxY - minY};
}

void Mat4::decompose(Vec3* scale, Vec4* rotation, Vec3* translation) const {
    // The columns are the images of the axes, so their lengths are the scales. The rotation is
    // exact only if they are perpendicular to each other.
    const Vec3 x(m[0], m[1], m[2]), y(m[4], m[5], m[6]), z(m[8], m[9], m[10]);
    *translation = {m[12], m[13], m[14]};
    *scale = {x.length(), y.length(), z.length()};
    // A reflection is reported as a negative x scale.
    if (x.cross(y).dot(z) < 0)
        scale->x = -scale->x;
    // Dividing by a negative x scale also turns a mirrored basis into the right-handed one that
    // quaternionOf() needs. A scale of (1, -1, 1) is thus reported as (-1, 1, 1) with a half turn
    // about z.
    if (scale->x == 0 || scale->y == 0 || scale->z == 0)
        *rotation = {0, 0, 0, 1};
    else
        *rotation = quaternionOf(x * (1 / scale->x), y * (1 / scale->y), z * (1 / scale->z));
}

}  // namespace engine
