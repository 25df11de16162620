#pragma once

#include "engine/actions/ActionInterval.h"
#include "engine/math/Geometry.h"

/// An action that moves a node from one point to another along a parabola, under constant gravity.
class DuGravity : public engine::ActionInterval {
public:
    /// Creates the action. `start` and `end` are in the coordinates of the node's parent. `gravity` is in
    /// points per second squared; a negative value pulls downwards.
    static DuGravity* create(float duration, const engine::Vec2& start, const engine::Vec2& end,
                             float gravity);
    bool initWithDuration(float duration, const engine::Vec2& start, const engine::Vec2& end, float gravity);

    void update(float progress) override;

private:
    engine::Vec2 start_;
    engine::Vec2 end_;
    float gravity_ = -3000;
};
