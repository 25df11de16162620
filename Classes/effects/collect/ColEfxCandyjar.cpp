/*
 * Frees a bird from a nest and flies it to the goal after a random prelude. The carrier does the
 * travelling and the final shrinking, while the bird on it centres and grows, so the two sets of
 * actions do not disturb each other.
 */
#include "Classes/effects/collect/ColEfxCandyjar.h"

#include "Classes/DarvCore/QCoreLayer.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/effects/collect/FlightParts.h"
#include "Classes/pieces/types/animals/GameCandyNest.h"

using namespace engine;

namespace {

constexpr float topRowSeconds = 0.65f;
constexpr float secondsPerRow = 0.1f;
constexpr float easeRate = 1.1f;
constexpr float growSeconds = 0.2f;
constexpr float growth = 1.3f;

/// Of the three ways to leave, this one hovers and the others dip first.
constexpr int hoveringStyle = 3;
constexpr float hoverSeconds = 0.8f;

// The way back ends exactly at the nest, whatever the random dip, so the flight starts from there.
// The whole dip lasts 0.2 + 0.5 + 0.3 = 1 s.
FiniteTimeAction* createDip(const Vec2& nest) {
    constexpr float fallSeconds = 0.2f;
    constexpr float climbSeconds = 0.5f;
    constexpr float restSeconds = 0.3f;
    const Vec2 dip{randomBetween(-50, 50), randomBetween(90, 130)};
    return Sequence::create({MoveTo::create(fallSeconds, nest - dip), MoveTo::create(climbSeconds, nest),
                             DelayTime::create(restSeconds)});
}

}  // namespace

void ColEfxCandyjar::fly(const GameCandy& candy) {
    // Any other type of piece makes the cast null and gives CANDY_COLOR_NONE.
    const auto* const nest = dynamic_cast<const GameCandyNest*>(&candy);
    const CANDY_COLOR color = nest ? nest->getBeatColor() : CANDY_COLOR_NONE;
    const Vec2 target = aimAtOpenGoal();
    Node* const carrier = addCarrier(getKindZOrder());
    QCoreSpine* const bird = takeSkeleton(candy, carrier);
    // The bird's position is relative to its carrier at start_, so the sum is its place on the
    // layer.
    showFeathers(color, start_ + bird->getPosition());

    // One number picks both the animation and the carrier's prelude, which have to match.
    const int style = OrvUtil::randomInt(1, 3);
    playOnFlight(bird, "goal_" + std::to_string(color) + "_" + std::to_string(style));
    bird->runAction(createCentering(growSeconds, growth));
    // The time uses the row number itself, not the depth: row 4 takes 0.65 + 0.4 = 1.05 s.
    carrier->runAction(Sequence::create({
        style == hoveringStyle ? DelayTime::create(hoverSeconds) : createDip(start_),
        EaseInOut::create(MoveTo::create(topRowSeconds + secondsPerRow * cell_.y, target), easeRate),
        createShrinkAndLanding(),
    }));
}

void ColEfxCandyjar::showFeathers(CANDY_COLOR color, const Vec2& position) const {
    if (!isOrdinaryColor(color))
        return;
    playEffectOnce(QCoreLayer::Layer("efx_die_Candy_7_" + std::to_string(color) + ".lumora"), "impact",
                   position, getKindZOrder() + 1);
}
