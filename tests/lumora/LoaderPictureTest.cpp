/*
 * Builds scenes in memory, loads and draws them into a 400 by 300 picture, and compares single
 * pixels with the colours that the test images must leave there. The constructor opens the picture
 * and paints three small images into a test folder, from which the scenes take them by name. Each
 * test then fills a `SceneBuilder`, hands it to `show()` and reads pixels in the same coordinates
 * as the node positions, with y growing upwards. Files that a scene refers to, such as table rows,
 * scroll pages and materials, have to be written before `show()` reads that scene.
 */
#include <cmath>

#include "engine_ext/sprite/CustomMaterial.h"
#include "tests/engine/PictureTest.h"
#include "tests/tools/SceneFiles.h"

namespace lumora {
namespace {

using namespace values;

/// Checks the pixels of scenes that contain many node types.
class LoaderPictureTest : public engine::PictureTest {
protected:
    // `folder` and `scenes` are members and so are ready before this body runs. GoogleTest creates
    // the fixture anew for each test, so no test sees images that another one has changed.
    LoaderPictureTest() {
        openPicture(400, 300);
        folder.paint("candy.png", 40, 40, [](int x, int y) {
            // Pixels run from 0 to 39, so their centre is 19.5 and the disc is symmetric. The
            // corner (0, 0) is about 27.6 away, beyond the radius of 19, and stays transparent.
            const float distance = std::hypot(static_cast<float>(x) - 19.5f, static_cast<float>(y) - 19.5f);
            // Only green varies, with a brighter area towards one corner that makes flips visible.
            // Red is 230 all over the disc, which is why the tests compare just the red channel of
            // a candy.
            const auto shine = static_cast<uint8_t>(x + y < 30 ? 180 : 40);
            return distance < 19 ? engine::Color4B{230, shine, 90, 255} : engine::nothing;
        });
        // A dark border of 8 pixels around a light centre.
        folder.paint("panel.png", 30, 30, [](int x, int y) {
            // The smallest of the four distances tells how far a pixel is from the nearest side.
            // Column 7 still belongs to the border, column 8 is light, and column 22 is border
            // again because 29 - 22 is 7. The light centre thus spans 8 to 21 both ways.
            const bool isEdge = std::min({x, y, 29 - x, 29 - y}) < 8;
            return isEdge ? engine::Color4B{90, 40, 120, 255} : engine::Color4B{240, 220, 180, 255};
        });
        folder.paint("bar.png", 160, 14, [](int, int) { return engine::Color4B{250, 150, 0, 255}; });
    }

    // More than one frame is needed only by scenes that have to run for a while before they show
    // what is tested, such as one with particles.
    void show(const SceneBuilder& builder, int frames = 1) { draw(scenes.read(builder), frames); }

    static constexpr const char* font = "/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf";
    // `edge` and `middle` repeat the two colours of "panel.png" and have to change together with
    // them.
    static constexpr engine::Color3B edge{90, 40, 120};
    static constexpr engine::Color3B middle{240, 220, 180};

    // Has to be declared before `scenes`, whose initializer uses it.
    TestAssets folder;
    SceneFiles scenes{folder};
};

TEST_F(LoaderPictureTest, ADialog) {
    SceneBuilder builder;
    const SceneNode root = builder.root("CCLayerGradient")
                               .set("startColor", color3(40, 90, 200))
                               .set("endColor", color3(150, 220, 255));
    // The insets equal the painted border of 8 pixels. The corners therefore keep their size while
    // the 30 pixel image is stretched to 300 by 220, starting at (50, 40).
    root.child("CCScale9Sprite")
        .set("spriteFrame", spriteFrame("panel.png"))
        .set("insetLeft", floatValue(8))
        .set("insetTop", floatValue(8))
        .set("insetRight", floatValue(8))
        .set("insetBottom", floatValue(8))
        .set("preferedSize", size(300, 220))
        .set("position", position(50, 40));
    root.child("CCLabelTTF")
        .set("fontName", fontTTF(font))
        .set("fontSize", floatScale(28))
        .set("string", text("Level 12"))
        .set("color", color3(90, 40, 120))
        .set("position", position(200, 225));
    // The candies are centred at x = 140, 200 and 260. Only the middle one is flipped and
    // enlarged, to 52 pixels.
    for (int i = 0; i < 3; ++i) {
        root.child("CCSprite")
            .set("displayFrame", spriteFrame("candy.png"))
            .set("flip", flip(i == 1, false))
            .set("scale", scaleLock(i == 1 ? 1.3f : 1, i == 1 ? 1.3f : 1))
            .set("position", position(140 + 60 * static_cast<float>(i), 180));
    }
    // The dimmed bar lies exactly under the progress bar and shows where that one is not filled.
    // Its red is about 250 * 120 / 255 = 118, well below the 150 that the check allows.
    root.child("CCSprite")
        .set("displayFrame", spriteFrame("bar.png"))
        .set("color", color3(120, 120, 120))
        .set("position", position(200, 135));
    // The midpoint at the left end and a change rate of (1, 0) make the bar grow in width only,
    // from left to right. The 160 pixel bar starts at x = 200 - 80 = 120, and 60 percent of it is
    // 96 pixels, so it ends at x = 216.
    root.child("CCProgressTimer")
        .set("displayFrame", spriteFrame("bar.png"))
        .set("type", integerLabeled(1))
        .set("midpoint", point(0, 0.5f))
        .set("barChangeRate", point(1, 0))
        .set("percentage", floatValue(60))
        .set("position", position(200, 135));
    // No type is set here, so the timer cuts out a sector. It starts at the top and runs
    // clockwise, which leaves the upper left quarter open at 75 percent.
    root.child("CCProgressTimer")
        .set("displayFrame", spriteFrame("candy.png"))
        .set("percentage", floatValue(75))
        .set("position", position(320, 225));
    const SceneNode button = root.child("CCControlButton")
                                 .set("backgroundSpriteFrame|1", spriteFrame("panel.png"))
                                 .set("title|1", string("Play"))
                                 .set("titleTTF|1", fontTTF(font))
                                 .set("titleTTFSize|1", floatScale(20))
                                 .set("titleColor|1", color3(200, 0, 0))
                                 .set("preferedSize", size(120, 50))
                                 .set("position", position(200, 85));
    // The position counts from the button's own lower left corner, not from the scene's.
    button.child("CCSprite")
        .set("displayFrame", spriteFrame("candy.png"))
        .set("scale", scaleLock(0.5f, 0.5f))
        .set("position", position(22, 25));
    show(builder);

    // The point is 3 pixels inside the panel's corner at (50, 40) and so within the 8 pixel
    // border.
    EXPECT_EQ(edge, color(53, 43)) << "the panel's corner";
    EXPECT_EQ(edge, color(200, 43)) << "its lower edge keeps its width";
    EXPECT_EQ(middle, color(70, 150));
    EXPECT_EQ(230, color(140, 170).r) << "a candy";
    // The two points lie 4 pixels on either side of the bar's end at x = 216.
    EXPECT_EQ(250, color(212, 135).r) << "the full part of the bar";
    EXPECT_GT(150, color(220, 135).r) << "the empty part";
    // This point and the next lie 8 pixels right and down, and 8 pixels left and up, of the
    // timer's centre (320, 225). Both are inside the disc, so the panel can show through at the
    // second one only because the sector is missing.
    EXPECT_EQ(230, color(328, 217).r) << "the sector";
    EXPECT_EQ(middle, color(312, 233)) << "its missing quarter";
    // The button is 120 wide around x = 200 and starts at 140, so x = 143 hits its border.
    EXPECT_EQ(edge, color(143, 85)) << "the button";
}

TEST_F(LoaderPictureTest, AListAndWhatMovesAndCuts) {
    SceneBuilder row;
    const SceneNode rowRoot = row.root("CCNode");
    rowRoot.child("CCScale9Sprite")
        .set("spriteFrame", spriteFrame("panel.png"))
        .set("preferedSize", size(190, 48));
    rowRoot.child("CCSprite").set("displayFrame", spriteFrame("candy.png")).set("position", position(30, 24));
    rowRoot.child("CCLabelTTF")
        .set("fontName", fontTTF(font))
        .set("fontSize", floatScale(18))
        .set("string", text("A friend"))
        .set("color", color3(0, 0, 0))
        .set("position", position(110, 24));
    // The table view asks for "row" without the extension, and the file has to exist by the time
    // `show()` reads the scene.
    scenes.save("row.lumora", row);

    SceneBuilder page;
    const SceneNode pageRoot = page.root("CCNode").set("contentSize", size(150, 300));
    // The centres climb from (30, 25) to (130, 275), so the page is higher than the 130 pixel view
    // and its upper candies lie outside.
    for (int i = 0; i < 6; ++i) {
        pageRoot.child("CCSprite")
            .set("displayFrame", spriteFrame("candy.png"))
            .set("position", position(30 + 20 * static_cast<float>(i), 25 + 50 * static_cast<float>(i)));
    }
    scenes.save("page.lumora", page);

    SceneBuilder builder;
    const SceneNode root =
        builder.root("CCLayerColor").set("color", color3(255, 255, 255)).set("opacity", byte(255));
    root.child("CCTableView")
        .set("vordering", integerLabeled(0))
        .set("tableviewOrvFile", tableviewOrvFile("row"))
        .set("position", position(5, 95));
    root.child("CCScrollView")
        .set("contentSize", size(150, 130))
        .set("container", orvFile("page"))
        .set("position", position(220, 160));
    root.child("ORVPolygonClippingNode")
        .set("polygonVerts", polygonVerts({{0, 0}, {80, 0}, {40, 80}}))
        .set("position", position(10, 5))
        .child("CCLayerColor")
        .set("color", color3(0, 160, 0))
        .set("opacity", byte(255));
    const SceneNode matte =
        root.child("MatteNode").set("contentSize", size(80, 80)).set("position", position(150, 45));
    // The blue layer and the candy are separate render nodes of one matte. At scale 2 the 40 pixel
    // candy fills the whole 80 by 80 area.
    matte.child("MatteRenderNode")
        .set("contentSize", size(80, 80))
        .child("CCLayerColor")
        .set("color", color3(0, 0, 200))
        .set("opacity", byte(255));
    matte.child("MatteRenderNode")
        .set("contentSize", size(80, 80))
        .child("CCSprite")
        .set("displayFrame", spriteFrame("candy.png"))
        .set("scale", scaleLock(2, 2))
        .set("position", position(40, 40));
    // At 30 particles per second, each living 1 second, the emitter can reach its total of 30. The
    // 60 frames below give them time to appear and move.
    root.child("PyrelParticleSystem")
        .set("displayFrame", spriteFrame("candy.png"))
        .set("life", floatVar(1, 0))
        .set("totalParticles", integer(30))
        .set("emissionRate", floatValue(30))
        .set("duration", floatValue(-1))
        .set("angle", floatVar(90, 50))
        .set("speed", floatVar(120, 20))
        .set("startSize", floatVar(16, 4))
        .set("endSize", floatVar(4, 0))
        .set("startColor", color4FVar({1, 1, 1, 1}))
        .set("endColor", color4FVar({1, 1, 1, 1}))
        .set("position", position(310, 20));
    show(builder, 60);

    // The candies sit at x = 5 + 30 = 35, so x = 30 is well inside them. The three heights are one
    // row apart.
    for (const int line : {270, 220, 170})
        EXPECT_EQ(230, color(30, line).r) << "a row's candy";
    EXPECT_EQ(white, color(100, 120)) << "below the rows";
    // The first candy is at (30, 25) on the page and the view at (220, 160), so its centre is at
    // (250, 185).
    EXPECT_EQ(230, color(250, 180).r) << "the page's first candy";
    EXPECT_EQ(white, color(330, 295)) << "cut off above the view";
    EXPECT_EQ((engine::Color3B{0, 160, 0}), color(50, 30));
    // At y = 60 the triangle is 55 above its base and reaches from x = 37.5 to 62.5 only.
    EXPECT_EQ(white, color(15, 60)) << "outside the triangle";
}

TEST_F(LoaderPictureTest, AMaterialWithItsParameters) {
    // The sprite gets its material through this function, so it has to be set before the scene is
    // read.
    engine::Sprite::setMaterialLoader([](const std::string& path) -> engine::Material* {
        return CustomMaterial::createWithFilename(path);
    });
    // The shaders pass on neither texture nor vertex colour. The drawn colour therefore depends on
    // the two uniforms alone.
    folder.write("plain.vert",
                 "attribute vec4 a_position; uniform mat4 u_projection;"
                 "void main() { gl_Position = u_projection * a_position; }");
    folder.write("glow.frag",
                 "precision mediump float; uniform float u_red; uniform float u_blue;"
                 "void main() { gl_FragColor = vec4(u_red, 0.0, u_blue, 1.0); }");
    // The file asks for pure blue. The scene below overrides only `u_red`, so magenta proves both
    // that the override arrives and that `u_blue` keeps the file's value.
    folder.write("glow.material",
                 "material glow { technique { pass {\n"
                 "shader {\n vertexShader = plain.vert\n fragmentShader = glow.frag\n }\n"
                 "uniforms {\n u_red = 0\n u_blue = 1\n } } } }");
    SceneBuilder builder;
    builder.root("CCSprite")
        .set("displayFrame", spriteFrame("panel.png"))
        .set("position", position(200, 150))
        .set("useMaterial", check(true))
        .set("materialBall", materialBall("glow.material", {{"u_red", 1}}));
    show(builder);
    EXPECT_EQ((engine::Color3B{255, 0, 255}), color(200, 150));
}

}  // namespace
}  // namespace lumora
