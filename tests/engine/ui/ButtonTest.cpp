/*
 * Drives a button with simulated touches and checks the events it sends, its state, its scale and
 * its size. The fixture records events in order, and steps let the scale animation run between
 * touches. Many cases interrupt a press, by disabling, hiding or removing the button or by giving
 * it another action, and then check that no click is sent or that the button returns to its proper
 * scale.
 */
#include "engine/actions/ActionCompound.h"
#include "engine/actions/ActionTransform.h"
#include "engine/label/Label.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/ui/ControlButton.h"
#include "tests/engine/EngineTest.h"
#include "tests/engine/TestFonts.h"

namespace engine {
namespace {

using State = Control::State;

/// A 100 x 50 button centred on (200, 200), and a record of the events it sent.
class ButtonTest : public EngineTest {
protected:
    ButtonTest() {
        button = ControlButton::create();
        button->setPreferredSize({100, 50});
        button->setPosition(200, 200);
        scene->addChild(button.get());
        // The mask ~0 has all bits set, so the record gets events of every kind. The scene is the
        // target, which lets a test remove this handler by naming the scene.
        button->addTarget(
            scene.get(),
            [this](RefCounted* sender, int event) {
                EXPECT_EQ(sender, button.get());
                events.push_back(event);
            },
            ~0);
    }

    RefPtr<ControlButton> button;
    std::vector<int> events;
};

TEST_F(ButtonTest, APressThatLeavesAndComesBackStillClicks) {
    // The button reaches from x = 150 to 250. Each move sends one event, chosen by where the
    // finger was and where it is now: 210 is inside, 400 leaves, 410 stays outside and 200 enters
    // again.
    touch(Touch::Began, {200, 200});
    EXPECT_EQ(button->getState(), State::Highlighted);
    touch(Touch::Moved, {210, 200});
    touch(Touch::Moved, {400, 200});
    EXPECT_EQ(button->getState(), State::Normal);
    touch(Touch::Moved, {410, 200});
    touch(Touch::Moved, {200, 200});
    touch(Touch::Ended, {200, 200});
    EXPECT_EQ(events,
              (std::vector{ControlEvent::touchDown, ControlEvent::dragInside, ControlEvent::dragExit,
                           ControlEvent::dragOutside, ControlEvent::dragEnter, ControlEvent::touchUpInside}));
}

TEST_F(ButtonTest, GrowsWhileHeldDown) {
    touch(Touch::Began, {200, 200});
    step(10);
    // A held button settles at 1.1 times its scale. Letting go outside must shrink it back just as
    // a click does.
    EXPECT_FLOAT_EQ(button->getScale(), 1.1f);
    touch(Touch::Ended, {400, 200});
    step(10);
    EXPECT_FLOAT_EQ(button->getScale(), 1);
    EXPECT_EQ(events.back(), ControlEvent::touchUpOutside);
}

TEST_F(ButtonTest, APressMultipliesTheScaleThatTheButtonHas) {
    const auto scale = [this] { return Vec2(button->getScaleX(), button->getScaleY()); };
    // Different factors, one of them negative, show that the press multiplies each axis and keeps
    // a mirrored button mirrored.
    button->setScale(-0.5f, 2);
    touch(Touch::Began, {200, 200});
    step(10);
    EXPECT_EQ(scale(), Vec2(-0.5f * 1.1f, 2 * 1.1f));
    // A new press that comes before the button is back at rest.
    touch(Touch::Ended, {200, 200});
    // Two frames are too few for the button to shrink back, so the tap starts from a scale in
    // between. If that were taken for the scale at rest, the button would end up larger than
    // before.
    step(2);
    tap({200, 200});
    step(10);
    EXPECT_EQ(scale(), Vec2(-0.5f, 2));

    // As a timeline does when it begins.
    touch(Touch::Began, {200, 200});
    step(2);
    // This also stops the button's own growing. The release must then leave the new scale of (3,
    // 4) alone and not divide it by 1.1.
    button->stopAllActions();
    button->runAction(ScaleTo::create(0.1f, 3, 4));
    step(10);
    touch(Touch::Ended, {200, 200});
    step(10);
    EXPECT_EQ(scale(), Vec2(3, 4));

    touch(Touch::Began, {200, 200});
    step(2);
    // The width is set by hand in the middle of the growth while the height is still animated.
    // Leaving the scene must keep the -3 and bring the height back to 4.
    button->setScaleX(-3);
    button->removeFromParent();
    EXPECT_EQ(scale(), Vec2(-3, 4));
}

TEST_F(ButtonTest, APressDoesNotDisturbAButtonThatPulses) {
    touch(Touch::Began, {200, 200});
    step(10);
    // At 60 frames a second, growing from 1.1 to 2 takes 30 frames of 0.03 each, and shrinking to
    // 1 takes 30 of about 0.033. A limit of 0.04 per frame thus lets the pulse pass but catches a
    // jump by the press factor.
    button->runAction(Sequence::create({ScaleTo::create(0.5f, 2), ScaleTo::create(0.5f, 1)}));
    float last = button->getScale();
    for (int frame = 0; frame < 70; ++frame) {
        if (frame == 20)
            touch(Touch::Ended, {200, 200});
        if (frame == 28)
            touch(Touch::Began, {200, 200});
        step();
        EXPECT_NEAR(button->getScale(), last, 0.04f) << frame;
        last = button->getScale();
    }
    // The press of frame 28 is still held here, and 70 frames outlast the 60 of the pulse, so the
    // pulse decides the final scale.
    EXPECT_EQ(last, 1);
}

TEST_F(ButtonTest, AButtonThatIsDisabledDuringItsPressLooksDisabledAfterIt) {
    button->setTitleForState("Play", State::Normal);
    button->setTitleForState("No lives", State::Disabled);
    touch(Touch::Began, {200, 200});
    step(10);
    button->setEnabled(false);
    touch(Touch::Ended, {200, 200});
    step(10);
    // The title is the last child. The cast to a reference throws if that child is not a label.
    const Node* const title = button->getChildren().back();
    EXPECT_EQ(dynamic_cast<const Label&>(*title).getString(), "No lives");
    EXPECT_FLOAT_EQ(button->getScale(), 1);
}

TEST_F(ButtonTest, DisabledAndHiddenButtonsTakeNothing) {
    button->setEnabled(false);
    tap({200, 200});
    button->setEnabled(true);
    scene->setVisible(false);
    tap({200, 200});
    scene->setVisible(true);
    // One point beyond the right edge, 200 + 100 / 2 = 250.
    tap({251, 200});
    EXPECT_TRUE(events.empty());
}

TEST_F(ButtonTest, AButtonThatIsDisabledOrHiddenDuringItsPressIsNotClicked) {
    const std::function<void()> ways[] = {[this] { scene->setVisible(false); },
                                          [this] { button->setEnabled(false); }};
    for (const std::function<void()>& goAway : ways) {
        scene->setVisible(true);
        events.clear();
        touch(Touch::Began, {200, 200});
        goAway();
        touch(Touch::Ended, {200, 200});
        // The finger is still over the button, yet the press ends as one outside, so that whoever
        // saw touchDown also sees an end.
        EXPECT_EQ(events, (std::vector{ControlEvent::touchDown, ControlEvent::touchUpOutside}));
    }
}

TEST_F(ButtonTest, AHandlerMayRemoveOtherTargetsAndTheButton) {
    const RefPtr<Node> other = Node::create();
    int calls = 0;
    // The fixture's handler has to go first, since it compares the sender with a pointer that the
    // new handler clears.
    button->removeTarget(scene.get());
    button->addTarget(
        scene.get(),
        [&](RefCounted*, int) {
            button->removeTarget(other.get());
            button->removeFromParent();
            // Drops the test's own reference while the button is still sending the event. The
            // sending must survive this and must skip the target that was just removed.
            button = nullptr;
        },
        ControlEvent::touchUpInside);
    button->addTarget(
        other.get(), [&](RefCounted*, int) { calls++; }, ControlEvent::touchUpInside);
    tap({200, 200});
    step();
    EXPECT_EQ(calls, 0);
    EXPECT_EQ(scene->getChildrenCount(), 0u);
}

TEST_F(ButtonTest, LeavingTheSceneEndsThePress) {
    touch(Touch::Began, {200, 200});
    step(10);
    // The end of the touch comes while the button is outside the scene, so leaving alone has to
    // reset its state and scale.
    button->removeFromParent();
    touch(Touch::Ended, {200, 200});
    scene->addChild(button.get());
    step(10);
    EXPECT_FLOAT_EQ(button->getScale(), 1);
    EXPECT_EQ(button->getState(), State::Normal);
}

TEST_F(ButtonTest, AButtonThatClosedItsDialogHasItsOwnSizeWhenThatOpensAgain) {
    // The test holds the dialog because the handler takes it out of the scene, which would
    // otherwise release it together with the button.
    const RefPtr<Node> dialog = Node::create();
    button->removeFromParent();
    dialog->addChild(button.get());
    scene->addChild(dialog.get());
    button->addTarget(
        nullptr, [&](RefCounted*, int) { dialog->removeFromParent(); }, ControlEvent::touchUpInside);
    touch(Touch::Began, {200, 200});
    step(10);
    touch(Touch::Ended, {200, 200});
    // The dialog closed before the button had a frame in which to shrink, so the scale must not be
    // left at 1.1.
    scene->addChild(dialog.get());
    step(10);
    EXPECT_FLOAT_EQ(button->getScale(), 1);
}

TEST_F(ButtonTest, StatesShareWhatTheyLeaveOpen) {
    button->setTitleForState("Play", State::Normal);
    button->setTitleForState("No lives", State::Disabled);
    // No title was set for the highlighted state, so it falls back to the normal one.
    EXPECT_EQ(button->getTitleForState(State::Highlighted), "Play");
    EXPECT_EQ(button->getTitleForState(State::Disabled), "No lives");
}

TEST_F(ButtonTest, WithoutAPreferredSizeItFitsItsPictures) {
    const BlockFonts fonts;
    button->setPreferredSize({});
    button->setBackgroundSpriteFrameForState(SpriteFrame::createWithTexture(nullptr, {0, 0, 30, 40}),
                                             State::Normal);
    EXPECT_EQ(button->getContentSize(), Size(30, 40));
    button->setTitleTTFForState("blocks.ttf", State::Normal);
    button->setTitleTTFSizeForState(10, State::Normal);
    button->setTitleForState("12345", State::Normal);
    // Each side takes the larger of picture and title: five characters at size 10 are 50 wide,
    // more than 30, while the picture's height of 40 stays.
    EXPECT_EQ(button->getContentSize(), Size(50, 40));
}

}  // namespace
}  // namespace engine
