#pragma once

#include <cmath>

namespace engine {

/// A 2-D position or direction, measured in points. The y axis points up.
struct Vec2 {
    float x = 0;
    float y = 0;

    constexpr Vec2() = default;
    constexpr Vec2(float x, float y) : x(x), y(y) {}

    constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2 operator*(float s) const { return {x * s, y * s}; }
    constexpr Vec2 operator/(float s) const { return {x / s, y / s}; }
    constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    constexpr Vec2& operator*=(float s) { return *this = *this * s; }
    friend constexpr bool operator==(Vec2, Vec2) = default;

    constexpr float dot(Vec2 o) const { return x * o.x + y * o.y; }
    constexpr float cross(Vec2 o) const { return x * o.y - y * o.x; }
    constexpr float lengthSquared() const { return dot(*this); }
    float length() const { return std::sqrt(lengthSquared()); }
    float distance(Vec2 o) const { return (*this - o).length(); }
    /// Returns the angle in radians, counter-clockwise from the x axis.
    float angle() const { return std::atan2(y, x); }
    /// Returns this vector scaled to length 1. The zero vector is returned unchanged.
    Vec2 normalized() const {
        const float l = length();
        return l > 0 ? *this / l : *this;
    }
    /// Returns this vector rotated counter-clockwise about the origin.
    Vec2 rotated(float radians) const {
        const float c = std::cos(radians), s = std::sin(radians);
        return {x * c - y * s, x * s + y * c};
    }
    /// Interpolates linearly towards `to`. Returns exactly `to` when `t` is 1.
    constexpr Vec2 lerp(Vec2 to, float t) const { return t == 1 ? to : *this + (to - *this) * t; }
};

struct Vec3 {
    float x = 0;
    float y = 0;
    float z = 0;

    constexpr Vec3() = default;
    constexpr Vec3(float x, float y, float z) : x(x), y(y), z(z) {}

    constexpr Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vec3 operator*(float s) const { return {x * s, y * s, z * s}; }
    friend constexpr bool operator==(Vec3, Vec3) = default;

    constexpr float dot(Vec3 o) const { return x * o.x + y * o.y + z * o.z; }
    constexpr Vec3 cross(Vec3 o) const { return {y * o.z - z * o.y, z * o.x - x * o.z, x * o.y - y * o.x}; }
    float length() const { return std::sqrt(dot(*this)); }
    Vec3 normalized() const {
        const float l = length();
        return l > 0 ? *this * (1 / l) : *this;
    }
};

struct Vec4 {
    float x = 0;
    float y = 0;
    float z = 0;
    float w = 0;
    friend constexpr bool operator==(Vec4, Vec4) = default;
};

struct Size {
    float width = 0;
    float height = 0;

    constexpr Size() = default;
    constexpr Size(float width, float height) : width(width), height(height) {}

    constexpr Size operator*(float s) const { return {width * s, height * s}; }
    constexpr Size operator/(float s) const { return {width / s, height / s}; }
    friend constexpr bool operator==(Size, Size) = default;
};

/// A rectangle defined by its lower left corner and its size.
struct Rect {
    Vec2 origin;
    Size size;

    constexpr Rect() = default;
    constexpr Rect(Vec2 origin, Size size) : origin(origin), size(size) {}
    constexpr Rect(float x, float y, float width, float height) : origin(x, y), size(width, height) {}

    constexpr float minX() const { return origin.x; }
    constexpr float maxX() const { return origin.x + size.width; }
    constexpr float minY() const { return origin.y; }
    constexpr float maxY() const { return origin.y + size.height; }

    /// Returns true if `p` is inside the rectangle or on its edge.
    constexpr bool containsPoint(Vec2 p) const {
        return p.x >= minX() && p.x <= maxX() && p.y >= minY() && p.y <= maxY();
    }
    /// Returns true if the rectangles overlap or touch.
    constexpr bool intersectsRect(const Rect& o) const {
        return !(maxX() < o.minX() || o.maxX() < minX() || maxY() < o.minY() || o.maxY() < minY());
    }
    /// Returns the smallest rectangle that contains both.
    Rect unionWith(const Rect& o) const {
        const float x = std::fmin(minX(), o.minX()), y = std::fmin(minY(), o.minY());
        return {x, y, std::fmax(maxX(), o.maxX()) - x, std::fmax(maxY(), o.maxY()) - y};
    }
    friend constexpr bool operator==(const Rect&, const Rect&) = default;
};

constexpr float degreesToRadians(float degrees) {
    return degrees * 0.01745329252f;
}
constexpr float radiansToDegrees(float radians) {
    return radians * 57.29577951f;
}

}  // namespace engine
