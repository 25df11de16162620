/*
 * Plays timelines and checks single pixels of the drawn frames. A test describes a scene with a
 * SceneBuilder, show() reads and draws it, and drawFrames() moves time on, 60 frames to the
 * second, before colours are read. Coordinates count from the bottom left. The loaders registered
 * in the constructor have to be in place before a scene that uses them is read.
 */
#include "engine/sprite/LayerColor.h"
#include "engine_ext/clipping/PolygonClippingNode.h"
#include "tests/engine/PictureTest.h"
#include "tests/lumora/TimelineTest.h"
#include "tests/tools/SceneFiles.h"

namespace lumora {
namespace {

using namespace values;

/// Checks the pixels that are drawn while timelines play.
class TimelinePictureTest : public engine::PictureTest {
protected:
    TimelinePictureTest() {
        scenes.library->registerNodeLoader("Square", engine::adopt(new PlainLoader<Square>()).get());
        scenes.library->registerNodeLoader("Polygon",
                                           engine::adopt(new PlainLoader<PolygonClippingNode>()).get());
    }

    /// A white square, 8 points wide.
    class Square : public engine::LayerColor {
    public:
        static Square* create() { return engine::create<Square>(); }
        bool init() override {
            LayerColor::init();
            setContentSize({8, 8});
            setColor(white);
            setOpacity(255);
            return true;
        }
    };

    void show(const SceneBuilder& builder) { draw(scenes.read(builder), 0); }

    TestAssets folder;
    // Built from the folder, so it has to be declared after it.
    SceneFiles scenes{folder};
};

TEST_F(TimelinePictureTest, ARaceOfAllEasings) {
    openPicture(400, 370);
    SceneBuilder builder;
    const SceneSequence race = builder.sequence("race", 1);
    const SceneNode root = builder.autoPlay(race).root("CCNode");
    for (int type = 0; type <= 35; ++type) {
        const auto easing = static_cast<EasingType>(type);
        // Type 0 runs at y = 360 and type 35 at y = 10, which leaves 2 points between squares.
        const float lane = 360 - 10 * static_cast<float>(type);
        root.child("Square")
            .animate(race, "position",
                     {{0, position(50, lane),
                       easing == EasingType::BezierByTime
                           ? SceneEasing(0.42f, 0, 0.58f, 1)
                           : SceneEasing(easing, takesRateOrPeriod(easing) ? 0.5f : 0)},
                      {1, position(350, lane)}})
            .animate(race, "color", {{0, color3(255, 255, 0)}, {1, color3(255, 0, 0)}});
    }
    show(builder);
    for (int quarter = 1; quarter <= 4; ++quarter) {
        drawFrames(15);
        // After one quarter the square has gone from 50 to 125, and 129 is its middle. Both
        // colours of the track have full red, so this checks the place alone; y = 354 lies in the
        // lane of type 1, which starts at 350.
        const int line = 54 + quarter * 75;
        EXPECT_EQ(255, color(line, 354).r) << "linear, after " << quarter << " quarters";
    }
    for (int lane = 14; lane < 370; lane += 10)
        EXPECT_EQ(red, color(354, lane));
}

TEST_F(TimelinePictureTest, APolygonOpensLikeACurtain) {
    openPicture(100, 100);
    SceneBuilder builder;
    const SceneSequence opening = builder.sequence("opening", 1);
    builder.autoPlay(opening)
        .root("CCNode")
        .child("Polygon")
        .animate(opening, "polygonVerts",
                 {{0, polygonVerts({{0, 0}, {20, 0}, {0, 100}})},
                  {1, polygonVerts({{0, 0}, {100, 0}, {80, 100}})}})
        .child("Square")
        .set("contentSize", size(100, 100));
    show(builder);
    drawFrames();
    EXPECT_EQ(white, color(5, 20));
    EXPECT_EQ(black, color(40, 20));
    drawFrames(30);
    // Halfway the corners are near (0, 0), (60, 0) and (40, 100), so at y = 20 the polygon is open
    // from about 8 to 56.
    EXPECT_EQ(white, color(40, 20));
    EXPECT_EQ(black, color(80, 20));
    drawFrames(29);
    EXPECT_EQ(white, color(80, 20));
    // By now the left edge leans towards (80, 100) and crosses y = 50 near x = 40.
    EXPECT_EQ(black, color(5, 50));
}

}  // namespace
}  // namespace lumora
