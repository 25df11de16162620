/*
 * Flies the piece's own skeleton along a random curve to the goal while its animation plays, and
 * then shrinks and lands it.
 */
#include "Classes/effects/collect/ColEfxUfo.h"

#include "Classes/effects/collect/FlightParts.h"

using namespace engine;

void ColEfxUfo::fly(const GameCandy& candy) {
    constexpr Pace pace{5.0f / 6, 1.0f / 6};
    const Vec2 target = aimAtGoal();
    Node* const carrier = addCarrier(getKindZOrder());
    playOnFlight(takeSkeleton(candy, carrier), "goal");
    carrier->runAction(Sequence::create(
        {createCurve(getSecondsTo(target, pace), start_, target), createShrinkAndLanding()}));
}
