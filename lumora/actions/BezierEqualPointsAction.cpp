/*
 * Moves a node along straight lines between the given points. Each update turns the progress into
 * a place in the list, interpolates between the two points around it and, if asked, turns the node
 * along that segment. With a single point the node is simply put there.
 */
#include "lumora/actions/BezierEqualPointsAction.h"

#include <algorithm>
#include <cmath>

#include "engine/base/RefPtr.h"
#include "engine/scene/Node.h"

namespace lumora {

BezierEqualPointsAction* BezierEqualPointsAction::create(float duration, std::vector<engine::Vec2> points,
                                                         bool orientToPath) {
    return engine::createWith<BezierEqualPointsAction>(&BezierEqualPointsAction::initWithDuration, duration,
                                                       std::move(points), orientToPath);
}

bool BezierEqualPointsAction::initWithDuration(float duration, std::vector<engine::Vec2> points,
                                               bool orientToPath) {
    points_ = std::move(points);
    orientToPath_ = orientToPath;
    return ActionInterval::initWithDuration(duration);
}

void BezierEqualPointsAction::update(float progress) {
    // Without this check, size() - 1 would wrap around and the indexing below would leave the
    // list.
    if (points_.empty())
        return;
    const size_t last = points_.size() - 1;
    // An easing can overshoot the range 0 to 1, but the path does not extend beyond its ends.
    const float place = std::clamp(progress, 0.0f, 1.0f) * static_cast<float>(last);
    // The whole part of the place picks the segment and the rest is the share of it covered. With
    // 5 points and progress 0.6, the place is 2.4: 40% of the way from point 2 to point 3. At
    // progress 1 both ends are the last point.
    const size_t index = std::min(static_cast<size_t>(place), last);
    const engine::Vec2 from = points_[index];
    const engine::Vec2 to = points_[std::min(index + 1, last)];
    target_->setPosition(from + (to - from) * (place - static_cast<float>(index)));
    // At the end, the node faces along the last segment.
    if (orientToPath_ && last > 0)
        turnAlong(points_[std::min(index + 1, last)] - points_[std::min(index, last - 1)]);
}

void BezierEqualPointsAction::turnAlong(engine::Vec2 way) {
    // Two equal points in a row give no direction, so the node keeps its rotation.
    if (way.x == 0 && way.y == 0)
        return;
    // Converts radians to degrees and flips the sign: from rotation 0, the way (0, 1) gives -90.
    constexpr float clockwiseDegrees = -57.29578f;
    const float turn = std::atan2(way.y, way.x) * clockwiseDegrees - target_->getRotation();
    target_->setRotation(target_->getRotation() + std::fmod(turn + 180, 360.0f) - 180);
}

}  // namespace lumora
