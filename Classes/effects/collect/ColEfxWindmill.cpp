/*
 * Spins the piece's own skeleton in place for half a second, and then sends its carrier along a
 * random curve to the goal.
 */
#include "Classes/effects/collect/ColEfxWindmill.h"

#include "Classes/effects/BoardEffects.h"
#include "Classes/effects/collect/FlightParts.h"

using namespace engine;

void ColEfxWindmill::fly(const GameCandy& candy) {
    constexpr Pace pace{7.0f / 12, 0.1f};
    constexpr float spinUpSeconds = 0.5f;
    constexpr float soundDelay = 1.0f / 6;
    const Vec2 target = aimAtGoal();
    Node* const carrier = addCarrier(getKindZOrder());
    // The name starts with the colour as a number, so colour 3 plays "3_goal".
    playOnFlight(takeSkeleton(candy, carrier), std::to_string(candy.getColor()) + "_goal");
    playHitSound("sound_candy_windmill_fly.mp3", soundDelay);
    carrier->runAction(Sequence::create({DelayTime::create(spinUpSeconds),
                                         createCurve(getSecondsTo(target, pace), start_, target),
                                         createShrinkAndLanding()}));
}
