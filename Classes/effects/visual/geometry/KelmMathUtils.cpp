/*
 * Does trigonometry in degrees, tests triangles, averages numbers and supplies the vector products
 * that the line queries build on. The angle methods lean on one another:
 * angleOrSupplementaryAngle() takes the size of what angleTo_180_180() makes of the result of
 * angleTo0_360(). The functions keep no state between calls.
 */
#include "Classes/effects/visual/geometry/KelmMathUtils.h"

#include <cmath>
#include <numbers>
#include <numeric>

using engine::Vec2;

namespace {

constexpr double degreesPerRadian = 180 / std::numbers::pi;

}  // namespace

double KelmMathUtils::atan2(double y, double x) {
    return std::atan2(y, x) * degreesPerRadian;
}

double KelmMathUtils::asin(double value) {
    return std::asin(value) * degreesPerRadian;
}

double KelmMathUtils::acos(double value) {
    return std::acos(value) * degreesPerRadian;
}

double KelmMathUtils::sin(double degrees) {
    return std::sin(degrees / degreesPerRadian);
}

double KelmMathUtils::cos(double degrees) {
    return std::cos(degrees / degreesPerRadian);
}

double KelmMathUtils::tan(double degrees) {
    return std::tan(degrees / degreesPerRadian);
}

double KelmMathUtils::angleTo0_360(double degrees) {
    const double rest = std::fmod(degrees, 360);
    // fmod() keeps the sign of its input, so -90 leaves -90 and becomes 270. The second test turns
    // 720, which leaves 0, into 360, while 0 itself stays 0.
    return rest < 0 || (rest == 0 && degrees > 0) ? rest + 360 : rest;
}

double KelmMathUtils::angleTo_180_180(double degrees) {
    const double angle = angleTo0_360(degrees);
    return angle > 180 ? angle - 360 : angle;
}

double KelmMathUtils::angleOrSupplementaryAngle(double degrees) {
    return std::abs(angleTo_180_180(degrees));
}

float KelmMathUtils::areaOfTriangle(const Vec2& a, const Vec2& b, const Vec2& c) {
    // Unlike a formula on the side lengths, the cross product stays exact for a flat triangle.
    return static_cast<float>(std::abs(ab_cross_ac(a, b, c)) / 2);
}

bool KelmMathUtils::isPointInTriangle(const Vec2& p, const Vec2& a, const Vec2& b, const Vec2& c) {
    // This is an area, not a distance. A point just beyond a side adds that side's length times
    // its distance from it, so it may lie 0.5 away from a side of 10, but only 0.05 from a side of
    // 100.
    constexpr float tolerance = 5;
    return areaOfTriangle(p, a, b) + areaOfTriangle(p, b, c) + areaOfTriangle(p, a, c) <=
           areaOfTriangle(a, b, c) + tolerance;
}

float KelmMathUtils::getAvg(const std::vector<float>& values) {
    if (values.empty())
        return 0;
    return std::accumulate(values.begin(), values.end(), 0.0f) / static_cast<float>(values.size());
}

float KelmMathUtils::getVariance(const std::vector<float>& values) {
    const float mean = getAvg(values);
    std::vector<float> squares = values;
    for (float& value : squares)
        value = (value - mean) * (value - mean);
    // The squares are divided by their count, not by one less: 1 and 3 have the mean 2 and give 1.
    return std::sqrt(getAvg(squares));
}

int dblcmp(double x, double y) {
    constexpr double tolerance = 1e-6;
    if (std::abs(x - y) <= tolerance)
        return 0;
    return x > y ? 1 : -1;
}

double dot(double x1, double y1, double x2, double y2) {
    return x1 * x2 + y1 * y2;
}

double cross(double x1, double y1, double x2, double y2) {
    return x1 * y2 - x2 * y1;
}

int point_on_line(const Vec2& p, const Vec2& a, const Vec2& b) {
    // Seen from a point between them, the ends lie in opposite directions, so the product is
    // negative: for 1 between 0 and 3 it is -1 * 2 = -2. Off the line the sign proves nothing, so
    // callers test that first with ab_cross_ac().
    return dblcmp(dot(a.x - p.x, a.y - p.y, b.x - p.x, b.y - p.y), 0);
}

double ab_cross_ac(const Vec2& a, const Vec2& b, const Vec2& c) {
    return cross(b.x - a.x, b.y - a.y, c.x - a.x, c.y - a.y);
}
