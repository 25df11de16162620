/*
 * Draws a blue screen with a red button at three sizes and checks single pixels and a click. The
 * fixture writes two scene files, one for the button and one for the screen that embeds it. Each
 * round sets up a picture, applies the layout, loads and scales the screen, and then presses and
 * releases the button, taking a picture after each step.
 */
#include <gtest/gtest.h>

#include "Classes/DarvCore/QCoreBtn.h"
#include "Classes/DarvCore/ScreenLayout.h"
#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/ui/Control.h"
#include "tests/tools/FreshProgress.h"
#include "tests/tools/Picture.h"
#include "tests/tools/SceneFiles.h"

namespace {

using namespace lumora::values;
using engine::blue;
using engine::Director;
using engine::red;
using engine::Size;
using engine::Vec2;
using lumora::SceneBuilder;
using lumora::SceneNode;
using lumora::TargetType;
using TouchPhase = SteppedEngine::TouchPhase;

/// A blue screen with a red button in its middle.
class ScreenPictureTest : public testing::Test {
protected:
    ScreenPictureTest() {
        SceneBuilder button;
        const SceneNode face = button.root("QCoreBtn").child("CCNode");
        // The offset of half the size centres the red face on the button's origin, which is why
        // the test can use {0, 0} as the middle.
        addLayer(face, "CCLayerColor", -100, -50, 200, 100).set("color", color3(255, 0, 0));
        face.child("CCControlButton")
            .member("btn", TargetType::DocumentRoot)
            .set("preferedSize", size(200, 100))
            .set("position", position(-100, -50))
            .set("ccControl", blockControl("OnClickCCBButton", TargetType::DocumentRoot, 0xff));
        scenes.save("button.lumora", button);

        SceneBuilder screen;
        const SceneNode root = screen.root("QCoreLayer").set("anchorPoint", point(0, 0));
        addLayer(root, "CCLayerColor", 0, 0, 640, 1136).set("color", color3(0, 0, 255));
        // The member name given here is the one that getByName looks up in the test.
        root.child("ORVFile")
            .member("button", TargetType::DocumentRoot)
            .set("orvFile", orvFile("button.lumora"))
            .set("position", position(320, 568));
        scenes.save("screen.lumora", screen);
    }

    static SceneNode addLayer(const SceneNode& parent, const char* type, float x, float y, float width,
                              float height) {
        return parent.child(type)
            .set("position", position(x, y))
            .set("contentSize", size(width, height))
            .set("opacity", byte(255));
    }

    // Must be declared before scenes, which is initialized with it.
    TestAssets folder;
    SceneFiles scenes{folder};
    FreshProgress progress;
    SteppedEngine stage;
};

TEST_F(ScreenPictureTest, FillsEveryScreenAndTakesTouches) {
    for (const auto& [width, height] : {std::pair{640, 1136}, {1080, 2340}, {768, 1024}}) {
        SCOPED_TRACE(width);
        // The size is passed on only here, so this must come before the layout is applied to the
        // view.
        Picture picture(stage, width, height);
        ScreenLayout::apply(Director::getInstance()->getView());
        QCoreLayer* const screen = QCoreLayer::Layer("screen.lumora");
        ASSERT_TRUE(screen);
        QCoreLayer::SmartScaleHeight(screen, {640, 1136});
        stage.scene()->addChild(screen);
        picture.take();
        // Two opposite corners, each one pixel in, show that no edge is left unfilled.
        EXPECT_EQ(blue, picture.pixel(1, 1));
        EXPECT_EQ(blue, picture.pixel(width - 2, height - 2));

        QCoreBtn* const button = dynamic_cast<QCoreBtn*>(screen->getByName("button"));
        ASSERT_TRUE(button);
        int clicks = 0;
        button->_cbOnClick = [&](QCoreBtn*, int) { ++clicks; };
        const Vec2 middle = button->convertToWorldSpace({0, 0});
        const float pixels = Director::getInstance()->getView()->getScaleX();
        // The face reaches 100 units from its middle, so 97 lies just inside its right edge. With
        // both scales at 1, a middle of 320 gives pixel 417.
        const int edge = static_cast<int>((middle.x + 97 * screen->getScale()) * pixels);
        const int y = static_cast<int>(middle.y * pixels);
        EXPECT_EQ(red, picture.pixel(edge, y));
        stage.touch(TouchPhase::Began, middle);
        picture.take(15);
        // While pressed, the face no longer covers this point near its edge, so the blue behind it
        // shows. After the release it is red again.
        EXPECT_EQ(blue, picture.pixel(edge, y));
        stage.touch(TouchPhase::Ended, middle);
        picture.take(15);
        EXPECT_EQ(red, picture.pixel(edge, y));
        EXPECT_EQ(1, clicks);
        // The callback refers to this round's click counter, so the button is cleared away before
        // the counter goes out of scope.
        stage.clear();
    }
}

}  // namespace
