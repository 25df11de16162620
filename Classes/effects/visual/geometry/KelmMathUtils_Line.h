#pragma once

#include "engine/base/RefCounted.h"
#include "engine/math/Geometry.h"

/// Where a point lies in relation to a line.
struct KelmMathUtils_Line_PointInfo {
    double distance = 0;
    /// The nearest point of the line.
    engine::Vec2 foot;
    /// The way from the foot to the point.
    engine::Vec2 offset;
};

/// Where a point lies in relation to a segment.
struct KelmMathUtils_Line_Segments_PointInfo {
    double distance = 0;
    /// The nearest point of the segment.
    engine::Vec2 point;
    /// The way from the nearest point to the point.
    engine::Vec2 offset;
    /// Whether the foot of the perpendicular lies on the segment.
    bool onSegment = false;
};

/// An endless straight line, and queries about segments.
class KelmMathUtils_Line : public engine::RefCounted {
public:
    /// What the intersection queries return if there is no intersection.
    static constexpr engine::Vec2 noPoint{99999, 99999};

    /// Creates the line through two points.
    static KelmMathUtils_Line* create(const engine::Vec2& p1, const engine::Vec2& p2);
    /// Creates the line through `p` at an angle in degrees, counter-clockwise from the x axis.
    static KelmMathUtils_Line* create(const engine::Vec2& p, double angle);
    bool init(const engine::Vec2& p1, const engine::Vec2& p2);

    /// Returns the unit vector from the first point towards the second.
    const engine::Vec2& getDirection() const { return direction_; }
    void getPointInfo(KelmMathUtils_Line_PointInfo& info, const engine::Vec2& p) const;

    /// Relates `p` to the segment from `a` to `b`.
    static void getPointWithLineSegments(KelmMathUtils_Line_Segments_PointInfo& info, const engine::Vec2& p,
                                         const engine::Vec2& a, const engine::Vec2& b);
    /// Returns the point where the segment a-c crosses the segment b-d, or `noPoint`. If they overlap on one
    /// line, it returns `a` if that is also an end of the other segment, and otherwise `c`.
    static engine::Vec2 getIntersection(const engine::Vec2& a, const engine::Vec2& b, const engine::Vec2& c,
                                        const engine::Vec2& d);
    /// Returns the point where the segment a-b crosses the segment c-d, or `noPoint`. If they only touch or
    /// overlap, it returns the first of `c`, `d`, `a` and `b` that lies on the other segment.
    static engine::Vec2 ab_cross_cd(const engine::Vec2& a, const engine::Vec2& b, const engine::Vec2& c,
                                    const engine::Vec2& d);

private:
    /// Returns a value that is 0 on the line and has one sign on each side of it.
    double valueAt(const engine::Vec2& p) const { return a_ * p.x + b_ * p.y + c_; }

    // The line is a * x + b * y + c = 0.
    double a_ = 1;
    double b_ = 0;
    double c_ = 0;
    engine::Vec2 direction_;
};
