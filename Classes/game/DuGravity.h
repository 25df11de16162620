#pragma once

#include "engine/actions/ActionInterval.h"
#include "engine/math/Geometry.h"

/// Throws a node from one point to another, under a constant gravity.
class DuGravity : public engine::ActionInterval {
public:
    /// Points are in the coordinates of the node's parent; `gravity` in points per second squared, below 0 to
    /// pull downwards.
    static DuGravity* create(float duration, const engine::Vec2& start, const engine::Vec2& end,
                             float gravity);
    bool initWithDuration(float duration, const engine::Vec2& start, const engine::Vec2& end, float gravity);

    void update(float progress) override;

private:
    engine::Vec2 start_;
    engine::Vec2 end_;
    float gravity_ = -3000;
};
