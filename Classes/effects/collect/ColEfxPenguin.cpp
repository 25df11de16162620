/*
 * Plays the goal animation on the piece's own skeleton while its carrier waits, hops to the open
 * goal and fades.
 */
#include "Classes/effects/collect/ColEfxPenguin.h"

#include "Classes/effects/collect/FlightParts.h"

using namespace engine;

void ColEfxPenguin::fly(const GameCandy& candy) {
    constexpr Pace pace{0.5f, 1.0f / 12};
    constexpr float cheerSeconds = 17.0f / 30;
    constexpr float easeRate = 1.2f;
    constexpr float fadeSeconds = 0.2f;
    const Vec2 target = aimAtOpenGoal();
    Node* const carrier = addCarrier(getKindZOrder());
    playOnFlight(takeSkeleton(candy, carrier), "goal");
    // createArrival() runs as the hop ends, so it does not wait for the 0.2 seconds of fading.
    carrier->runAction(Sequence::create({
        DelayTime::create(cheerSeconds),
        EaseInOut::create(createHop(getSecondsTo(target, pace), cell_.y, target), easeRate),
        createArrival({}),
        FadeOut::create(fadeSeconds),
        createEnd(),
    }));
}
