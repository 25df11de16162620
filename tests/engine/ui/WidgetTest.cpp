#include "engine/events/EventDispatcher.h"
#include "engine/label/Label.h"
#include "engine/sprite/LayerColor.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/ui/CheckBox.h"
#include "engine/ui/ControlButton.h"
#include "engine/ui/EditBox.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "tests/engine/PictureTest.h"
#include "tests/engine/TestFonts.h"

namespace engine {
namespace {

/// Widgets whose sprite frames are solid squares, each named after its colour.
class WidgetTest : public PictureTest {
protected:
    WidgetTest() {
        addFrame("red", red, 20);
        addFrame("green", green, 20);
        addFrame("blue", blue, 10);
        addFrame("white", white, 10);
    }
    ~WidgetTest() override {
        for (const char* const name : {"red", "green", "blue", "white"})
            SpriteFrameCache::getInstance()->removeSpriteFrameByName(name);
    }

    void addFrame(const std::string& name, Color3B color, int size) {
        std::vector<uint8_t> pixels;
        for (int i = 0; i < size * size; i++)
            pixels.insert(pixels.end(), {color.r, color.g, color.b, 255});
        const RefPtr<Texture> texture = adopt(new Texture());
        texture->initWithData(pixels.data(), size, size, {float(size), float(size)});
        SpriteFrameCache::getInstance()->addSpriteFrame(
            SpriteFrame::createWithTexture(texture.get(), {0, 0, float(size), float(size)}), name);
    }

    void tap(Vec2 point) {
        stage.tap(point);
        drawFrames();
    }
};

TEST_F(WidgetTest, ACheckBoxShowsItsState) {
    openPicture(40, 40);
    CheckBox* const box = CheckBox::create();
    box->loadBackgroundTexture("red", TextureSource::SpriteFrame);
    box->loadDisabledBackgroundTexture("green", TextureSource::SpriteFrame);
    box->loadCrossTexture("blue", TextureSource::SpriteFrame);
    box->setPosition(20, 20);
    std::vector<CheckBox::EventType> events;
    box->setEventListener([&](RefCounted*, CheckBox::EventType event) { events.push_back(event); });
    draw(box);
    EXPECT_EQ(color(20, 20), red);

    tap({12, 12});
    EXPECT_EQ(color(20, 20), blue);
    EXPECT_EQ(color(12, 12), red);
    box->setBright(false);
    drawFrames();
    EXPECT_EQ(color(20, 20), blue);
    EXPECT_EQ(color(12, 12), green);
    tap({20, 20});
    EXPECT_EQ(color(20, 20), green);
    touch(Touch::Began, {20, 20});
    box->setVisible(false);
    touch(Touch::Ended, {20, 20});
    EXPECT_EQ(events, (std::vector{CheckBox::EventType::Selected, CheckBox::EventType::Unselected}));
}

TEST_F(WidgetTest, ASliderFollowsTheFinger) {
    openPicture(140, 40);
    Slider* const slider = Slider::create();
    slider->setSizeFollowsTexture(false);
    slider->setContentSize({100, 10});
    slider->setPosition(70, 20);
    slider->loadBarTexture("red", TextureSource::SpriteFrame);
    slider->loadProgressBarTexture("green", TextureSource::SpriteFrame);
    slider->loadBallTextures("blue", "white", "", TextureSource::SpriteFrame);
    slider->setPercent(25);
    int changes = 0;
    slider->setEventListener(
        [&](RefCounted*, Slider::EventType event) { changes += event == Slider::EventType::PercentChanged; });
    draw(slider);
    EXPECT_EQ(color(30, 20), green);
    EXPECT_EQ(color(45, 20), blue);
    EXPECT_EQ(color(100, 20), red);

    touch(Touch::Began, {45, 20});
    touch(Touch::Moved, {100, 35});
    drawFrames();
    EXPECT_EQ(slider->getPercent(), 80);
    EXPECT_EQ(color(100, 20), white);
    EXPECT_EQ(color(80, 20), green);
    touch(Touch::Moved, {139, 20});
    touch(Touch::Ended, {139, 20});
    EXPECT_EQ(slider->getPercent(), 100);
    EXPECT_EQ(changes, 2);
}

TEST_F(WidgetTest, LeavingTheSceneEndsAPress) {
    struct Pressable : Widget {
        using Widget::isPressed;
    };
    const RefPtr<Pressable> widget = engine::create<Pressable>();
    widget->setContentSize({20, 20});
    // Switching touch off drops the finger without a cancellation.
    for (const bool touchEnabled : {true, false}) {
        scene->addChild(widget.get());
        touch(Touch::Began, {5, 5});
        ASSERT_TRUE(widget->isPressed());
        widget->setTouchEnabled(touchEnabled);
        widget->removeFromParent();
        EXPECT_FALSE(widget->isPressed()) << touchEnabled;
    }
}

TEST_F(WidgetTest, ProtectedChildrenFadeAndLeaveWithTheirWidget) {
    openPicture(20, 20);
    const RefPtr<Widget> widget = Widget::create();
    const RefPtr<Node> child = makeSquare(0, 0, 20, red);
    widget->setAnchorPoint({0, 0});
    widget->addProtectedChild(child.get());
    widget->removeAllChildren();
    widget->setOpacity(128);
    draw(widget.get());
    EXPECT_NEAR(color(10, 10).r, 128, 1);

    child->removeFromParent();
    EXPECT_FALSE(child->isRunning());
    drawFrames();
    EXPECT_EQ(color(10, 10), Color3B::black);
}

TEST_F(WidgetTest, AnEditBoxCutsItsTextToItsWidth) {
    const BlockFonts fonts;
    openPicture(100, 40);
    EditBox* const box = EditBox::create({60, 20});
    box->setPosition(50, 20);
    box->setFontName("blocks.ttf");
    box->setFontSize(10);
    box->setFontColor({255, 0, 0, 255});
    box->setPlaceHolder("0123456789");
    draw(box);
    EXPECT_NEAR(color(30, 20).r, 128, 2);
    box->setText("0123456789");
    drawFrames();
    EXPECT_EQ(color(30, 20), red);
    EXPECT_EQ(color(70, 20), red);
    EXPECT_EQ(color(80, 20), Color3B::black);
}

TEST_F(WidgetTest, AButtonDrawsItsStates) {
    const BlockFonts fonts;
    openPicture(100, 60);
    ControlButton* const button = ControlButton::create();
    button->setPreferredSize({60, 30});
    button->setPosition(50, 30);
    button->setBackgroundSpriteFrameForState(SpriteFrameCache::getInstance()->getSpriteFrameByName("red"),
                                             Control::State::Normal);
    button->setBackgroundSpriteFrameForState(SpriteFrameCache::getInstance()->getSpriteFrameByName("green"),
                                             Control::State::Highlighted);
    button->setTitleTTFForState("blocks.ttf", Control::State::Normal);
    button->setTitleTTFSizeForState(10, Control::State::Normal);
    button->setTitleColorForState(blue, Control::State::Normal);
    button->setTitleForState("a", Control::State::Normal);
    draw(button);
    EXPECT_EQ(color(49, 30), blue);
    EXPECT_EQ(color(22, 17), red);
    EXPECT_EQ(color(18, 30), Color3B::black);
    touch(Touch::Began, {50, 30});
    drawFrames(6);
    EXPECT_EQ(color(18, 30), green);
    touch(Touch::Cancelled, {50, 30});
}

TEST_F(WidgetTest, ScrollViewsCutWhatTheyShowAlsoInsideEachOther) {
    openPicture(100, 100);
    ScrollView* const outer = ScrollView::create({60, 60});
    outer->setPosition(20, 20);
    outer->setContentSize({60, 200});
    outer->addChild(makeSquare(-20, -20, 200, red));
    ScrollView* const inner = ScrollView::create({40, 40});
    inner->setPosition(10, 40);
    inner->addChild(makeSquare(-50, -50, 200, green));
    outer->addChild(inner);
    draw(outer);
    EXPECT_EQ(color(19, 50), Color3B::black);
    EXPECT_EQ(color(21, 21), red);
    EXPECT_EQ(color(29, 70), red);
    EXPECT_EQ(color(31, 61), green);
    EXPECT_EQ(color(31, 79), green);
    EXPECT_EQ(color(31, 81), Color3B::black);

    // Scroll the inner view out of the outer one. The content that it clips must stay hidden.
    outer->setContentOffset({0, -100});
    drawFrames();
    EXPECT_EQ(color(50, 50), red);
    EXPECT_EQ(color(50, 21), red);
    outer->setClippingToBounds(false);
    drawFrames();
    EXPECT_EQ(color(10, 50), red);
}

}  // namespace
}  // namespace engine
