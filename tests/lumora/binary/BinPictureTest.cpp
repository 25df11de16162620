/*
 * Renders one scene from file to pixels and compares single points with computed blends. The
 * fixture paints the images and saves two binary files; the ad refers to the icon's file, so both
 * have to exist before the test reads the ad. The ad starts its `open` timeline by itself, and the
 * test moves time on in two steps of half a second with a picture after each.
 */
#include "tests/lumora/binary/BinSceneTest.h"
#include "tests/tools/Picture.h"

namespace lumora {
namespace {

using namespace values;

/// Shows a house ad as a picture: a panel with an embedded icon, a title and a button, above sparks. The
/// panel with all that it contains fades in within a second.
class BinPictureTest : public BinSceneTest {
protected:
    BinPictureTest() {
        // This global switch makes nodes pass their opacity on to their children, which the fade
        // of the icon within the panel relies on. The destructor turns it off again for the tests
        // that follow.
        EngineConfig::setOpacityCCBEnable(true);
        folder.paint("panel.png", 60, 60, [](int x, int y) {
            // The distance to the nearest side decides: on a middle row, pixels 0 to 7 and 52 to
            // 59 are border and the rest is white.
            const bool isEdge = std::min({x, y, 59 - x, 59 - y}) < 8;
            return isEdge ? engine::Color4B{90, 40, 120, 255} : engine::white;
        });
        folder.paint("icon.png", 80, 80, engine::quarters(80, 80));
        folder.paint("spark.png", 8, 8, [](int, int) { return engine::white; });
        saveIcon();
        saveAd();
    }
    ~BinPictureTest() override { EngineConfig::setOpacityCCBEnable(false); }

    void saveIcon() {
        SceneBuilder icon;
        icon.root("CCNode")
            .set("contentSize", size(80, 80))
            .child("CCSprite")
            .set("displayFrame", spriteFrame("icon.png"));
        save("app_adIcon.ccbi", icon);
    }

    void saveAd() {
        SceneBuilder ad;
        const SceneSequence open = ad.sequence("open", 1);
        ad.autoPlay(open);
        // The opaque black ground adds nothing to a blend, so a half transparent colour simply
        // shows at half its value.
        const SceneNode root = ad.root("CCLayerColor")
                                   .set("contentSize", size(100, 100, SizeUnit::Percent, SizeUnit::Percent))
                                   .set("color", color3(0, 0, 0))
                                   .set("opacity", byte(255));
        // As the first child, the sparks are drawn beneath the panel. At 200 a second, the 40
        // allowed are used up after 0.2 seconds, well within their life of 2 seconds.
        root.child("CCParticleSystemQuad")
            .set("position", position(160, 60))
            .set("totalParticles", integer(40))
            .set("emissionRate", floatValue(200))
            .set("duration", floatValue(-1))
            .set("life", floatVar(2, 0))
            .set("speed", floatVar(60, 20))
            .set("angle", floatVar(90, 60))
            .set("startSize", floatVar(8, 0))
            .set("endSize", floatVar(8, 0))
            .set("startColor", color4FVar({1, 0.8f, 0, 1}))
            .set("endColor", color4FVar({1, 0, 0, 1}))
            .set("texture", texture("spark.png"));
        // The panel covers x 40 to 280 and y 140 to 440 of the stage, and its children are placed
        // from its lower left corner.
        const SceneNode panel = root.child("CCScale9Sprite")
                                    .set("spriteFrame", spriteFrame("panel.png"))
                                    .set("preferedSize", size(240, 300))
                                    .set("position", position(40, 140))
                                    .animate(open, "opacity", {{0, byte(0)}, {1, byte(255)}});
        // 50% of 240 and 70% of 300 put the icon's centre at (120, 210) in the panel, which is
        // (160, 350) on the stage.
        panel.child("CCBFile")
            .set("orvFile", orvFile("app_adIcon.ccbi"))
            .set("position", position(50, 70, PositionReferenceCorner::BottomLeft, PositionUnit::Percent,
                                      PositionUnit::Percent));
        panel.child("CCLabelTTF")
            .set("fontName", fontTTF("/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf"))
            .set("fontSize", floatScale(24))
            .set("string", text("Play now"))
            .set("color", color3(90, 40, 120))
            .set("position", position(120, 130));
        panel.child("EXControlButton")
            .set("preferedSize", size(160, 50))
            .set("position", position(120, 60))
            .child("CCLayerColor")
            .set("contentSize", size(160, 50))
            .set("color", color3(0, 160, 80))
            .set("opacity", byte(255));
        save("OrvInterstitialAd.ccbi", ad);
    }
};

TEST_F(BinPictureTest, AHouseAdFadesIn) {
    Picture picture(stage, 320, 480);
    engine::Node* const ad = readBinary("OrvInterstitialAd.ccbi");
    ASSERT_TRUE(ad);
    scene->addChild(ad);
    step(1, 0.5f);
    picture.take();
    // This point lies in the white part of the panel, and half of 255 is 128. At the icon, half of
    // red's green value 0 plus half of that 128 makes 64.
    EXPECT_NEAR(128, picture.color(60, 400).r, 6);
    // The icon's red quarter fades with the panel that it lies in, which shines through.
    EXPECT_NEAR(64, picture.color(140, 370).g, 6);

    step(1, 0.5f);
    picture.take(2);
    EXPECT_EQ((engine::Color3B{255, 255, 255}), picture.color(60, 400));
    EXPECT_EQ((engine::Color3B{255, 0, 0}), picture.color(140, 370));
    // The button's centre is at (160, 200), so its green layer covers x 80 to 240 and y 175 to
    // 225.
    EXPECT_EQ((engine::Color3B{0, 160, 80}), picture.color(100, 185));
    // The scene belongs to the fixture and outlives the local `picture`, so the ad leaves it while
    // the picture still exists.
    ad->removeFromParentAndCleanup(true);
}

}  // namespace
}  // namespace lumora
