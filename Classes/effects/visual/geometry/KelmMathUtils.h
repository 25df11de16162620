#pragma once

#include <vector>

#include "engine/math/Geometry.h"

/// Trigonometry in degrees, triangles and simple statistics.
class KelmMathUtils {
public:
    static double atan2(double y, double x);
    static double asin(double value);
    static double acos(double value);
    static double sin(double degrees);
    static double cos(double degrees);
    static double tan(double degrees);

    /// Returns the same direction as an angle from 0 to 360. A positive number of whole turns gives 360.
    static double angleTo0_360(double degrees);
    /// Returns the same direction as an angle above -180 and up to 180.
    static double angleTo_180_180(double degrees);
    /// Returns the angle, from 0 to 180, between this direction and the x axis.
    static double angleOrSupplementaryAngle(double degrees);

    static float areaOfTriangle(const engine::Vec2& a, const engine::Vec2& b, const engine::Vec2& c);
    /// Returns whether `p` lies in the triangle, or so near that it adds at most 5 to the sum of the areas
    /// that it forms with the sides.
    static bool isPointInTriangle(const engine::Vec2& p, const engine::Vec2& a, const engine::Vec2& b,
                                  const engine::Vec2& c);

    /// Returns the mean, or 0 if there are no values.
    static float getAvg(const std::vector<float>& values);
    /// Returns the standard deviation, despite the name, or 0 if there are no values.
    static float getVariance(const std::vector<float>& values);
};

/// Returns 0 if the numbers differ by at most a millionth, and otherwise the sign of x - y.
int dblcmp(double x, double y);
double dot(double x1, double y1, double x2, double y2);
double cross(double x1, double y1, double x2, double y2);
/// For a point `p` on the line through `a` and `b`, returns -1 if it lies between them, 0 if it lies on one
/// of them, and 1 if it lies outside.
int point_on_line(const engine::Vec2& p, const engine::Vec2& a, const engine::Vec2& b);
/// Returns the cross product of b - a and c - a, which is positive if `c` lies to the left of the way from
/// `a` to `b`.
double ab_cross_ac(const engine::Vec2& a, const engine::Vec2& b, const engine::Vec2& c);
