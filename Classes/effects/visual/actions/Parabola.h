#pragma once

#include "engine/actions/ActionInterval.h"
#include "engine/math/Geometry.h"

/// An action that throws a node from an origin and follows its flight for ten seconds. It cannot be copied.
class Parabola : public engine::ActionInterval {
public:
    /// Creates the action. `speed` is in points per second, `angle` in degrees counter-clockwise from the x
    /// axis, and `gravity` in points per second squared; a positive value pulls downwards.
    static Parabola* create(const engine::Vec2& origin, float speed, float angle, float gravity);
    bool init(const engine::Vec2& origin, float speed, float angle, float gravity);

    /// Returns the way from the origin to where the flight is after `seconds`.
    engine::Vec2 getPositionOffset(float seconds) const;

    void update(float progress) override;

private:
    engine::Vec2 origin_;
    engine::Vec2 velocity_;
    float gravity_ = 0;
};

class ParabolaTo {
public:
    /// Returns an action that moves a node from `start`, where it must be, to `end` in an eased arc. `height`
    /// lifts the arc and `angle`, in degrees, tilts it; 90 leaves it level.
    static engine::ActionInterval* create(float duration, const engine::Vec2& start, const engine::Vec2& end,
                                          float height, float angle);
};
