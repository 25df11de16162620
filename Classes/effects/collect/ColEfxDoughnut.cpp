/*
 * Offers two ways to the goal for a picture that grows on its journey. The usual start runs a
 * swoop on a picture that serves as its own carrier, on a layer of its own behind the collect
 * effects. createFlyAnim() only builds a curve for a picture that the caller moves, and includes
 * no landing.
 */
#include "Classes/effects/collect/ColEfxDoughnut.h"

#include "Classes/board/LevelScreen.h"
#include "Classes/effects/collect/FlightParts.h"
#include "Classes/game/game.h"

using namespace engine;

namespace {

constexpr Swoop swoop{
    .dip = 300, .dipPerRow = 20, .startScale = 1.1f, .peakScale = 1.8f, .settleSeconds = 0.25f};

}  // namespace

void ColEfxDoughnut::fly(const GameCandy& /*candy*/) {
    Node* const picture = createPicture();
    picture->setPosition(start_);
    game::_lyGame->getLyEfxCollectBehind()->addChild(picture);
    picture->runAction(Sequence::create({createSwoop(swoop, cell_.y, aimAtGoal()), createLanding()}));
}

FiniteTimeAction* ColEfxDoughnut::createFlyAnim(GameCandy* candy) {
    constexpr Pace pace{11.0f / 12, 0.2f};
    constexpr float waitSeconds = 1.0f / 6;
    constexpr float swellSeconds = 0.5f;
    constexpr float settleSeconds = 1.0f / 3;
    constexpr float peakScale = 1.5f;
    constexpr float endScale = 1.2f;
    // This path does not pass through startFlyAnim(), so the origin has to be set here before the
    // target and the time are worked out.
    setOrigin(candy->getLogicPos(), candy->getGoalKind());
    const Vec2 target = aimAtOpenGoal();
    const float seconds = getSecondsTo(target, pace);
    return Spawn::create({
        createCurve(seconds, start_, target),
        Sequence::create({DelayTime::create(waitSeconds), ScaleTo::create(swellSeconds, peakScale),
                          DelayTime::create(seconds - waitSeconds - swellSeconds - settleSeconds),
                          ScaleTo::create(settleSeconds, endScale)}),
    });
}
