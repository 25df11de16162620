/*
 * Sends a picture of the piece on a carrier along one sagging hop to the open goal.
 */
#include "Classes/effects/collect/ColEfxGift.h"

#include "Classes/effects/collect/FlightParts.h"

using namespace engine;

void ColEfxGift::fly(const GameCandy& /*candy*/) {
    constexpr float topRowSeconds = 0.3f;
    constexpr float secondsPerRow = 0.1f;
    constexpr float easeRate = 0.6f;
    Node* const carrier = addCarrier(getKindZOrder());
    carrier->addChild(createPicture());
    // Row 0 is the top row and takes 0.3 seconds, and row 5 takes 0.8.
    ActionInterval* const hop = createHop(topRowSeconds + secondsPerRow * cell_.y, cell_.y, aimAtOpenGoal());
    carrier->runAction(Sequence::create({EaseInOut::create(hop, easeRate), createLanding()}));
}
