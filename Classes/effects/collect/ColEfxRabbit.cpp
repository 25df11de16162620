/*
 * Bounces the piece's skeleton in place, and then jumps its carrier to the exit that chooseExit()
 * picks.
 */
#include "Classes/effects/collect/ColEfxRabbit.h"

#include "Classes/effects/collect/FlightParts.h"
#include "Classes/game/CtlAudioMgr.h"

using namespace engine;

void ColEfxRabbit::fly(const GameCandy& candy) {
    constexpr float hopSeconds = 7.0f / 6;
    const Exit exit = chooseExit(static_cast<int>(cell_.x));
    Node* const carrier = addCarrier(getKindZOrder());
    playOnFlight(takeSkeleton(candy, carrier), exit.animation);
    // The sound waits as long as the carrier does, so that it starts with the leap.
    CtlAudioMgr::getInstance()->playEffectForDelay("sound_candy_filbert_bounce.mp3", hopSeconds);
    carrier->runAction(Sequence::create({
        DelayTime::create(hopSeconds),
        JumpTo::create(exit.seconds, {exit.x, start_.y - smallCreatureDrop}, 10 * randomBetween(40, 45), 1),
        createLanding(),
    }));
}
