/*
 * Moves a node along a parabola by adding a vertical offset to the straight path between two
 * points. update() works out the position from the progress alone, so skipped frames do not change
 * the path.
 */
#include "Classes/game/DuGravity.h"

#include "engine/base/RefPtr.h"
#include "engine/scene/Node.h"

DuGravity* DuGravity::create(float duration, const engine::Vec2& start, const engine::Vec2& end,
                             float gravity) {
    return engine::createWith<DuGravity>(&DuGravity::initWithDuration, duration, start, end, gravity);
}

bool DuGravity::initWithDuration(float duration, const engine::Vec2& start, const engine::Vec2& end,
                                 float gravity) {
    start_ = start;
    end_ = end;
    gravity_ = gravity;
    return ActionInterval::initWithDuration(duration);
}

void DuGravity::update(float progress) {
    if (!target_)
        return;
    // The vertical offset from the straight line that gravity causes. It is zero at both ends.
    const float fall = 0.5f * gravity_ * duration_ * duration_ * (progress - 1) * progress;
    // With gravity -3000 and a duration of 1 s, the node is 375 points above the line at half
    // time.
    target_->setPosition(start_.lerp(end_, progress) + engine::Vec2(0, fall));
}
