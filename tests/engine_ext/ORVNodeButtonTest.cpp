/*
 * Presses a button with simulated touches and compares what it gives off with an expected string.
 * The fixture installs a recorder behind the shared audio facade and a target on the button, and
 * both append to one string, so the order between sounds and events is checked along with their
 * presence. Tests that are not about this order look at scale, highlighting or a second button
 * underneath instead.
 */
#include "engine_ext/ui/ORVNodeButton.h"

#include "engine_ext/facades/OrvAudio.h"
#include "engine_ext/ui/EXControlButton.h"
#include "tests/engine/EngineTest.h"

namespace engine {
namespace {

/// A 200 x 200 button centred on (300, 300). Its events and sounds are recorded in one string, in order.
class ORVNodeButtonTest : public EngineTest {
protected:
    // The using declaration keeps the other playAudio overloads of the base visible, which the
    // override below would otherwise hide.
    struct Recorder : orvprotocol::OrvAudioImpl {
        explicit Recorder(std::string* told) : told(told) {}
        using OrvAudioImpl::playAudio;
        // Writes "ui", "down", true and two parameters as "ui/down!2 "; the "!" appears only when
        // the flag is set.
        void playAudio(const std::string& bank, const std::string& event, bool flag,
                       const lumora::ORVNodeButton::AudioParams& parameters) override {
            *told += bank + "/" + event + (flag ? "!" : "") + std::to_string(parameters.size()) + " ";
        }
        std::string* told;
    };

    ORVNodeButtonTest() {
        orvprotocol::OrvAudio::getInstance()->setAudioImpl(std::make_shared<Recorder>(&told));
        button = lumora::ORVNodeButton::create();
        button->setPreferredSize({200, 200});
        button->setPosition(300, 300);
        scene->addChild(button.get());
        // ~0 sets every bit of the event mask, so no kind of event is filtered out.
        button->addTarget(
            nullptr, [this](RefCounted*, int event) { told += std::to_string(event) + " "; }, ~0);
    }
    ~ORVNodeButtonTest() override {
        // The recorder points into this fixture, so it must be replaced before the string is
        // destroyed.
        orvprotocol::OrvAudio::getInstance()->setAudioImpl(std::make_shared<orvprotocol::OrvAudioImpl>());
    }

    RefPtr<lumora::ORVNodeButton> button;
    std::string told;
};

TEST_F(ORVNodeButtonTest, SoundsComeBeforeTheirEvents) {
    button->setTouchDownAudioData("ui", "down", {{}, {}}, true);
    button->setTouchUpInsideAudioData("ui", "up", {}, false);
    tap({300, 300});
    EXPECT_EQ(told, "ui/down!2 1 ui/up0 32 ");

    told.clear();
    button->setTouchDownAudioData("ui", "", {}, true);
    touch(Touch::Began, {300, 300});
    // The button spans 200 to 400 in x. A finger lifted at 500 is outside, so the sound for a
    // release inside stays silent.
    touch(Touch::Ended, {500, 300});
    EXPECT_EQ(told, "1 64 ");
}

TEST_F(ORVNodeButtonTest, AFingerThatGoesTooFarDoesNotClick) {
    button->setTouchMovedCanceled(true, 20);
    struct {
        float end;
        // The limit itself still counts as near: 20 from the start clicks, 20.5 does not, although
        // both points lie well inside the button.
        const char* told;
    } const cases[] = {{320, "1 2 32 "}, {320.5f, "1 16 64 "}};
    for (const auto& [end, expected] : cases) {
        told.clear();
        touch(Touch::Began, {300, 300});
        touch(Touch::Moved, {end, 300});
        touch(Touch::Ended, {end, 300});
        EXPECT_EQ(told, expected) << end;
    }

    told.clear();
    touch(Touch::Began, {300, 300});
    // 50 from the start is beyond the limit of 20, and 310 is within it again.
    touch(Touch::Moved, {350, 300});
    touch(Touch::Moved, {310, 300});
    touch(Touch::Ended, {310, 300});
    EXPECT_EQ(told, "1 16 8 32 ") << "a finger that comes back clicks";
}

TEST_F(ORVNodeButtonTest, ASelectedButtonTellsOfNoDragging) {
    button->setSelected(true);
    touch(Touch::Began, {300, 300});
    step(10);
    EXPECT_FLOAT_EQ(button->getScale(), 1);
    touch(Touch::Moved, {310, 300});
    EXPECT_FALSE(button->isHighlighted());
    touch(Touch::Cancelled, {310, 300});
    EXPECT_EQ(told, "1 128 ");
}

TEST_F(ORVNodeButtonTest, LetsTouchesThroughWhenToldSo) {
    const RefPtr<EXControlButton> below = EXControlButton::create();
    below->setPreferredSize({200, 200});
    below->setPosition(300, 300);
    // The order of -1 puts this button beneath the one under test, at the same place.
    scene->addChild(below.get(), -1);
    int clicks = 0;
    below->addTarget(
        nullptr, [&](RefCounted*, int) { clicks++; }, ControlEvent::touchUpInside);
    tap({300, 300});
    EXPECT_EQ(clicks, 0);
    button->setSwallowsTouches(false);
    tap({300, 300});
    EXPECT_EQ(clicks, 1);
}

TEST_F(ORVNodeButtonTest, OpacityModifiesTheColourUntilSwitchedOff) {
    EXPECT_TRUE(button->isOpacityModifyRGB());
    button->setOpacityModifyRGB(false);
    EXPECT_FALSE(button->isOpacityModifyRGB());
    EXPECT_TRUE(EXControlButton::create()->isOpacityModifyRGB());
}

TEST_F(ORVNodeButtonTest, LeavingTheSceneEndsAPress) {
    // Switching touch off drops the finger without a cancellation.
    for (const bool touchEnabled : {true, false}) {
        SCOPED_TRACE(touchEnabled);
        touch(Touch::Began, {300, 300});
        step(10);
        ASSERT_TRUE(button->isHighlighted());
        button->setTouchEnabled(touchEnabled);
        button->removeFromParent();
        EXPECT_FALSE(button->isHighlighted());
        // The scale is back at once, without a further step.
        EXPECT_EQ(button->getScale(), 1);
        scene->addChild(button.get());
    }
}

TEST_F(ORVNodeButtonTest, WithoutZoomItKeepsItsScale) {
    touch(Touch::Began, {300, 300});
    step(10);
    // The press has already enlarged the button to 1.1. With zooming off, the release no longer
    // shrinks it.
    button->setZoomOnTouchDown(false);
    touch(Touch::Ended, {300, 300});
    step(10);
    EXPECT_FLOAT_EQ(button->getScale(), 1.1f);
}

}  // namespace
}  // namespace engine
