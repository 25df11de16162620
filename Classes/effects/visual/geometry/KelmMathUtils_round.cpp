/*
 * Finds where a line meets a circle by comparing the radius with the distance that
 * KelmMathUtils_Line reports for the centre. getIntersection() builds a temporary circle and line
 * for this and then picks one of the common points.
 */
#include "Classes/effects/visual/geometry/KelmMathUtils_round.h"

#include <cmath>

#include "Classes/effects/visual/geometry/KelmMathUtils_Line.h"
#include "engine/base/RefPtr.h"

using engine::Vec2;
using Kind = KelmMathUtils_Round_LineInfo::Kind;

KelmMathUtils_round* KelmMathUtils_round::create(double radius, const Vec2& center) {
    return engine::create<KelmMathUtils_round>(radius, center);
}

bool KelmMathUtils_round::init(double radius, const Vec2& center) {
    radius_ = radius;
    center_ = center;
    return true;
}

void KelmMathUtils_round::getLineInfo(KelmMathUtils_Round_LineInfo& info,
                                      const KelmMathUtils_Line* line) const {
    KelmMathUtils_Line_PointInfo center;
    line->getPointInfo(center, center_);
    const double distance = center.distance;
    if (distance > radius_) {
        info = {distance, Kind::Apart, {}};
    } else if (distance == radius_) {
        info = {distance, Kind::Tangent, {center.foot}};
    } else {
        // Half the chord, by Pythagoras: radius 5 and distance 3 give 4, so the points lie 4 to
        // either side of the foot. This relies on getDirection() being a unit vector.
        const Vec2 halfChord =
            line->getDirection() * static_cast<float>(std::sqrt(radius_ * radius_ - distance * distance));
        info = {distance, Kind::TwoPoints, {center.foot + halfChord, center.foot - halfChord}};
    }
}

Vec2 KelmMathUtils_round::getIntersection(double radius, const Vec2& center, const Vec2& a, const Vec2& b) {
    KelmMathUtils_Round_LineInfo info;
    create(radius, center)->getLineInfo(info, KelmMathUtils_Line::create(a, b));
    if (info.points.empty())
        return KelmMathUtils_Line::noPoint;
    // For a tangent both are the same single point, so it needs no case of its own.
    const Vec2 first = info.points.front();
    const Vec2 last = info.points.back();
    const Vec2 nearer = a.distance(first) < a.distance(last) ? first : last;
    // Only the distance from `a` counts, so a point on the far side of `a` from `b` is accepted
    // too, while one exactly as far away as `b` is not.
    return (nearer - a).lengthSquared() < (b - a).lengthSquared() ? nearer : KelmMathUtils_Line::noPoint;
}
