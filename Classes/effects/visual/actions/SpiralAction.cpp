#include "Classes/effects/visual/actions/SpiralAction.h"

#include <cmath>

#include "Classes/effects/visual/geometry/KelmMathUtils.h"
#include "engine/base/RefPtr.h"
#include "engine/scene/Node.h"

using engine::Vec2;

namespace {

constexpr double fullTurn = 360;

/// Returns the direction of `way` in degrees from 0 to 360, counter-clockwise from the x axis.
double polarAngle(const Vec2& way) {
    return way == Vec2() ? 0 : KelmMathUtils::angleTo0_360(KelmMathUtils::atan2(way.y, way.x));
}

Vec2 polarPoint(const Vec2& center, double radius, double degrees) {
    return {static_cast<float>(center.x + radius * KelmMathUtils::cos(degrees)),
            static_cast<float>(center.y + radius * KelmMathUtils::sin(degrees))};
}

}  // namespace

SpiralAction* SpiralAction::create(float duration, const Vec2& endPoint, const Vec2& center) {
    return engine::createWith<SpiralAction>(&SpiralAction::initWithDuration, duration, endPoint, center);
}

bool SpiralAction::initWithDuration(float duration, const Vec2& endPoint, const Vec2& center) {
    end_ = endPoint;
    center_ = center;
    return ActionInterval::initWithDuration(duration);
}

double SpiralAction::caculateAngle(const Vec2& center, const Vec2& start, const Vec2& end) {
    if (start == center || end == center)
        return 0;
    const double startDegrees = polarAngle(start - center);
    const double between = KelmMathUtils::angleOrSupplementaryAngle(polarAngle(end - center) - startDegrees);

    // The end lies that many degrees to one side or the other. If the counter-clockwise side comes near
    // enough, it wins, so that a node that is almost in line with its end point makes a whole turn.
    constexpr float nearEnough = 2;
    const Vec2 miss = polarPoint(center, center.distance(end), startDegrees + between) - end;
    return std::abs(miss.x) <= nearEnough && std::abs(miss.y) <= nearEnough ? between : fullTurn - between;
}

void SpiralAction::startWithTarget(engine::Node* target) {
    ActionInterval::startWithTarget(target);
    const Vec2 start = target->getPosition();
    startRadius_ = center_.distance(start);
    endRadius_ = center_.distance(end_);
    // From the centre a full turn must start in the direction of the end point to land on it.
    startDegrees_ = polarAngle((start == center_ ? end_ : start) - center_);
    turnDegrees_ = fullTurn - caculateAngle(center_, start, end_);
}

void SpiralAction::update(float progress) {
    if (!target_)
        return;
    const double radius = std::lerp(startRadius_, endRadius_, static_cast<double>(progress));
    target_->setPosition(
        progress == 1 ? end_ : polarPoint(center_, radius, startDegrees_ - progress * turnDegrees_));
}

SpiralActionNew* SpiralActionNew::create(float duration, const Vec2& center) {
    return engine::createWith<SpiralActionNew>(&SpiralActionNew::initWithDuration, duration, center);
}

bool SpiralActionNew::initWithDuration(float duration, const Vec2& center) {
    center_ = center;
    return ActionInterval::initWithDuration(duration);
}

void SpiralActionNew::startWithTarget(engine::Node* target) {
    ActionInterval::startWithTarget(target);
    radius_ = center_.distance(target->getPosition());
    startDegrees_ = static_cast<int>(static_cast<float>(polarAngle(target->getPosition() - center_)));
}

void SpiralActionNew::update(float progress) {
    if (target_)
        target_->setPosition(
            polarPoint(center_, radius_ * (1 - progress), startDegrees_ - fullTurn * progress));
}
