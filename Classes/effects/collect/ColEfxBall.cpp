/*
 * Takes the piece's own skeleton onto a carrier, holds it for 4/15 s, and then moves it in a
 * straight line to the goal, or to a side if the flight is forced.
 */
#include "Classes/effects/collect/ColEfxBall.h"

#include <algorithm>

#include "Classes/effects/BoardEffects.h"
#include "Classes/effects/collect/FlightParts.h"

using namespace engine;

void ColEfxBall::fly(const GameCandy& candy) {
    constexpr Pace pace{11.0f / 30, 1.0f / 60, 5400};
    constexpr float shortestSeconds = 0.4f;
    constexpr float waitSeconds = 4.0f / 15;
    constexpr float easeRate = 1.7f;
    constexpr float pearlScale = 0.9f;
    const Vec2 target = aimAtOpenGoal();
    Node* const carrier = addCarrier(plainZOrder);
    QCoreSpine* const pearl = takeSkeleton(candy, carrier);
    pearl->setScale(pearlScale);
    playOnFlight(pearl, "pearlbox_goal");
    playHitSound("sound_die_candy_doughnut.mp3", waitSeconds);
    // From the first row, 180 points across take 11/30 + 180/5400 = 0.4 s. Shorter ways are
    // stretched to that time.
    carrier->runAction(Sequence::create({
        DelayTime::create(waitSeconds),
        EaseOut::create(MoveTo::create(std::max(getSecondsTo(target, pace), shortestSeconds), target),
                        easeRate),
        createLanding(),
    }));
}
