/*
 * Draws a streak behind a moving node and a beam between two points, then samples pixels along and
 * beside them. The streak test moves the node frame by frame, because the trail is built from the
 * positions it passes.
 */
#include "engine/sprite/MotionStreak.h"

#include "engine/sprite/BeamNode.h"
#include "engine/texture/Texture.h"
#include "tests/engine/PictureTest.h"
#include "tests/tools/TestAssets.h"

namespace engine {
namespace {

class MotionStreakTest : public PictureTest {
protected:
    MotionStreakTest() {
        folder.paint("streak.png", 8, 8, [](int, int) { return Color4B(); });
        openPicture(200, 100);
    }
    TestAssets folder;
};

TEST_F(MotionStreakTest, FollowsANodeOfAnotherLayerAndFades) {
    Node* root = Node::create();
    Node* layer = Node::create();
    layer->setPosition(10, 20);
    Node* rocket = Node::create();
    layer->addChild(rocket);
    root->addChild(layer);
    MotionStreak* streak = MotionStreak::create(0.5f, 1, 20, {255, 0, 0}, "streak.png");
    streak->followNode(rocket, {0, 5});
    root->addChild(streak);
    draw(root);
    for (int x = 0; x <= 150; x += 10) {
        rocket->setPosition(float(x), 25);
        drawFrames();
    }
    // The layer's offset and the follow offset are both added: 150 + 10 + 0 = 160 and 25 + 20 + 5
    // = 50.
    EXPECT_EQ(streak->getPosition(), Vec2(160, 50));
    EXPECT_GT(color(150, 50).r, 230);
    EXPECT_GT(color(150, 42).r, 230);
    // A stroke of 20 reaches 10 to each side of y = 50, so 42 is inside and 38 is outside.
    EXPECT_EQ(color(150, 38), Color3B::black);
    // The rocket passed this point 13 steps earlier, so the trail is dimmer here but not yet gone.
    EXPECT_LT(color(30, 50).r, 200);
    EXPECT_GT(color(30, 50).r, 50);

    // After the rocket is removed, its trail remains and fades out.
    layer->removeFromParent();
    drawFrames(15);
    EXPECT_GT(color(150, 50).r, 50);
    drawFrames(20);
    EXPECT_EQ(color(150, 50), Color3B::black);
}

TEST_F(MotionStreakTest, ABeamLinksTwoPoints) {
    BeamNode* beam = BeamNode::create();
    beam->setStart({20, 50});
    beam->setEnd({180, 50});
    draw(beam);
    EXPECT_GT(color(100, 50).r, 200);
    EXPECT_LT(color(100, 65).r, 100);
    EXPECT_EQ(color(10, 50), Color3B::black);

    // The beam now stands upright, so its old middle must be empty.
    beam->setEnd({20, 90});
    drawFrames();
    EXPECT_EQ(color(100, 50), Color3B::black);
    EXPECT_GT(color(20, 80).r, 200);
}

}  // namespace
}  // namespace engine
