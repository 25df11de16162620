#pragma once

#include "engine/actions/ActionInterval.h"
#include "engine/math/Geometry.h"

/// An action that turns a node clockwise about a centre until it lands on an end point. The node's distance
/// from the centre changes linearly. All points are in the space of the node's parent.
class SpiralAction : public engine::ActionInterval {
public:
    static SpiralAction* create(float duration, const engine::Vec2& endPoint, const engine::Vec2& center);
    bool initWithDuration(float duration, const engine::Vec2& endPoint, const engine::Vec2& center);

    /// Returns the degrees by which the clockwise way from `start` to `end` falls short of a full turn. If
    /// either point is the centre, it returns 0.
    static double caculateAngle(const engine::Vec2& center, const engine::Vec2& start,
                                const engine::Vec2& end);

    SpiralAction* clone() const override { return create(duration_, end_, center_); }
    /// Returns a plain copy: a spiral always turns clockwise.
    SpiralAction* reverse() const override { return clone(); }
    void startWithTarget(engine::Node* target) override;
    void update(float progress) override;

private:
    engine::Vec2 center_;
    engine::Vec2 end_;
    double startRadius_ = 0;
    double endRadius_ = 0;
    double startDegrees_ = 0;
    double turnDegrees_ = 0;
};

/// An action that draws a node into a centre in exactly one clockwise turn.
class SpiralActionNew : public engine::ActionInterval {
public:
    static SpiralActionNew* create(float duration, const engine::Vec2& center);
    bool initWithDuration(float duration, const engine::Vec2& center);

    SpiralActionNew* clone() const override { return create(duration_, center_); }
    /// Returns a plain copy: a spiral always turns clockwise.
    SpiralActionNew* reverse() const override { return clone(); }
    void startWithTarget(engine::Node* target) override;
    void update(float progress) override;

private:
    engine::Vec2 center_;
    float radius_ = 0;
    int startDegrees_ = 0;
};
