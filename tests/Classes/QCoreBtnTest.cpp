/*
 * Presses a button with simulated touches and counts the clicks that reach its callback. The
 * fixture builds the button from a saved scene, but adds the touch control by hand and connects it
 * to the selector that the button resolves by name. Touches then pass from the control through the
 * selector to the button, which shrinks, springs back, and calls back with the control's tag after
 * a short delay.
 */
#include "Classes/DarvCore/QCoreBtn.h"

#include "engine/ui/ControlButton.h"
#include "tests/Classes/ScreenTest.h"

namespace {

using namespace lumora::values;
using engine::ControlButton;
using engine::RefCounted;
using engine::Vec2;
using lumora::SceneBuilder;
using lumora::TargetType;

/// A button of 100 x 100 points centred on (100, 100), whose control has the tag 5.
class QCoreBtnTest : public ScreenTest {
protected:
    QCoreBtnTest() {
        SceneBuilder builder;
        builder.root("QCoreBtn")
            .child("CCNode")
            .set("tag", integer(1))
            .child("CCNode")
            .member("btn", TargetType::DocumentRoot);
        save("button.lumora", builder);
        button = dynamic_cast<QCoreBtn*>(QCoreBtn::Layer("button.lumora"));
        scene->addChild(button);
        button->setPosition(100, 100);
        button->_cbOnClick = [this](QCoreBtn*, int tag) { clicks.push_back(tag); };

        ControlButton* const control = ControlButton::create();
        control->setPreferredSize({100, 100});
        control->setTag(5);
        const lumora::ControlSelector selector =
            button->onResolveORVCCControlSelector(button, "OnClickCCBButton");
        // The mask ~0 subscribes to every control event, so the button itself has to tell press,
        // release and cancel apart.
        control->addTarget(
            button, [=, this](RefCounted* sender, int event) { (button->*selector)(sender, event); }, ~0);
        button->addChild(control);
        step();
    }

    float getScale() const { return button->getChildByTag(1)->getScale(); }

    static constexpr Vec2 inside{100, 100};
    QCoreBtn* button;
    std::vector<int> clicks;
};

TEST_F(QCoreBtnTest, ShrinksUnderTheFingerAndClicksOnceUntilItIsReset) {
    touch(Touch::Began, inside);
    step(56);
    EXPECT_NEAR(0.92f, getScale(), 0.001f);
    touch(Touch::Ended, inside);
    EXPECT_TRUE(clicks.empty());
    // The click comes some frames after the release: not within 5, but by the eighth.
    step(5);
    EXPECT_TRUE(clicks.empty());
    step(3);
    EXPECT_EQ(std::vector{5}, clicks);
    step(60);
    EXPECT_EQ(1, getScale());

    // After one click further taps are ignored until ResetButton is called.
    tap(inside);
    step(10);
    EXPECT_EQ(1, clicks.size());
    button->ResetButton();
    tap(inside);
    step(10);
    EXPECT_EQ(2, clicks.size());
}

TEST_F(QCoreBtnTest, DoesNotClickWhenItWasScrolledAway) {
    // The finger follows the button.
    for (const auto& [distance, expectedClicks] : {std::pair{60.0f, 0u}, std::pair{50.0f, 1u}}) {
        button->setPosition(100, 100);
        touch(Touch::Began, inside);
        button->setPosition(100, 100 + distance);
        touch(Touch::Ended, inside + Vec2(0, distance));
        step(10);
        EXPECT_EQ(expectedClicks, clicks.size()) << distance;
    }
}

TEST_F(QCoreBtnTest, SpringsBackWhenTheTouchIsCancelled) {
    touch(Touch::Began, inside);
    step(56);
    touch(Touch::Cancelled, inside);
    step(60);
    EXPECT_EQ(1, getScale());
    EXPECT_TRUE(clicks.empty());
}

TEST_F(QCoreBtnTest, CallbackMayDestroyTheButton) {
    button->_cbOnClick = [this](QCoreBtn* clicked, int tag) {
        clicks.push_back(tag);
        clicked->removeFromParent();
    };
    // The scheduled click comes even with touch disabled. No control was pressed, so the tag is
    // -1.
    button->setTouchEnable(false);
    button->clScheduOnce(0.5f);
    // Half a second is 30 frames at sixty a second, so nothing may happen after 29.
    step(29);
    EXPECT_TRUE(clicks.empty());
    step(3);
    EXPECT_EQ(std::vector{-1}, clicks);
}

}  // namespace
