/*
 * Keeps a line as the equation a * x + b * y + c = 0 and answers from it how far points lie from
 * lines and segments and where two segments meet. The sign of the equation's left side tells on
 * which side of the line a point lies, and its size grows evenly with the distance, which is what
 * both the distance and the intersection code use. The two intersection queries pair their four
 * arguments differently, so they can't be swapped for each other.
 */
#include "Classes/effects/visual/geometry/KelmMathUtils_Line.h"

#include <algorithm>
#include <cmath>

#include "Classes/effects/visual/geometry/KelmMathUtils.h"
#include "engine/base/RefPtr.h"

using engine::Vec2;

namespace {

bool isBetween(float value, float end1, float end2) {
    return value >= std::min(end1, end2) && value <= std::max(end1, end2);
}

/// Implements getIntersection() for segments on one line, which are compared along the axis `along`.
Vec2 overlap(const Vec2& a, const Vec2& b, const Vec2& c, const Vec2& d, float Vec2::*along) {
    // The segments are a-c and b-d. They are apart only if both ends of one lie strictly beyond
    // both ends of the other: 0 to 2 and 3 to 5 are apart, but 0 to 3 and 3 to 5 touch and count
    // as an overlap.
    if (std::max(a.*along, c.*along) < std::min(b.*along, d.*along) ||
        std::min(a.*along, c.*along) > std::max(b.*along, d.*along))
        return KelmMathUtils_Line::noPoint;
    return a.*along == b.*along || a.*along == d.*along ? a : c;
}

}  // namespace

KelmMathUtils_Line* KelmMathUtils_Line::create(const Vec2& p1, const Vec2& p2) {
    return engine::create<KelmMathUtils_Line>(p1, p2);
}

KelmMathUtils_Line* KelmMathUtils_Line::create(const Vec2& p, double angle) {
    return create(p, p + Vec2(static_cast<float>(KelmMathUtils::cos(angle)),
                              static_cast<float>(KelmMathUtils::sin(angle))));
}

bool KelmMathUtils_Line::init(const Vec2& p1, const Vec2& p2) {
    // Equal points also end up here and give the vertical line through them. So a_ and b_ are
    // never both 0, and getPointInfo() can divide by their length.
    if (p1.x == p2.x) {
        a_ = 1;
        b_ = 0;
    } else if (p1.y == p2.y) {
        a_ = 0;
        b_ = 1;
    } else {
        a_ = static_cast<double>(p2.y) - p1.y;
        b_ = static_cast<double>(p1.x) - p2.x;
    }
    c_ = -dot(a_, b_, p1.x, p1.y);
    direction_ = (p2 - p1).normalized();
    return true;
}

void KelmMathUtils_Line::getPointInfo(KelmMathUtils_Line_PointInfo& info, const Vec2& p) const {
    const double normalLength = std::hypot(a_, b_);
    // Dividing by the length of (a_, b_) turns the value into a distance whose sign tells the
    // side. For the x axis, with a_ = 0 and b_ = 1, the point (1, 3) gives 3, and going back by 3
    // along the normal gives the foot (1, 0).
    const double signedDistance = valueAt(p) / normalLength;
    info.distance = std::abs(signedDistance);
    info.foot = {static_cast<float>(p.x - signedDistance * a_ / normalLength),
                 static_cast<float>(p.y - signedDistance * b_ / normalLength)};
    info.offset = p - info.foot;
}

void KelmMathUtils_Line::getPointWithLineSegments(KelmMathUtils_Line_Segments_PointInfo& info, const Vec2& p,
                                                  const Vec2& a, const Vec2& b) {
    KelmMathUtils_Line_PointInfo toLine;
    create(a, b)->getPointInfo(toLine, p);
    info.onSegment = isBetween(toLine.foot.x, a.x, b.x) && isBetween(toLine.foot.y, a.y, b.y);
    // Used if the foot misses the segment. For the segment from (0, 0) to (4, 0), the point (7, 4)
    // has its foot at (7, 0), so the end (4, 0) counts and the distance is 5.
    const Vec2& nearerEnd = p.distance(a) < p.distance(b) ? a : b;
    info.point = info.onSegment ? toLine.foot : nearerEnd;
    info.distance = info.onSegment ? toLine.distance : p.distance(nearerEnd);
    info.offset = p - info.point;
}

Vec2 KelmMathUtils_Line::getIntersection(const Vec2& a, const Vec2& b, const Vec2& c, const Vec2& d) {
    constexpr double tiny = 1e-8;
    const KelmMathUtils_Line& second = *create(b, d);
    const double atA = second.valueAt(a);
    const double atC = second.valueAt(c);
    if (std::abs(atA) < tiny && std::abs(atC) < tiny)
        return overlap(a, b, c, d, std::abs(second.b_) < tiny ? &Vec2::y : &Vec2::x);

    const KelmMathUtils_Line& first = *create(a, c);
    if (atA * atC > 0 || first.valueAt(b) * first.valueAt(d) > 0)
        return noPoint;
    // The values at the two ends differ in sign, or just one of them is 0, so the divisor is not 0
    // here. With 1 at `a` and -3 at `c`, the crossing lies 1 / 4 of the way from `a` to `c`.
    return a.lerp(c, static_cast<float>(atA / (atA - atC)));
}

Vec2 KelmMathUtils_Line::ab_cross_cd(const Vec2& a, const Vec2& b, const Vec2& c, const Vec2& d) {
    const auto side = [](const Vec2& p, const Vec2& from, const Vec2& to) {
        return dblcmp(ab_cross_ac(from, to, p), 0);
    };
    // A true crossing needs the ends of each segment strictly on opposite sides of the other. An
    // end that dblcmp() puts on the other line gives 0 and is left to the loop below.
    if (side(c, a, b) * side(d, a, b) < 0 && side(a, c, d) * side(b, c, d) < 0) {
        const double atC = ab_cross_ac(a, b, c);
        return c.lerp(d, static_cast<float>(atC / (atC - ab_cross_ac(a, b, d))));
    }

    const Vec2 endAndOtherSegment[][3] = {{c, a, b}, {d, a, b}, {a, c, d}, {b, c, d}};
    for (const auto& [end, from, to] : endAndOtherSegment) {
        // The order matters, as point_on_line() only means something once the end is known to lie
        // on the line.
        if (side(end, from, to) == 0 && point_on_line(end, from, to) <= 0)
            return end;
    }
    return noPoint;
}
