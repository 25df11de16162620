/*
 * Checks how a smoothly scrolling view follows a finger, glides on, springs back, animates and
 * turns pages. The fixture puts one view into a scene and is its delegate, so that it can count
 * the notices of scrolling. Tests send touches or call the view's own steps directly, let frames
 * pass and compare the content offset. The clock is advanced by hand before a movement, because
 * the release speed depends on the time between movements.
 */
#include "engine_ext/ui/ScrollViewSmooth.h"

#include <cmath>

#include "tests/engine/EngineTest.h"

namespace engine {
namespace {

/// A vertical view of 200 x 500 at (100, 100) over 200 x 2000 points, scrolled to -1000. A finger has to move
/// 7 points to scroll.
class ScrollViewSmoothTest : public EngineTest, public ScrollViewDelegateSmooth {
protected:
    ScrollViewSmoothTest() {
        view = ScrollViewSmooth::create({200, 500});
        view->setDirection(ScrollArea::Direction::Vertical);
        // Offsets run from 500 - 2000 = -1500, where the content's top shows, to 0, where its
        // bottom shows.
        view->setContentSize({200, 2000});
        view->setPosition(100, 100);
        scene->addChild(view.get());
        view->setContentOffset({0, -1000});
        // Set last, so that nothing done during the setup counts in `scrolls`.
        view->setDelegate(this);
    }

    void scrollViewDidScroll(ScrollViewSmooth*) override { scrolls++; }
    void scrollViewDidZoom(ScrollViewSmooth*) override {}

    float offset() const { return view->getContentOffset().y; }
    /// Advances the clock by `milliseconds` and moves the finger to `y`.
    void moveTo(float y, int milliseconds) {
        clock.advance(std::chrono::milliseconds(milliseconds));
        touch(Touch::Moved, {200, y});
    }

    RefPtr<ScrollViewSmooth> view;
    int scrolls = 0;
};

// At 303 and 306.9 the finger is less than 7 points from its start. At 308 dragging begins, but
// only the step from 306.9 counts, so the content does not jump by the distance held back.
TEST_F(ScrollViewSmoothTest, OnlyMovementBeyondATapScrolls) {
    touch(Touch::Began, {200, 300});
    moveTo(303, 16);
    moveTo(306.9f, 16);
    EXPECT_EQ(offset(), -1000);
    moveTo(308, 16);
    EXPECT_NEAR(offset(), -1000 + 1.1f, 0.001f) << "that event's own movement";
    moveTo(307, 16);
    EXPECT_NEAR(offset(), -1000 + 0.1f, 0.001f);
}

// The finger leaves during the pause, and the view must not go on waiting for it. The first drag
// leaves 40 points, the second adds 20.
TEST_F(ScrollViewSmoothTest, AViewThatWasPausedInADragTakesTheNextFinger) {
    touch(Touch::Began, {200, 300});
    moveTo(340, 16);
    view->pause();
    touch(Touch::Ended, {200, 340});
    view->resume();
    EXPECT_FALSE(view->isDragging());

    touch(Touch::Began, {200, 300});
    moveTo(320, 16);
    EXPECT_FLOAT_EQ(offset(), -1000 + 40 + 20);
}

TEST_F(ScrollViewSmoothTest, EnablingTouchMakesTheViewSwallowAgain) {
    const RefPtr<ScrollViewSmooth> below = ScrollViewSmooth::create({640, 1000});
    scene->addChild(below.get(), -1);
    view->setSwallowsTouches(false);
    touch(Touch::Began, {200, 300});
    EXPECT_TRUE(below->isDragging());
    touch(Touch::Ended, {200, 300});

    view->setTouchEnabled(false);
    view->setTouchEnabled(true);
    touch(Touch::Began, {200, 300});
    EXPECT_TRUE(view->isDragging());
    EXPECT_FALSE(below->isDragging());
}

// From 10, beyond the limit of 0, a movement of 40 adds only 20. Without bouncing, -10 + 40 = 30
// is cut to 0.
TEST_F(ScrollViewSmoothTest, BeyondTheBoundsContentFollowsHalfAsFarOrNotAtAll) {
    view->setContentOffset({0, 10});
    touch(Touch::Began, {200, 300});
    moveTo(340, 16);
    EXPECT_FLOAT_EQ(offset(), 30);
    touch(Touch::Cancelled, {200, 340});

    view->setBounceable(false);
    view->setContentOffset({0, -10});
    touch(Touch::Began, {200, 300});
    moveTo(340, 16);
    EXPECT_FLOAT_EQ(offset(), 0);
}

TEST_F(ScrollViewSmoothTest, ReleaseVelocityComesFromTheLatestMovements) {
    // Each case moves 100 points. No time gives no speed, 300 ms counts as it is and 700 ms as 0.5
    // s. For 5 and 15 ms the expected speeds match 0.2 s and 0.02 s, not the real time.
    struct {
        int milliseconds;
        float velocity;
    } const cases[] = {{0, 0}, {5, 500}, {15, 5000}, {300, 100 / 0.3f}, {700, 200}};
    for (const auto& [milliseconds, velocity] : cases) {
        view->handlePressLogic(nullptr);
        clock.advance(std::chrono::milliseconds(milliseconds));
        view->gatherTouchMove({0, 100});
        EXPECT_NEAR(view->calculateTouchMoveVelocity().y, velocity, 0.01f) << milliseconds;
    }
    view->handlePressLogic(nullptr);
    // The last five movements count: 50 points in 0.1 s make 500. With the first one it would be
    // 1050 / 0.12 = 8750.
    for (const float delta : {1000, 10, 10, 10, 10, 10}) {
        clock.advance(std::chrono::milliseconds(20));
        view->gatherTouchMove({0, delta});
    }
    EXPECT_NEAR(view->calculateTouchMoveVelocity().y, 500, 0.01f) << "of five";
}

TEST_F(ScrollViewSmoothTest, AReleaseGlidesOnUntilAFingerStopsIt) {
    // A speed of 80 carries the content 0.7 * 80 = 56 points. After 60 steps half the time is
    // over, and the curve 1 - (1 - t)^5 has covered 31/32 of the way, 54.25 points.
    view->startInertiaScroll({0, 80});
    step(60);
    EXPECT_NEAR(offset(), -1000 + 56 * (1 - std::pow(0.5f, 5)), 0.1f);
    step(61);
    EXPECT_NEAR(offset(), -1000 + 56, 0.001f);
    EXPECT_FALSE(view->isAutoScrolling());

    touch(Touch::Began, {200, 300});
    moveTo(330, 50);
    moveTo(360, 50);
    clock.advance(std::chrono::milliseconds(10));
    touch(Touch::Ended, {200, 360});
    step(5);
    const float gliding = offset();
    EXPECT_GT(gliding, -1000 + 56 + 60);
    touch(Touch::Began, {200, 300});
    step(5);
    EXPECT_EQ(offset(), gliding);
}

TEST_F(ScrollViewSmoothTest, AFingerThatRestsBeforeItLeavesThrowsNothing) {
    // The second finger rests, trembles by 1 point and leaves 20 ms later. A plain average, 91
    // points in 198 ms, would still give about 460 points a second, so the quick movements before
    // the rest must not count.
    for (const bool trembles : {false, true}) {
        touch(Touch::Began, {200, 300});
        for (const float y : {330.0f, 360.0f, 390.0f})
            moveTo(y, 16);
        if (trembles)
            moveTo(391, 150);
        clock.advance(std::chrono::milliseconds(trembles ? 20 : 150));
        touch(Touch::Ended, {200, trembles ? 391.0f : 390.0f});
        const float released = offset();
        step(200);
        EXPECT_NEAR(offset(), released, 5) << trembles;
    }
}

TEST_F(ScrollViewSmoothTest, GlidingBrakesOutsideAndSpringsBack) {
    view->setContentOffset({0, -100});
    // Unhindered, this speed would carry the content 0.7 * 4000 = 2800 points, far past the limit
    // that is 100 points away.
    view->startInertiaScroll({0, 4000});
    float highest = offset();
    for (int i = 0; i < 240; i++) {
        step();
        highest = std::max(highest, offset());
    }
    EXPECT_GT(highest, 10);
    EXPECT_LT(highest, 400) << "of 2800";
    EXPECT_NEAR(offset(), 0, 0.001f);
    EXPECT_FALSE(view->isAutoScrolling());
}

TEST_F(ScrollViewSmoothTest, ShortContentRestsAtItsTop) {
    // The content's top meets the view's top at 500 - 300 = 200, and the bounce leads there from
    // either side.
    view->setContentSize({200, 300});
    for (const float start : {120.0f, 260.0f}) {
        view->setContentOffset({0, start});
        EXPECT_TRUE(view->startBounceBackIfNeeded());
        step(61);
        EXPECT_NEAR(offset(), 200, 0.001f) << start;
    }
}

TEST_F(ScrollViewSmoothTest, NarrowContentComesToRestOnTheShortestWay) {
    view->setDirection(ScrollArea::Direction::Horizontal);
    // Both starts end at 200 - 150 = 50, where the right edges of content and view meet.
    view->setContentSize({150, 500});
    for (const float start : {20.0f, 80.0f}) {
        view->setContentOffset({start, 0});
        EXPECT_TRUE(view->startBounceBackIfNeeded());
        step(61);
        EXPECT_NEAR(view->getContentOffset().x, 50, 0.001f) << start;
    }
}

TEST_F(ScrollViewSmoothTest, ContentNarrowerThanTheViewDoesNotHinderScrolling) {
    // At x = 0 the content is not at the 50 where a horizontal view lets it rest. The vertical
    // glide must end all the same.
    view->setContentSize({150, 2000});
    view->startInertiaScroll({0, 80});
    step(130);
    EXPECT_NEAR(offset(), -1000 + 56, 0.001f);
    EXPECT_FALSE(view->isAutoScrolling());
}

TEST_F(ScrollViewSmoothTest, HiddenOrAwayItForgetsItsFingers) {
    touch(Touch::Began, {200, 300});
    moveTo(320, 16);
    view->setVisible(false);
    touch(Touch::Ended, {200, 320});
    view->setVisible(true);
    EXPECT_FALSE(view->isDragging());
    EXPECT_FALSE(view->isAutoScrolling());

    touch(Touch::Began, {200, 300});
    moveTo(320, 16);
    scene->removeChild(view.get());
    touch(Touch::Ended, {200, 320});
    scene->addChild(view.get());
    const float before = offset();
    touch(Touch::Began, {200, 300});
    moveTo(320, 16);
    EXPECT_FLOAT_EQ(offset(), before + 20);
}

TEST_F(ScrollViewSmoothTest, WithoutBouncingOffsetsAreClampedAndTheMinimumWins) {
    view->setBounceable(false);
    view->setContentOffset({0, 70});
    EXPECT_EQ(offset(), 0);
    view->setContentOffset({0, -5000});
    EXPECT_EQ(offset(), -1500);
    view->setContentSize({200, 300});
    // The minimum is now 500 - 300 = 200 and lies above the maximum of 0, so the two limits
    // contradict each other.
    view->setContentOffset({0, 0});
    EXPECT_EQ(offset(), 200);
}

TEST_F(ScrollViewSmoothTest, ASecondAnimationReplacesTheFirst) {
    view->setContentOffset({0, 0}, true);
    EXPECT_EQ(scrolls, 0);
    view->setContentOffset({0, -500}, true);
    // Replacing a running animation gives one notice at once, before a frame has passed.
    EXPECT_EQ(scrolls, 1);
    step(20);
    EXPECT_EQ(offset(), -500);
    EXPECT_FALSE(view->isOffsetAnimated());
}

TEST_F(ScrollViewSmoothTest, AnAnimationEndsTheInertia) {
    view->startInertiaScroll({0, 800});
    step(5);
    view->setContentOffset({0, -500}, true);
    step(300);
    EXPECT_EQ(offset(), -500);
}

TEST_F(ScrollViewSmoothTest, ANewContainerStandsStillAlthoughTheOldOneWasMoving) {
    for (const bool animated : {true, false}) {
        if (animated)
            view->setContentOffset({0, 0}, true);
        else
            view->startInertiaScroll({0, -800});
        step();
        view->setContainer(Layer::create());
        scrolls = 0;
        step(20);
        EXPECT_EQ(scrolls, 0) << animated;
        EXPECT_FALSE(view->isOffsetAnimated());
    }
}

TEST_F(ScrollViewSmoothTest, PagesTurnFromATenthOfTheirLength) {
    std::vector<float> pages;
    // A page is 500 + 10 = 510 long, and four make 2040. A tenth is 51, which the first drag
    // reaches exactly.
    view->setContentSize({200, 2040});
    view->setPaging(true, {0, 10});
    view->setPageChangedCallback([&](float page) { pages.push_back(page); });
    view->setContentOffset({0, 0});

    const auto dragBy = [&](float distance) {
        view->__pageTouchBegan();
        view->setContentOffset({0, offset() + distance});
        EXPECT_TRUE(view->__pageTouchEnd());
        step(20);
    };
    dragBy(-51);
    EXPECT_FLOAT_EQ(offset(), -510);
    // These drags lead to -1020, then to the last page, then against the end. Page 3 would start
    // at -1530 but rests at the limit 500 - 2040 = -1540. The third drag turns no page, so the
    // callback is not called for it.
    for (int i = 0; i < 3; i++)
        dragBy(-60);
    EXPECT_FLOAT_EQ(offset(), -1540) << "the last page ends with its spacing";
    dragBy(60);
    EXPECT_EQ(pages, (std::vector<float>{1, 2, 3, 2}));
    view->setPaging(false);
    EXPECT_FALSE(view->__pageTouchEnd());
}

}  // namespace
}  // namespace engine
