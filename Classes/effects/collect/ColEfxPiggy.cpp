#include "Classes/effects/collect/ColEfxPiggy.h"

#include "Classes/effects/collect/FlightParts.h"

using namespace engine;

namespace {

constexpr float celebrationSeconds = 1.5f;
/// The ghosts of a stage are smaller than others, until they leave it.
constexpr float stageGhostGrowth = 1.3f;
/// Ghosts in so many of the board's top rows are near the goal.
constexpr float nearRows = 3;

/// Returns a curve that sets off to `side`, as drawHook() does, and comes in from the left.
BezierConfig drawBow(const Vec2& start, const Vec2& end, float side) {
    const int firstAside = OrvUtil::randomInt(40, 65);
    const float along = randomBetween(35, 50);
    const float secondAside = randomBetween(firstAside, 70);
    return {end, besideWay(start, end, along, side * static_cast<float>(firstAside)),
            besideWay(start, end, along, secondAside)};
}

}  // namespace

void ColEfxPiggy::fly(const GameCandy& candy) {
    constexpr Pace pace{0.5f, 2.0f / 15};
    const Vec2 target = aimAtOpenGoal();
    Node* const carrier = addCarrier(plainZOrder);
    QCoreSpine* const ghost = takeSkeleton(candy, carrier);
    const std::string dying = kind_ == WIN_CANDY_PIGGY ? "white_dying_" : "green_dying_";
    playOnFlight(ghost, dying + std::to_string(OrvUtil::randomInt(1, 2)));
    if (candy.getType() == CANDY_TYPE_PIGGY_BIG)
        ghost->runAction(createCentering(celebrationSeconds, stageGhostGrowth));
    carrier->runAction(Sequence::create(
        {DelayTime::create(celebrationSeconds), createPath(target, pace), createShrinkAndLanding()}));
}

FiniteTimeAction* ColEfxPiggy::createFlyAnim(GameCandy* candy) {
    constexpr Pace pace{7.0f / 12, 0.2f};
    setOrigin(candy->getLogicPos(), candy->getGoalKind());
    return createPath(aimAtOpenGoal(), pace);
}

// Four times in five, a ghost near the goal takes a hook and one further down a bow.
FiniteTimeAction* ColEfxPiggy::createPath(const Vec2& target, const Pace& pace) const {
    const bool usual = OrvUtil::randomInt(1, 100) < 80;
    const auto draw = usual == (getDepth() < nearRows) ? drawHook : drawBow;
    const float side = OrvUtil::randomInt(1, 2) == 2 ? 1 : -1;
    return createHeadFirst(getSecondsTo(target, pace), draw(start_, target, side));
}
