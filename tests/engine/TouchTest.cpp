/*
 * Sends touches to nodes stacked in a scene and compares the order of the callbacks with what each
 * test expects. addTarget gives a node a listener that writes a line such as "high began" into
 * heard, and touch and tap feed the dispatcher. A listener that takes the beginning of a touch is
 * told of its end or its cancellation, even if nodes vanish or pause in between.
 */
#include "engine/events/Touch.h"

#include <gmock/gmock.h>

#include "engine/events/EventListener.h"
#include "engine/scene/BlockTouchLayer.h"
#include "engine/scene/Node.h"
#include "tests/engine/EngineTest.h"

namespace engine {
namespace {

using testing::ElementsAre;

class TouchTest : public EngineTest {
protected:
    /// Adds a node that listens for touches and records the events it receives.
    Node* addTarget(const std::string& name, int z, bool swallow) {
        Node* const node = Node::create();
        auto* const listener = EventListenerTouchOneByOne::create();
        const auto write = [this, name](const char* what) {
            return [this, line = name + " " + what](engine::Touch*, Event*) { heard.push_back(line); };
        };
        listener->onTouchBegan = [this, name](engine::Touch*, Event*) {
            heard.push_back(name + " began");
            // The callback is taken out before it runs, so it cannot run again for the next
            // listener or for a touch that it causes. The line is written first, so whatever the
            // callback sets off is heard after "began".
            if (const auto callback = std::exchange(whenBegan, nullptr))
                callback();
            return takes;
        };
        listener->onTouchMoved = write("moved");
        listener->onTouchEnded = write("ended");
        listener->onTouchCancelled = write("cancelled");
        listener->setSwallowTouches(swallow);
        director->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener, node);
        scene->addChild(node, z);
        return node;
    }

    std::vector<std::string> heard;
    // Called once, when the next touch begins.
    std::function<void()> whenBegan;
    bool takes = true;
};

TEST_F(TouchTest, TopmostTakesAndSwallows) {
    addTarget("low", 1, true);
    addTarget("high", 2, true);
    touch(Touch::Began, {});
    touch(Touch::Moved, {});
    touch(Touch::Ended, {});
    // The touch is over, so this second move has no owner and adds no line.
    touch(Touch::Moved, {});
    EXPECT_THAT(heard, ElementsAre("high began", "high moved", "high ended"));
}

TEST_F(TouchTest, GoesOnBelowWhenNotSwallowed) {
    addTarget("low", 1, true);
    addTarget("high", 2, false);
    tap({});
    // Each phase passes through the whole stack before the next one starts, from the highest z
    // down.
    EXPECT_THAT(heard, ElementsAre("high began", "low began", "high ended", "low ended"));
}

TEST_F(TouchTest, StoppingPropagationHidesAMoveButNotTheEnd) {
    addTarget("low", 1, true);
    auto* const stopper = EventListenerTouchOneByOne::create();
    stopper->onTouchBegan = [](engine::Touch*, Event*) { return true; };
    // Both phases stop the event, yet only the move is kept from "low". A hidden end would leave
    // its touch hanging.
    stopper->onTouchMoved =
        stopper->onTouchEnded = [](engine::Touch*, Event* event) { event->stopPropagation(); };
    // Listeners with a negative fixed priority come before those of the scene graph, so the
    // stopper acts before "low" is asked.
    director->getEventDispatcher()->addEventListenerWithFixedPriority(stopper, -1, scene.get());
    touch(Touch::Began, {});
    touch(Touch::Moved, {});
    touch(Touch::Ended, {});
    EXPECT_THAT(heard, ElementsAre("low began", "low ended"));
}

TEST_F(TouchTest, RefusedTouchesBringNothingMore) {
    addTarget("low", 1, true);
    addTarget("high", 2, true);
    takes = false;
    tap({});
    // Swallowing counts only for a touch that is taken: "high" refuses, so "low" is asked as well.
    EXPECT_THAT(heard, ElementsAre("high began", "low began"));
}

TEST_F(TouchTest, KnowsItsWay) {
    auto* const listener = EventListenerTouchOneByOne::create();
    RefPtr<engine::Touch> kept;
    listener->onTouchBegan = [&](engine::Touch* touch, Event*) {
        // The reference keeps the touch readable after its end, when the test looks at its
        // locations.
        kept = touch;
        return true;
    };
    listener->onTouchEnded = [&](engine::Touch* touch, Event*) { EXPECT_EQ(touch, kept.get()); };
    director->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener, scene.get());
    touch(Touch::Began, {1, 2});
    // Before the first move there is no earlier place, so the previous location equals the
    // starting one.
    EXPECT_EQ(kept->getPreviousLocation(), Vec2(1, 2));
    touch(Touch::Moved, {3, 4});
    touch(Touch::Ended, {5, 7});
    EXPECT_EQ(kept->getStartLocation(), Vec2(1, 2));
    EXPECT_EQ(kept->getPreviousLocation(), Vec2(3, 4));
    EXPECT_EQ(kept->getLocation(), Vec2(5, 7));
}

TEST_F(TouchTest, KnowsWhetherItIsOnANode) {
    const RefPtr<Node> parent = Node::create();
    Node* const node = Node::create();
    node->setContentSize({20, 10});
    node->setPosition(50, 0);
    parent->addChild(node);
    const auto isOn = [&](Vec2 point) {
        const auto touch = adopt(new engine::Touch(0));
        touch->setLocation(point);
        return touch->isInside(*node);
    };
    parent->setScale(2);
    // The parent doubles everything: the node starts at 50 * 2 = 100 and is 40 wide and 20 high,
    // so x = 139 is inside and x = 141 is not.
    EXPECT_TRUE(isOn({139, 19}));
    EXPECT_FALSE(isOn({141, 19}));
    EXPECT_FALSE(isOn({5, 5}));
    parent->setRotation(90);
    // A turn by 90 degrees clockwise takes (x, y) to (y, -x), so the point (139, 19) from above is
    // now at (19, -139).
    EXPECT_TRUE(isOn({19, -139}));
    // Nobody can touch what is too flat to be seen.
    for (const Vec2 scale : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 0)}) {
        // With a scale of 0 on either axis the transform has no inverse, so no point can be
        // carried back into the node.
        parent->setScale(scale.x, scale.y);
        EXPECT_FALSE(isOn({5, 5})) << scale.x << " " << scale.y;
    }
}

TEST_F(TouchTest, FingersAreApart) {
    addTarget("target", 0, true);
    touch(Touch::Began, {}, 0);
    touch(Touch::Began, {}, 1);
    touch(Touch::Ended, {}, 0);
    // The same finger touches down again although its previous touch never ended.
    touch(Touch::Began, {}, 1);
    // Finger 0 has ended and the first touch of finger 1 was cancelled when that finger came down
    // again, so one touch is left to cancel.
    director->getEventDispatcher()->cancelAllTouches();
    EXPECT_THAT(heard, ElementsAre("target began", "target began", "target ended", "target cancelled",
                                   "target began", "target cancelled"));
}

TEST_F(TouchTest, NodeMayVanishInItsOwnCallback) {
    Node* const high = addTarget("high", 2, false);
    addTarget("low", 1, true);
    step();
    whenBegan = [=] { high->removeFromParent(); };
    tap({});
    // "high" still returns true after it has been removed, but its touch was cancelled during the
    // removal and is not given back to it.
    EXPECT_THAT(heard, ElementsAre("high began", "high cancelled", "low began", "low ended"));
}

TEST_F(TouchTest, ANodeThatIsPausedOrRemovedLosesItsTouchesAtOnce) {
    const RefPtr<Node> paused = addTarget("paused", 3, false);
    const RefPtr<Node> removed = addTarget("removed", 2, false);
    addTarget("other", 1, false);
    touch(Touch::Began, {}, 0);
    touch(Touch::Began, {}, 1);
    heard.clear();

    paused->pause();
    removed->removeFromParent();
    // Two fingers are down, so each node loses two touches. The lines are there before any step or
    // further touch.
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre("paused cancelled", "paused cancelled",
                                                      "removed cancelled", "removed cancelled"));

    paused->resume();
    scene->addChild(removed.get());
    // Both nodes can hear again, but the old touch does not return to them; they would need a new
    // one.
    touch(Touch::Moved, {}, 0);
    touch(Touch::Ended, {}, 0);
    EXPECT_THAT(heard, ElementsAre("other moved", "other ended"));
}

TEST_F(TouchTest, ANodeThatIsPausedWhileItsTouchEndsIsCancelled) {
    Node* const low = addTarget("low", 1, true);
    auto* const listener = EventListenerTouchOneByOne::create();
    listener->onTouchBegan = [](engine::Touch*, Event*) { return true; };
    // This listener has priority -1 and hears the end first, so "low" is already paused when its
    // turn comes. It gets a single closing event, the cancellation.
    listener->onTouchEnded = [=](engine::Touch*, Event*) { low->pause(); };
    director->getEventDispatcher()->addEventListenerWithFixedPriority(listener, -1, low);
    tap({});
    EXPECT_THAT(heard, ElementsAre("low began", "low cancelled"));
}

TEST_F(TouchTest, CancelledInsideItsBeginningGoesNoFurther) {
    addTarget("high", 2, false);
    addTarget("low", 1, true);
    whenBegan = [this] { director->getEventDispatcher()->cancelAllTouches(); };
    tap({});
    // The touch is gone once the callback returns, so "low" is not asked and the end from tap
    // reaches nobody.
    EXPECT_THAT(heard, ElementsAre("high began", "high cancelled"));
}

TEST_F(TouchTest, BlockTouchLayerBlocksWhileItIsShown) {
    Node* const parent = Node::create();
    parent->addChild(BlockTouchLayer::create());
    scene->addChild(parent, 5);
    addTarget("below", 1, true);
    tap({});
    EXPECT_THAT(heard, ElementsAre());
    // Only the parent is hidden and the layer's own setting is untouched, so the layer has to look
    // at its ancestors too.
    parent->setVisible(false);
    tap({});
    EXPECT_THAT(heard, ElementsAre("below began", "below ended"));
}

}  // namespace
}  // namespace engine
