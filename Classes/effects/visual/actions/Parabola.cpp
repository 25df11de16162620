/*
 * Flight positions come in closed form from the launch velocity and the gravity, so BeatBoss can
 * read offsets at its own times without running the action. ParabolaTo shares none of this and
 * builds a Bezier curve.
 */
#include "Classes/effects/visual/actions/Parabola.h"

#include <cmath>

#include "Classes/game/OrvUtil.h"
#include "engine/actions/ActionEase.h"
#include "engine/actions/ActionTransform.h"
#include "engine/scene/Node.h"

using engine::Vec2;

Parabola* Parabola::create(const Vec2& origin, float speed, float angle, float gravity) {
    return engine::create<Parabola>(origin, speed, angle, gravity);
}

bool Parabola::init(const Vec2& origin, float speed, float angle, float gravity) {
    constexpr float flightSeconds = 10;
    origin_ = origin;
    velocity_ = Vec2(speed, 0).rotated(OrvUtil::angel2Radian(angle));
    gravity_ = gravity;
    return initWithDuration(flightSeconds);
}

// Launched straight up at 1300 under a gravity of 5000, the flight peaks after 0.26 seconds, 169
// points above the origin.
Vec2 Parabola::getPositionOffset(float seconds) const {
    return velocity_ * seconds - Vec2(0, gravity_ * seconds * seconds / 2);
}

void Parabola::update(float progress) {
    if (target_)
        target_->setPosition(origin_ + getPositionOffset(duration_ * progress));
}

engine::ActionInterval* ParabolaTo::create(float duration, const Vec2& start, const Vec2& end, float height,
                                           float angle) {
    const float tilt = std::cos(angle * 3.14159f / 180);
    // From (100, 50) to (300, 50) with height 80 and angle 90, the control points are about (150,
    // 130) and (200, 130).
    const auto controlPoint = [&](float share) {
        const float x = start.x + (end.x - start.x) * share;
        return Vec2(x, start.y + height + tilt * x);
    };
    engine::BezierConfig curve;
    curve.controlPoint1 = controlPoint(0.25f);
    curve.controlPoint2 = controlPoint(0.5f);
    curve.endPosition = end;
    return engine::EaseInOut::create(engine::BezierTo::create(duration, curve), 0.5f);
}
