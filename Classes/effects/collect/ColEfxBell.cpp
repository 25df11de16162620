/*
 * Tips a bell over on its carrier, then sends it along a hooked path to the goal while it
 * dwindles, and lets it shrink away before it counts.
 */
#include "Classes/effects/collect/ColEfxBell.h"

#include "Classes/effects/BoardEffects.h"
#include "Classes/effects/collect/FlightParts.h"

using namespace engine;

namespace {

constexpr float tipSeconds = 1.0f / 3;
constexpr float tipDegrees = -60;
constexpr float fullSizeSeconds = 0.6f;
constexpr float dwindleSeconds = 0.5f;
constexpr float endScale = 0.65f;

}  // namespace

void ColEfxBell::fly(const GameCandy& /*candy*/) {
    constexpr Pace pace{7.0f / 12, 7.0f / 30};
    const Vec2 target = aimAtGoal();
    Node* const carrier = addCarrier(plainZOrder);
    addTrail("goal_bell.lumora", carrier);
    playOnFlight(addSkeleton("bell", carrier), "goal_1", "goal_2");
    playHitSound("sound_candy_bell.mp3");
    // The spawn ends with its longer part. Scaling takes 0.6 + 0.5 = 1.1 s, so the landing never
    // starts sooner than that after the tipping.
    carrier->runAction(Sequence::create({
        RotateTo::create(tipSeconds, tipDegrees),
        Spawn::create({Sequence::create(
                           {DelayTime::create(fullSizeSeconds), ScaleTo::create(dwindleSeconds, endScale)}),
                       createHeadFirst(getSecondsTo(target, pace), drawHook(start_, target, 1))}),
        createShrinkAndLanding(),
    }));
}
