/*
 * Drives a scroll view with simulated fingers and frames and checks where its content comes to
 * rest. Touches change the offset directly, and steps then let glides, slides back and animations
 * run on. The fixture is the view's delegate and counts its calls, which shows whether the view is
 * really at rest or still reports movement. Other cases cover clipping of touches, zooming, limits
 * on offsets, and views or containers that leave the scene halfway.
 */
#include "engine/ui/ScrollView.h"

#include "engine/app/Platform.h"
#include "engine/base/EngineConfig.h"
#include "engine/sprite/Menu.h"
#include "engine/sprite/MenuItemImage.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/ui/CheckBox.h"
#include "engine/ui/ControlButton.h"
#include "engine/ui/Slider.h"
#include "tests/engine/EngineTest.h"

namespace engine {
namespace {

/// A view of 200 x 200 at (100, 100) over content of 200 x 1000, scrolled to its top.
class ScrollViewTest : public EngineTest, public ScrollViewDelegate {
protected:
    ScrollViewTest() {
        view = ScrollView::create();
        view->setDirection(ScrollArea::Direction::Vertical);
        view->setContentSize({200, 1000});
        view->setPosition(100, 100);
        // The offset is where the content's lower edge lies in the view: 200 - 1000 = -800 shows
        // the top and 0 the bottom. The delegate is set afterwards, so this call does not count as
        // a scroll.
        view->setContentOffset({0, -800});
        view->setDelegate(this);
        scene->addChild(view.get());
    }

    void scrollViewDidScroll(ScrollView*) override { scrolls++; }
    void scrollViewDidZoom(ScrollView*) override { zooms++; }

    float offset() const { return view->getContentOffset().y; }
    // Moves the finger in equal parts, one per frame, and leaves it down so that the caller
    // decides how the drag ends. From y = 120 to 220 in 10 frames it moves 10 points a frame,
    // which also sets the speed of a later glide.
    void drag(Vec2 from, Vec2 to, int frames) {
        touch(Touch::Began, from);
        for (int i = 1; i <= frames; i++) {
            touch(Touch::Moved, from.lerp(to, float(i) / float(frames)));
            step();
        }
    }

    RefPtr<ScrollView> view;
    int scrolls = 0;
    int zooms = 0;
};

TEST_F(ScrollViewTest, ContentFollowsTheFingerAndGlidesOn) {
    drag({200, 120}, {200, 220}, 10);
    EXPECT_FLOAT_EQ(offset(), -700);
    EXPECT_EQ(view->getContentOffset().x, 0);
    touch(Touch::Ended, {200, 220});
    step(200);
    // The finger moved the content by 100, and the glide has to add more than another 100.
    EXPECT_GT(offset(), -600);
    const float rest = offset();
    // Counting starts again once the content rests, as a view at rest must not go on telling its
    // delegate.
    scrolls = 0;
    step(10);
    EXPECT_EQ(offset(), rest);
    EXPECT_EQ(scrolls, 0);
}

TEST_F(ScrollViewTest, AFingerThatRestsBeforeItLeavesThrowsNothing) {
    drag({200, 120}, {200, 220}, 10);
    // Six frames without a move are enough for the speed of the drag to be forgotten.
    step(6);
    touch(Touch::Ended, {200, 220});
    step(60);
    EXPECT_FLOAT_EQ(offset(), -700);
}

TEST_F(ScrollViewTest, ContentGlidesEquallyFarAtEveryFrameRate) {
    // The drag runs at the same rate both times; just the glide gets longer frames. It should
    // cover about 200 points, from -700 to -500, where slowing down by a fixed factor per frame
    // would carry it further at 20 frames a second.
    for (const float frameSeconds : {1 / 60.0f, 1 / 20.0f}) {
        view->setContentOffset({0, -800});
        drag({200, 120}, {200, 220}, 10);
        touch(Touch::Ended, {200, 220});
        step(200, frameSeconds);
        EXPECT_NEAR(offset(), -500, 20) << frameSeconds;
    }
}

TEST_F(ScrollViewTest, ContentNarrowerThanTheViewGlidesToo) {
    // Content of width 100 in a view of width 200 has no room to scroll sideways, which must not
    // end the vertical glide.
    view->setContentSize({100, 1000});
    for (const auto direction : {ScrollArea::Direction::Vertical, ScrollArea::Direction::Both}) {
        view->setDirection(direction);
        view->setContentOffset({0, -800});
        drag({200, 120}, {200, 220}, 10);
        touch(Touch::Ended, {200, 220});
        step(200);
        EXPECT_GT(offset(), -600);
    }
}

TEST_F(ScrollViewTest, ContentPulledOutOfItsBoundsSlidesBack) {
    drag({200, 290}, {200, 110}, 10);
    // The finger goes down by 180 but the content follows by just 200 / 5 = 40.
    EXPECT_FLOAT_EQ(offset(), -840) << "a fifth of the view";
    touch(Touch::Ended, {200, 110});
    step(60);
    EXPECT_FLOAT_EQ(offset(), -800);

    // Without bouncing, the same drag stops right at the bound.
    view->setBounceable(false);
    drag({200, 290}, {200, 110}, 10);
    EXPECT_FLOAT_EQ(offset(), -800);
}

TEST_F(ScrollViewTest, TapsAndTouchesBesideItMoveNothing) {
    // Six points are too few to begin a drag. The second touch is at x = 350, beyond the view's
    // right edge at 300.
    drag({200, 200}, {200, 206}, 3);
    touch(Touch::Ended, {200, 206});
    drag({350, 200}, {350, 290}, 3);
    touch(Touch::Ended, {350, 290});
    step(10);
    EXPECT_EQ(scrolls, 0);
}

TEST_F(ScrollViewTest, ButtonsArePressedOnlyWhereTheViewShowsThem) {
    int presses = 0;
    ControlButton* const button = ControlButton::create();
    button->setPreferredSize({50, 100});
    button->addTarget(
        scene.get(), [&](RefCounted*, int) { presses++; }, ControlEvent::touchUpInside);
    CheckBox* const box = CheckBox::create();
    box->setContentSize({50, 100});
    box->setEventListener([&](RefCounted*, CheckBox::EventType) { presses++; });
    // The view's lower edge cuts both in half.
    for (Node* const each : {static_cast<Node*>(button), static_cast<Node*>(box)}) {
        // At offset -800 a content height of 800 lies at 100 in the scene, so both reach from y =
        // 50 to 150. A tap at 80 meets the hidden half, one at 120 the visible half.
        each->setPosition(each == button ? 50 : 150, 800);
        view->addChild(each);
    }
    tap({150, 80});
    tap({250, 80});
    EXPECT_EQ(presses, 0);
    tap({150, 120});
    tap({250, 120});
    EXPECT_EQ(presses, 2);
    // Without clipping the lower half is drawn too, and so it takes touches.
    view->setClippingToBounds(false);
    tap({150, 80});
    EXPECT_EQ(presses, 3);
}

TEST_F(ScrollViewTest, WhatTheViewCutsOffLeavesTouchesToTheButtonBelow) {
    SpriteFrame* const picture = SpriteFrame::createWithTexture(nullptr, {0, 0, 50, 100});
    SpriteFrameCache::getInstance()->addSpriteFrame(picture, "tall");
    Menu* const menu = Menu::create();
    MenuItemImage* const item = MenuItemImage::create();
    item->setNormalSpriteFrame(picture);
    menu->addChild(item);
    Slider* const slider = Slider::create();
    slider->loadBallTextures("tall", "", "", TextureSource::SpriteFrame);
    ScrollView* const inner = ScrollView::create({50, 100});
    view->addChild(menu);
    view->addChild(slider);
    view->addChild(inner);
    // The view's lower edge cuts each in half.
    item->setPosition(25, 800);
    slider->setPosition(100, 800);
    inner->setPosition(150, 750);

    // Otherwise the view itself would take the touches.
    view->setTouchEnabled(false);

    int presses = 0;
    ControlButton* const below = ControlButton::create();
    below->setPreferredSize({1000, 1000});
    below->addTarget(
        scene.get(), [&](RefCounted*, int) { presses++; }, ControlEvent::touchUpInside);
    // The negative order puts the button below the view, so it gets just those touches that
    // nothing above it takes.
    scene->addChild(below, -1);
    for (const float x : {125.0f, 200.0f, 275.0f}) {
        presses = 0;
        tap({x, 80});
        EXPECT_EQ(presses, 1) << x;
        tap({x, 120});
        // Still 1, because the visible half took the second tap.
        EXPECT_EQ(presses, 1) << x;
    }
}

TEST_F(ScrollViewTest, ATurnedViewTakesTouchesWhereItIsDrawn) {
    view->setViewSize({200, 100});
    view->setRotation(90);
    // Unturned, a view of height 100 would end at y = 200, so this point can only hit the turned
    // shape.
    touch(Touch::Began, {200, 240});
    EXPECT_TRUE(view->isDragging());
}

TEST_F(ScrollViewTest, AViewThatLeftTheSceneInADragScrollsAgain) {
    drag({200, 120}, {200, 160}, 4);
    view->removeFromParent();
    // The view is outside the scene when the finger leaves. If it still counted that finger, the
    // next drag would look like a second one.
    touch(Touch::Ended, {200, 160});
    scene->addChild(view.get());
    const float before = offset();
    drag({200, 120}, {200, 160}, 4);
    EXPECT_FLOAT_EQ(offset(), before + 40);
}

TEST_F(ScrollViewTest, AnimatedOffsetsArriveAndTellAllTheWay) {
    view->setContentOffsetInDuration({0, -300}, 0.5f);
    step(15);
    EXPECT_GT(offset(), -800);
    EXPECT_LT(offset(), -300);
    // The delegate hears of the movement at least once per frame.
    EXPECT_GE(scrolls, 15);
    // 15 + 30 frames outlast the 30 that half a second takes at 60 frames a second.
    step(30);
    EXPECT_FLOAT_EQ(offset(), -300);
    scrolls = 0;
    step(5);
    EXPECT_EQ(scrolls, 0);
}

TEST_F(ScrollViewTest, AnAnimationEndsTheGlide) {
    drag({200, 120}, {200, 220}, 10);
    touch(Touch::Ended, {200, 220});
    step(5);
    // The glide is still running here. If it went on beside the animation, the content would not
    // come to rest at -700.
    view->setContentOffset({0, -700}, true);
    step(200);
    EXPECT_FLOAT_EQ(offset(), -700);
}

TEST_F(ScrollViewTest, AFingerStopsAnAnimation) {
    view->setContentOffsetInDuration({0, -300}, 0.5f);
    step(15);
    // Touching down is enough to stop the animation; the finger need not move.
    touch(Touch::Began, {200, 200});
    const float held = offset();
    step(15);
    EXPECT_EQ(offset(), held);
}

TEST_F(ScrollViewTest, ATapStopsTheGlide) {
    drag({200, 120}, {200, 160}, 4);
    touch(Touch::Ended, {200, 160});
    step(5);
    const float held = offset();
    // A tap has no drag of its own, so the content must stay where the tap caught it.
    tap({200, 200});
    step(10);
    EXPECT_EQ(offset(), held);
}

TEST_F(ScrollViewTest, AContainerThatOutlivesItsViewStandsStill) {
    const RefPtr<Node> container = view->getContainer();
    view->setContentOffset({0, 0}, true);
    // Without cleanup the container keeps its running animation, while the next line gives up the
    // view. Steps after that must not reach for the view.
    view->removeFromParentAndCleanup(false);
    view = nullptr;
    step();
    scene->addChild(container.get());
    step(20);
    // No frame ran before the view went, so this is still the position from before the animation.
    EXPECT_EQ(container->getPositionY(), -800);
}

TEST_F(ScrollViewTest, MapLimitsStopOffsets) {
    // The result is true for an offset beyond the limits, whatever the name suggests. Before
    // limits are set, no offset is beyond them.
    EXPECT_FALSE(view->checkIsCanMove({0, 5000}));
    view->setMapMinOffset(100);
    view->setMapMaxOffset(50);
    struct {
        float offset;
        bool beyond;
    } const cases[] = {{100, false}, {101, true}, {-850, false}, {-851, true}};
    for (const auto& [offset, beyond] : cases)
        EXPECT_EQ(view->checkIsCanMove({0, offset}), beyond) << offset;

    scrolls = 0;
    view->setContentOffset({0, 101});
    // An offset beyond the limit is ignored as a whole, not cut down to 100, and the delegate is
    // not told.
    EXPECT_FLOAT_EQ(offset(), -800);
    EXPECT_EQ(scrolls, 0);
    view->setContentOffset({0, 99});
    EXPECT_FLOAT_EQ(offset(), 99);
}

TEST_F(ScrollViewTest, PositiveOffsetsOfHorizontalViewsMayBeSwitchedOff) {
    view->setDirection(ScrollArea::Direction::Horizontal);
    EngineConfig::setScrollViewContentOffsetForceLessThanZero(true);
    view->setContentOffset({30, 0});
    EXPECT_EQ(view->getContentOffset().x, 0);
    // The switch is static and not part of the view, so it is put back here. The same offset then
    // passes.
    EngineConfig::setScrollViewContentOffsetForceLessThanZero(false);
    view->setContentOffset({30, 0});
    EXPECT_EQ(view->getContentOffset().x, 30);
}

TEST_F(ScrollViewTest, TwoFingersZoomAboutTheirMiddle) {
    view->setZoomLimits(0.5f, 2);
    view->setDirection(ScrollArea::Direction::Both);
    // Notes which place of the content lies under a point of the scene, zooms, and checks that
    // this place is still there. The tolerance allows for rounding in the two conversions.
    const auto expectFixed = [&](Vec2 point, const std::function<void()>& zoom) {
        const Vec2 place = view->getContainer()->convertToNodeSpace(point);
        zoom();
        const Vec2 now = view->getContainer()->convertToWorldSpace(place);
        EXPECT_NEAR(now.x, point.x, 0.01f);
        EXPECT_NEAR(now.y, point.y, 0.01f);
    };
    touch(Touch::Began, {120, 180}, 1);
    touch(Touch::Began, {160, 180}, 2);
    // The distance grows from 40 to 60, a scale of 1.5. The point that stays is the middle before
    // the move, (120 + 160) / 2 = 140, and not the 150 after it.
    expectFixed({140, 180}, [&] { touch(Touch::Moved, {180, 180}, 2); });
    EXPECT_FLOAT_EQ(view->getZoomScale(), 1.5f);
    EXPECT_EQ(zooms, 1);

    touch(Touch::Ended, {120, 180}, 1);
    touch(Touch::Ended, {180, 180}, 2);
    // Without fingers, the view's own middle stays.
    expectFixed({200, 200}, [&] { view->setZoomScale(2); });
}

TEST_F(ScrollViewTest, ChildrenLiveInTheContainer) {
    Node* const child = Node::create();
    child->setContentSize({10, 10});
    child->setPosition(0, 700);
    view->addChild(child);
    EXPECT_EQ(child->getParent(), view->getContainer());
    // At offset -800 the view shows content heights 800 to 1000, and the child ends at 710. At
    // -600 it shows 600 to 800.
    EXPECT_FALSE(view->isNodeVisible(child));
    view->setContentOffset({0, -600});
    EXPECT_TRUE(view->isNodeVisible(child));

    view->removeAllChildren();
    EXPECT_EQ(view->getContainer()->getChildrenCount(), 0u);
    Node* const next = Node::create();
    view->addChild(next);
    // Removing all children must leave the container itself in the running scene, or later
    // children would never start.
    EXPECT_TRUE(next->isRunning());
}

}  // namespace
}  // namespace engine
