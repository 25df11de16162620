/*
 * Checks small helpers of the game board: random numbers, grid directions, curve lengths, keyed
 * delays, screen locks, a throwing action and two UI helpers. Helpers that need time run on the
 * fixture's scene, and step() moves the engine's time on by a number of frames, so nothing here
 * waits in real time. Locks are judged from outside, by whether a simulated tap still arrives.
 */
#include <set>
#include <string>

#include "Classes/game/DelayedStep.h"
#include "Classes/game/DuGravity.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/UIUtil.h"
#include "engine/events/EventListener.h"
#include "engine/sprite/ProgressTimer.h"
#include "engine/sprite/Sprite.h"
#include "tests/engine/EngineTest.h"

namespace {

using engine::Vec2;

class BoardHelpersTest : public engine::EngineTest {
protected:
    /// Returns whether a tap reaches the scene.
    bool isScreenFree() {
        bool reached = false;
        auto* listener = engine::EventListenerTouchOneByOne::create();
        // The assignment is also the return value, so the tap is both recorded and claimed.
        listener->onTouchBegan = [&](engine::Touch*, engine::Event*) { return reached = true; };
        director->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener, scene.get());
        tap({100, 100});
        // The listener refers to the local variable `reached` and must be gone before the method
        // returns.
        director->getEventDispatcher()->removeEventListener(listener);
        return reached;
    }
};

TEST_F(BoardHelpersTest, RandomNumbersIncludeBothEnds) {
    std::set<int> drawn;
    // With 300 even draws from five values, the chance that a given one is missing is 0.8^300, or
    // about 1e-29.
    for (int i = 0; i < 300; i++)
        drawn.insert(OrvUtil::randomInt(-1, 3));
    EXPECT_EQ(drawn, (std::set{-1, 0, 1, 2, 3}));
}

TEST_F(BoardHelpersTest, RowsCountDownwards) {
    EXPECT_EQ(OrvUtil::up({4, 0}), Vec2(4, -1));
    EXPECT_EQ(OrvUtil::downLeft({4, 0}), Vec2(3, 1));
    EXPECT_EQ(OrvUtil::upRight({8, 2}), Vec2(9, 1));
}

TEST_F(BoardHelpersTest, BezierLength) {
    // The end point comes first, then the control points. These lie at one and two thirds of the
    // straight line from (10, 10) to (40, 50), so the length is that of the vector (30, 40), which
    // is 50.
    EXPECT_NEAR(OrvUtil::estimateBezierLength({10, 10}, {{40, 50}, {20, 70.f / 3}, {30, 110.f / 3}}), 50,
                1e-3);
    // A quarter of a circle with radius 100.
    EXPECT_NEAR(OrvUtil::estimateBezierLength({100, 0}, {{0, 100}, {100, 55.2f}, {55.2f, 100}}), 157.1, 0.5);
}

TEST_F(BoardHelpersTest, ADelayedStepReplacesTheOneThatIsPendingUnderItsKey) {
    std::string steps;
    runAfter(scene.get(), 0.1f, "step", [&] { steps += "first "; });
    runAfter(scene.get(), 0.2f, "step", [&] { steps += "second "; });
    runAfter(scene.get(), 0.3f, "other", [&] { steps += "other "; });
    // Half a second passes, enough for all three delays. The first step would have been due after
    // 0.1 s, but the second took over its key.
    step(5, 0.1f);
    EXPECT_EQ(steps, "second other ");
}

TEST_F(BoardHelpersTest, TimedLockEndsByItself) {
    OrvUtil::LockScreenForSec(1);
    EXPECT_FALSE(isScreenFree());
    step(1, 0.9f);
    EXPECT_FALSE(isScreenFree());
    // Brings the total to 1.1 s, clearly past the end of the lock, so that rounding cannot matter.
    step(2, 0.1f);
    EXPECT_TRUE(isScreenFree());
}

TEST_F(BoardHelpersTest, EachTaggedLockNeedsItsUnlock) {
    OrvUtil::LockScreenByTag(7);
    OrvUtil::LockScreenByTag(7);
    OrvUtil::unLockScreenByTag(7);
    EXPECT_FALSE(isScreenFree());
    OrvUtil::unLockScreenByTag(7);
    EXPECT_TRUE(isScreenFree());
    // One unlock more than there were locks must do no harm.
    OrvUtil::unLockScreenByTag(7);
}

TEST_F(BoardHelpersTest, GravityThrowsInAParabola) {
    engine::Node* node = engine::Node::create();
    scene->addChild(node);
    node->runAction(DuGravity::create(1, {0, 0}, {100, 0}, -3000));
    step(1, 0.5f);
    // Halfway through the second, x is half of 100, and y is 3000 / 2 * 0.5 * 0.5 = 375.
    EXPECT_NEAR(node->getPosition().x, 50, 1e-2);
    EXPECT_NEAR(node->getPosition().y, 375, 1e-2);
    step(1, 0.5f);
    EXPECT_EQ(node->getPosition(), Vec2(100, 0));

    // A duration of zero must lead straight to the target, without a division by the duration
    // spoiling the position.
    node->runAction(DuGravity::create(0, {0, 0}, {30, 40}, -3000));
    step(2);
    EXPECT_EQ(node->getPosition(), Vec2(30, 40)) << "at once";
}

TEST_F(BoardHelpersTest, ProgressTimerTakesTheSpritesPlace) {
    engine::Sprite* sprite = engine::Sprite::create();
    sprite->setPosition(30, 40);
    sprite->setScale(2, 3);
    sprite->setRotation(15);
    scene->addChild(sprite);
    const engine::ProgressTimer* timer = UIUtil::createCCProgressTimeFromCCSprite(
        sprite, {.midpoint = {0, 0.5f}, .barChangeRate = {1, 0}, .reverseDirection = true, .type = 1});
    EXPECT_EQ(timer->getParent(), scene.get());
    EXPECT_EQ(timer->getPosition(), Vec2(30, 40));
    EXPECT_EQ(timer->getScaleX(), 2);
    EXPECT_EQ(timer->getScaleY(), 3);
    EXPECT_EQ(timer->getRotation(), 15);
    EXPECT_EQ(timer->getType(), engine::ProgressTimer::Type::Bar);
    EXPECT_EQ(timer->getBarChangeRate(), Vec2(1, 0));
    // The sprite is only hidden; the timer is added beside it under the same parent.
    EXPECT_FALSE(sprite->isVisible());
}

TEST_F(BoardHelpersTest, NodesFitIntoTheWindow) {
    engine::Node* node = engine::Node::create();
    node->setContentSize({1280, 1136});
    UIUtil::adaptiveWinSize(node);
    EXPECT_EQ(node->getScale(), 0.5f);
    // No scale can be derived from an empty size, so the node must keep the one it has.
    node->setContentSize({});
    UIUtil::adaptiveWinSize(node);
    EXPECT_EQ(node->getScale(), 0.5f) << "without a size";
    UIUtil::adaptiveWinSize(nullptr);
}

}  // namespace
