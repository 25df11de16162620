#pragma once

namespace OPX {

/// The cubic polynomial a*u^3 + b*u^2 + c*u + d.
struct CubicSegment {
    float a = 0;
    float b = 0;
    float c = 0;
    float d = 0;

    constexpr float Evaluate(float u) const { return ((a * u + b) * u + c) * u + d; }
    constexpr CubicSegment operator*(float scale) const {
        return {a * scale, b * scale, c * scale, d * scale};
    }
    /// Returns the polynomial that, multiplied by u, is the integral from 0 to u.
    constexpr CubicSegment Integrated() const { return {a / 4, b / 3, c / 2, d}; }
    /// Returns the polynomial that, multiplied by u^2, is the double integral from 0 to u.
    constexpr CubicSegment DoubleIntegrated() const { return {a / 20, b / 12, c / 6, d / 2}; }
};

/// Finds the real roots of a*x^3 + b*x^2 + c*x + d, writes them to `roots` and returns their number. A double
/// root may be written twice.
int CubicPolynomialRootsGeneric(float (&roots)[3], double a, double b, double c, double d);

}  // namespace OPX
