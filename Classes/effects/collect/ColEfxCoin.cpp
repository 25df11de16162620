#include "Classes/effects/collect/ColEfxCoin.h"

#include "Classes/DarvCore/QCoreLayer.h"
#include "Classes/effects/collect/FlightParts.h"
#include "Classes/game/CtlAudioMgr.h"

using namespace engine;

namespace {

constexpr int coinCount = 3;
constexpr float firstCoinDelay = 17.0f / 30;
constexpr float secondsBetweenCoins = 0.6f;
constexpr float fadeSeconds = 0.3f;
constexpr int soundIntervalMs = 10;

// Coins come out of the middle of the box, and shrink on their way.
constexpr Vec2 boxCenter{board::halfCell, board::halfCell};
constexpr float coinEndScale = 7.0f / 13;
constexpr float trailEndScale = 0.7f;

/// Puts a coin and its trail on the carrier, and returns the action that starts them for a way of `seconds`.
FiniteTimeAction* loadCoin(Node* carrier, float seconds) {
    const RefPtr trail(addTrail("goal_coin.lumora", carrier));
    const RefPtr coin(addSkeleton("coin", carrier));
    trail->setPosition(boxCenter);
    coin->setPosition(boxCenter);
    return CallFunc::create([trail, coin, seconds] {
        playOnFlight(coin.get(), "goal_" + std::to_string(OrvUtil::randomInt(1, 2)));
        coin->runAction(createCentering(seconds, coinEndScale));
        trail->iPlayAnim("goal_low");
        trail->runAction(createCentering(seconds, trailEndScale));
    });
}

}  // namespace

void ColEfxCoin::fly(const GameCandy& /*candy*/) {
    CtlAudioMgr::getInstance()->playEffect("sound_candy_coin_fly.mp3", soundIntervalMs);
    // With one target, the coins land in the order in which they leave.
    const Vec2 target = aimAtGoal();
    for (int coin = 1; coin <= coinCount; coin++)
        startFlyAnimWithIndex(coin, target);
}

void ColEfxCoin::startFlyAnimWithIndex(int coin, const Vec2& target) {
    constexpr Pace pace{0.65f, 0.15f};
    const float seconds = getSecondsTo(target, pace);
    Node* const carrier = addCarrier(plainZOrder);
    carrier->setVisible(false);
    carrier->runAction(Sequence::create({
        DelayTime::create(firstCoinDelay + secondsBetweenCoins * static_cast<float>(coin - 1)),
        Show::create(),
        loadCoin(carrier, seconds),
        createCurve(seconds, start_, target),
        CallFunc::create(
            [] { CtlAudioMgr::getInstance()->playEffect("sound_game_collect_metal.mp3", soundIntervalMs); }),
        FadeOut::create(fadeSeconds),
        createArrival({.collectSound = false, .countsWhenForced = true}),
        coin == coinCount ? createEnd() : RemoveSelf::create(),
    }));
}
