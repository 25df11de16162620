/*
 * Pins down the order of work within a frame, how clock time becomes frame time, how one scene
 * replaces another, and how a view maps the pixels of its surface to design points. The Director
 * tests start timers, actions and closures, run frames with step or mainLoop, and look at what was
 * recorded. Work started once a frame has begun waits for the next frame. The ViewTest cases need
 * no stage and make a View of their own.
 */
#include "engine/app/Director.h"

#include <gmock/gmock.h>

#include "engine/actions/ActionCallback.h"
#include "engine/app/Application.h"
#include "engine/app/Platform.h"
#include "engine/events/EventListener.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Node.h"
#include "engine/schedule/Scheduler.h"
#include "tests/engine/EngineTest.h"

namespace engine {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;

// Posted while the program is being loaded, before main().
int callsFromLoad = 0;
// Runs during static initialisation, before any fixture exists. The Director and its scheduler
// must already work then and keep the closure until frames are run.
const bool posted = [] {
    Director::getInstance()->getScheduler()->performOnMainThread([] { callsFromLoad++; });
    return true;
}();

class DirectorTest : public EngineTest {
protected:
    Scheduler* const scheduler = director->getScheduler();
    std::vector<std::string> order;
};

// Writes each hook it goes through into order. The pointer has to be set before the node is
// updated, drawn or destroyed, since none of the hooks checks it, and the vector must outlive the
// node.
class OrderNode : public Node {
public:
    void update(float) override { order->push_back("update"); }
    void draw(Renderer*, const Mat4&, uint32_t) override { order->push_back("draw"); }
    std::vector<std::string>* order = nullptr;

protected:
    ~OrderNode() override { order->push_back("release"); }
};

TEST_F(DirectorTest, FrameGoesInItsFixedOrder) {
    auto* const node = engine::create<OrderNode>();
    node->order = &order;
    scene->addChild(node);
    node->schedule([&](float) { order.push_back("timer"); }, "timer");
    node->scheduleUpdate();
    node->runAction(CallFunc::create([&] { order.push_back("action"); }));
    scheduler->performOnMainThread([&] { order.push_back("closure"); });
    Trackable owner;
    director->getEventDispatcher()->addCustomEventListener("director_after_draw", &owner, [&](EventCustom*) {
        order.push_back("after draw");
        // Nothing but the pool refers to this node, so its "release" shows that the pool is
        // emptied after the event that follows drawing. The other node is still in the scene and
        // releases nothing yet.
        auto* const pooled = engine::create<OrderNode>();
        pooled->order = &order;
    });
    // The work was started in the reverse of the expected order, the timer first and the closure
    // last, so the order of registration cannot produce the result by chance.
    step();
    EXPECT_THAT(order, ElementsAre("closure", "action", "update", "timer", "draw", "after draw", "release"));
}

TEST_F(DirectorTest, CanBeUsedWhileTheProgramIsLoaded) {
    ASSERT_TRUE(posted);
    // There is no step here: the closure must have run before the test body starts, and only once
    // however many tests came before.
    EXPECT_EQ(callsFromLoad, 1);
}

TEST_F(DirectorTest, WhatInputStartsWaitsForTheNextFrame) {
    int calls = 0;
    // Begins the frame by hand, so the three calls below come after its beginning, as they would
    // from an input handler. The first step must leave them alone and the second runs each of them
    // once.
    director->beginFrame();
    scene->runAction(CallFunc::create([&] { calls++; }));
    scene->scheduleOnce([&](float) { calls++; }, 0, "once");
    scheduler->performOnMainThread([&] { calls++; });
    step();
    EXPECT_EQ(calls, 0);
    step();
    EXPECT_EQ(calls, 3);
}

TEST_F(DirectorTest, StoppedAnimationHoldsEverything) {
    int calls = 0;
    scene->schedule([&](float) { calls++; }, "tick");
    // The closure adds 10 and the timer 1, so the final 11 means one run of each: the three frames
    // that were held are not made up for.
    scheduler->performOnMainThread([&] { calls += 10; });
    director->stopAnimation();
    step(3);
    EXPECT_EQ(calls, 0);
    director->startAnimation();
    step();
    EXPECT_EQ(calls, 11);
}

TEST_F(DirectorTest, ClockTimeReachesTheFrame) {
    director->mainLoop();
    clock.advance(250ms);
    director->mainLoop();
    EXPECT_FLOAT_EQ(director->getDeltaTime(), 0.25f);

    clock.advance(1min);
    // This frame is given its own length, but it must also move the point from which the next one
    // is measured. Otherwise the minute above would be added to the 20 ms below.
    step();
    clock.advance(20ms);
    director->mainLoop();
    EXPECT_FLOAT_EQ(director->getDeltaTime(), 0.02f) << "The frame before took as long as it was told.";

    director->stopAnimation();
    clock.advance(1min);
    // Measuring starts afresh here, so the stopped minute is left out and the next frame takes 10
    // ms.
    director->startAnimation();
    clock.advance(10ms);
    director->mainLoop();
    EXPECT_FLOAT_EQ(director->getDeltaTime(), 0.01f);

    director->setNextDeltaTimeZero();
    clock.advance(10ms);
    director->mainLoop();
    EXPECT_EQ(director->getDeltaTime(), 0);
}

TEST_F(DirectorTest, NextSceneTakesOver) {
    Node* const child = Node::create();
    scene->addChild(child);
    const RefPtr<Scene> next(Scene::create());
    // The old scene asks for its replacement from inside one of its own timers. After that same
    // step the new scene runs, and the child has been stopped and has lost its timer.
    child->schedule([&](float) { director->runWithScene(next.get()); }, "go");
    step();
    EXPECT_EQ(director->getRunningScene(), next.get());
    EXPECT_TRUE(next->isRunning());
    EXPECT_FALSE(child->isRunning());
    EXPECT_FALSE(child->isScheduled("go"));
    director->runWithScene(nullptr);
    EXPECT_EQ(director->getRunningScene(), next.get());
}

TEST_F(DirectorTest, CameraShowsThePlaneInPoints) {
    const Mat4& camera = scene->getDefaultCamera()->getViewProjectionMatrix();
    const auto project = [&](float x, float y) {
        // The last row of the column-major matrix gives w for a point with z = 0. Dividing by it
        // brings the visible plane into the range from -1 to 1, so y = 284 of 1136, a quarter of
        // the height, becomes 0.25 * 2 - 1 = -0.5.
        const float w = camera.m[3] * x + camera.m[7] * y + camera.m[15];
        return camera.transformPoint(Vec2(x, y)) / w;
    };
    EXPECT_NEAR(project(0, 0).x, -1, 1e-4f);
    EXPECT_NEAR(project(0, 0).y, -1, 1e-4f);
    EXPECT_NEAR(project(640, 1136).x, 1, 1e-4f);
    EXPECT_NEAR(project(640, 284).y, -0.5f, 1e-4f);
    EXPECT_GT(scene->getDefaultCamera()->getPosition3D().z, 0);
}

TEST_F(DirectorTest, ApplicationTellsOfTheBackgroundBeforeItsHandler) {
    struct Product : Application {
        explicit Product(std::vector<std::string>* order) : order(order) {}
        bool applicationDidFinishLaunching() override { return true; }
        void applicationDidEnterBackground() override { order->push_back("handler"); }
        void applicationWillEnterForeground() override { order->push_back("foreground"); }
        std::vector<std::string>* order;
    } application(&order);
    EXPECT_EQ(Application::getInstance(), &application);
    Trackable owner;
    director->getEventDispatcher()->addCustomEventListener("appEnterBackground", &owner,
                                                           [&](EventCustom*) { order.push_back("event"); });
    application.enterBackground();
    application.enterForeground();
    // The frame is told to last 1000 seconds and must still report 0, because it is the first one
    // after the return to the foreground.
    step(1, 1000);
    EXPECT_EQ(director->getDeltaTime(), 0);
    EXPECT_THAT(order, ElementsAre("event", "handler", "foreground"));
}

TEST(ViewTest, FitsTheDesignToTheSurface) {
    struct Case {
        Size frame;
        ResolutionPolicy policy;
        Size visible;
    };
    // With a fixed width, 1080 pixels hold 640 points, so 2160 pixels of height hold 1280. With a
    // fixed height the scale is 1, so the width is 1136 points. Without a policy the design size
    // is kept whatever the surface is.
    const Case cases[] = {
        {{1080, 2160}, ResolutionPolicy::FixedWidth, {640, 1280}},
        {{1136, 1136}, ResolutionPolicy::FixedHeight, {1136, 1136}},
        {{320, 284}, ResolutionPolicy::None, {640, 1136}},
    };
    for (const Case& each : cases) {
        const RefPtr<View> view(View::create(each.frame));
        EXPECT_EQ(view->getVisibleSize(), each.frame);
        view->setDesignResolutionSize(640, 1136, each.policy);
        EXPECT_EQ(view->getVisibleSize(), each.visible);
        // Pixels count downwards and points upwards: the upper right pixel corner is the largest
        // point, and the lower left one is the origin.
        EXPECT_EQ(view->pixelsToPoints(each.frame.width, 0), Vec2(each.visible.width, each.visible.height));
        EXPECT_EQ(view->pixelsToPoints(0, each.frame.height), Vec2());
    }
}

TEST(ViewTest, SafeAreaLeavesOutTheNotch) {
    const RefPtr<View> view(View::create({1280, 2560}));
    view->setDesignResolutionSize(640, 1136, ResolutionPolicy::FixedWidth);
    Platform::setSafeAreaInsets({0, 20, 0, 100});
    // Two pixels make one point here. The inset of 20 pixels at the bottom lifts the area by 10
    // points, and the 100 at the top take 50 more, which leaves 1280 - 10 - 50 = 1220.
    EXPECT_EQ(view->getSafeAreaRect(), Rect(0, 10, 640, 1220));
    // The insets are static and would otherwise stay for the tests that follow.
    Platform::setSafeAreaInsets({});
}

}  // namespace
}  // namespace engine
