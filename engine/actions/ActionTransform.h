#pragma once

#include "engine/actions/ActionInterval.h"
#include "engine/math/Geometry.h"

namespace engine {

/// The base class of actions that move a node from its current position to exactly a given end point.
class PathAction : public ActionInterval {
public:
    void startWithTarget(Node* target) override;
    void update(float progress) override;

protected:
    bool init(float duration, Vec2 end);
    virtual Vec2 pointAt(float progress) const = 0;

    Vec2 start_;
    Vec2 end_;
    /// The position set by the latest update, or the start position before the first update.
    Vec2 previousPosition_;
};

/// Moves a node along a straight line.
class MoveTo : public PathAction {
public:
    static MoveTo* create(float duration, Vec2 end);
    using PathAction::init;
    MoveTo* clone() const override { return create(duration_, end_); }

protected:
    Vec2 pointAt(float progress) const override;
};

/// Moves a node in parabolic jumps along a straight line. A negative height curves downwards, and a height of
/// 0 stays on the line.
class JumpTo : public PathAction {
public:
    static JumpTo* create(float duration, Vec2 end, float height, int jumps);
    bool init(float duration, Vec2 end, float height, int jumps);
    JumpTo* clone() const override { return create(duration_, end_, height_, jumps_); }

protected:
    Vec2 pointAt(float progress) const override;

    float height_ = 0;
    int jumps_ = 1;
};

/// The points of a cubic Bezier curve, in the coordinates of the node's parent.
struct BezierConfig {
    Vec2 endPosition;
    Vec2 controlPoint1;
    Vec2 controlPoint2;
};

class BezierTo : public PathAction {
public:
    static BezierTo* create(float duration, const BezierConfig& config);
    bool init(float duration, const BezierConfig& config);
    BezierTo* clone() const override { return create(duration_, config_); }

protected:
    Vec2 pointAt(float progress) const override;

    BezierConfig config_;
};

class ScaleTo : public ActionInterval {
public:
    static ScaleTo* create(float duration, float scale) { return create(duration, scale, scale); }
    static ScaleTo* create(float duration, float scaleX, float scaleY);
    bool init(float duration, Vec2 end);
    ScaleTo* clone() const override { return create(duration_, end_.x, end_.y); }

    void startWithTarget(Node* target) override;
    void update(float progress) override;

protected:
    Vec2 start_;
    Vec2 end_;
};

/// Multiplies the node's initial scale by a factor.
class ScaleBy : public ScaleTo {
public:
    static ScaleBy* create(float duration, float factor) { return create(duration, factor, factor); }
    static ScaleBy* create(float duration, float factorX, float factorY);
    bool init(float duration, Vec2 factor);
    ScaleBy* clone() const override { return create(duration_, factor_.x, factor_.y); }

    void startWithTarget(Node* target) override;

private:
    Vec2 factor_;
};

/// Rotates a node to an angle in degrees, in whichever direction is shorter.
class RotateTo : public ActionInterval {
public:
    static RotateTo* create(float duration, float degrees);
    bool init(float duration, float degrees);
    RotateTo* clone() const override { return create(duration_, end_); }

    void startWithTarget(Node* target) override;
    void update(float progress) override;

private:
    float start_ = 0;
    float turn_ = 0;
    float end_ = 0;
};

class SkewTo : public ActionInterval {
public:
    static SkewTo* create(float duration, float degreesX, float degreesY);
    bool init(float duration, Vec2 end);
    SkewTo* clone() const override { return create(duration_, end_.x, end_.y); }

    void startWithTarget(Node* target) override;
    void update(float progress) override;

private:
    Vec2 start_;
    Vec2 end_;
};

}  // namespace engine
