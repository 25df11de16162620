/*
 * Moves, scales, rotates and skews a node over time. Each action reads the node's current value
 * when it starts and blends from there, so it can be run again from another state. The path
 * actions share their start and update, and differ in pointAt(), which turns progress into a
 * position.
 */
#include "engine/actions/ActionTransform.h"

#include <cmath>

#include "engine/scene/Node.h"

namespace engine {

bool PathAction::init(float duration, Vec2 end) {
    end_ = end;
    return initWithDuration(duration);
}

void PathAction::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    start_ = previousPosition_ = target->getPosition();
}

void PathAction::update(float progress) {
    // At exactly 1 the end point is used as it is, because the arithmetic in pointAt() could miss
    // it by a rounding error. A progress above 1, from an ease that overshoots, still goes through
    // pointAt().
    previousPosition_ = progress == 1 ? end_ : pointAt(progress);
    target_->setPosition(previousPosition_);
}

MoveTo* MoveTo::create(float duration, Vec2 end) {
    return engine::create<MoveTo>(duration, end);
}

Vec2 MoveTo::pointAt(float progress) const {
    return start_.lerp(end_, progress);
}

JumpTo* JumpTo::create(float duration, Vec2 end, float height, int jumps) {
    return engine::create<JumpTo>(duration, end, height, jumps);
}

bool JumpTo::init(float duration, Vec2 end, float height, int jumps) {
    height_ = height;
    jumps_ = jumps;
    return PathAction::init(duration, end);
}

Vec2 JumpTo::pointAt(float progress) const {
    // The fraction within the current jump. With 2 jumps, progress 0.25 gives 0.5, where 4 * 0.5 *
    // 0.5 = 1 reaches the full height, and progress 0.5 gives 0, back on the line.
    const float jump = std::fmod(progress * static_cast<float>(jumps_), 1.0f);
    return start_.lerp(end_, progress) + Vec2(0, height_ * 4 * jump * (1 - jump));
}

BezierTo* BezierTo::create(float duration, const BezierConfig& config) {
    return engine::create<BezierTo>(duration, config);
}

bool BezierTo::init(float duration, const BezierConfig& config) {
    config_ = config;
    return PathAction::init(duration, config.endPosition);
}

Vec2 BezierTo::pointAt(float progress) const {
    // The curve's first point is the node's start position, which the config doesn't hold. The
    // four weights add up to 1: at progress 0.5 they are 0.125, 0.375, 0.375 and 0.125.
    const float rest = 1 - progress;
    return start_ * (rest * rest * rest) + config_.controlPoint1 * (3 * progress * rest * rest) +
           config_.controlPoint2 * (3 * progress * progress * rest) + end_ * (progress * progress * progress);
}

ScaleTo* ScaleTo::create(float duration, float scaleX, float scaleY) {
    return engine::create<ScaleTo>(duration, Vec2(scaleX, scaleY));
}

bool ScaleTo::init(float duration, Vec2 end) {
    end_ = end;
    return initWithDuration(duration);
}

void ScaleTo::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    start_ = {target->getScaleX(), target->getScaleY()};
}

void ScaleTo::update(float progress) {
    const Vec2 scale = start_.lerp(end_, progress);
    target_->setScale(scale.x, scale.y);
}

ScaleBy* ScaleBy::create(float duration, float factorX, float factorY) {
    return engine::create<ScaleBy>(duration, Vec2(factorX, factorY));
}

bool ScaleBy::init(float duration, Vec2 factor) {
    factor_ = factor;
    return initWithDuration(duration);
}

void ScaleBy::startWithTarget(Node* target) {
    ScaleTo::startWithTarget(target);
    // Needs start_, so the base class has to start first. The end is worked out on every start:
    // with factor 1.5, a scale of 2 goes to 3, and a second run goes on to 4.5.
    end_ = {start_.x * factor_.x, start_.y * factor_.y};
}

RotateTo* RotateTo::create(float duration, float degrees) {
    return engine::create<RotateTo>(duration, degrees);
}

bool RotateTo::init(float duration, float degrees) {
    end_ = degrees;
    return initWithDuration(duration);
}

void RotateTo::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    start_ = target->getRotation();
    // The remainder lies between -180 and 180, which gives the shorter way round. From 350 to 10
    // degrees the difference is -340 and the turn is 20.
    turn_ = std::remainder(end_ - start_, 360.0f);
}

void RotateTo::update(float progress) {
    // Setting end_ itself at the end leaves the node at 10 rather than 370 in that case, so
    // repeated turns don't let the angle grow.
    target_->setRotation(progress == 1 ? end_ : start_ + turn_ * progress);
}

SkewTo* SkewTo::create(float duration, float degreesX, float degreesY) {
    return engine::create<SkewTo>(duration, Vec2(degreesX, degreesY));
}

bool SkewTo::init(float duration, Vec2 end) {
    end_ = end;
    return initWithDuration(duration);
}

void SkewTo::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    start_ = {target->getSkewX(), target->getSkewY()};
}

void SkewTo::update(float progress) {
    const Vec2 skew = start_.lerp(end_, progress);
    target_->setSkewX(skew.x);
    target_->setSkewY(skew.y);
}

}  // namespace engine
