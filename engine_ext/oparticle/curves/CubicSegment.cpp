#include "engine_ext/oparticle/curves/CubicSegment.h"

#include <cmath>

namespace OPX {

namespace {

/// A coefficient this small counts as 0, so that the polynomial has a lower degree.
constexpr double minCoefficient = 1e-5;

int findQuadraticRoots(float* roots, double a, double b, double c) {
    if (std::abs(a) < minCoefficient) {
        if (std::abs(b) < minCoefficient)
            return 0;
        roots[0] = static_cast<float>(-c / b);
        return 1;
    }
    const double discriminant = b * b - 4 * a * c;
    if (!(discriminant >= 0))
        return 0;
    const double distance = std::sqrt(discriminant);
    roots[0] = static_cast<float>((distance - b) / (2 * a));
    roots[1] = static_cast<float>((-distance - b) / (2 * a));
    return 2;
}

/// Returns one real root of x^3 + b*x^2 + c*x + d, by Cardano's method.
double findCubicRoot(double b, double c, double d) {
    // Without its quadratic term the polynomial is y^3 + 3*p*y + 2*q, with x = y - shift.
    const double shift = b / 3;
    const double p = c / 3 - shift * shift;
    const double q = shift * shift * shift - shift * c / 2 + d / 2;
    const double discriminant = q * q + p * p * p;
    if (discriminant < 0)
        return 2 * std::sqrt(-p) * std::cos(std::acos(-q / std::sqrt(-p * p * p)) / 3) - shift;
    // Of the two solutions, take the one that does not cancel out.
    const double y = std::cbrt(-q - std::copysign(std::sqrt(discriminant), q));
    return (y == 0 ? 0 : y - p / y) - shift;
}

}  // namespace

int CubicPolynomialRootsGeneric(float (&roots)[3], double a, double b, double c, double d) {
    if (std::abs(a) < 1e-4)
        return findQuadraticRoots(roots, b, c, d);
    const double root = findCubicRoot(b / a, c / a, d / a);
    roots[0] = static_cast<float>(root);
    // Divide by x - root.
    const double linear = a * root + b;
    return 1 + findQuadraticRoots(roots + 1, a, linear, linear * root + c);
}

}  // namespace OPX
