/*
 * Sends a shock wave across the pieces of a small board and checks that it brightens them in
 * passing and gives their sprites back afterwards. A sprite counts as part of the wave while it
 * has a program state and a scheduled update, which must come and go together. The wave belongs to
 * the scene, and the tests hold it weakly to see when it is gone.
 */
#include "Classes/effects/visual/shaders/EffectFactory.h"
#include "Classes/effects/visual/shaders/EffectShockWaveGlobal.h"
#include "engine/sprite/Sprite.h"
#include "tests/Classes/board/BoardTest.h"
#include "tests/tools/Picture.h"

namespace {

using engine::Node;
using engine::Sprite;

class GlobalShockWaveTest : public BoardTest {
protected:
    GlobalShockWaveTest() { start("refill: none; b y / r r"); }

    /// Starts one wave from the upper left piece that lasts half a second.
    engine::WeakPtr<EffectShockWaveGlobal> sendWave() {
        // A reach of 200 at 400 points per second gives the half second.
        auto* const wave = EffectFactory::creatShockWaveGlobal(nullptr, level.getWorldPoint({0, 0}), 200, 400,
                                                               1, false, {0, 1, 80});
        stage.scene()->addChild(wave);
        return wave;
    }
    static Sprite* addSpriteTo(Node* parent) {
        Sprite* const sprite = Sprite::create();
        parent->addChild(sprite);
        return sprite;
    }
    static bool isInWave(const Node* node) {
        EXPECT_EQ(node->isScheduled("update_globalwave"), node->getGLProgramState() != nullptr);
        return node->getGLProgramState() != nullptr;
    }
};

TEST_F(GlobalShockWaveTest, LightsThePiecesUpAsItPassesAndLeavesTheScene) {
    Picture picture(stage);
    const engine::Vec2 red = level.getWorldPoint({1, 1});
    const auto greenAfter = [&](int frames) {
        stage.step(frames - 1);
        picture.take();
        // Green is read on a red piece, which has little of its own, so the light of the wave
        // stands out.
        return picture.color(static_cast<int>(red.x), static_cast<int>(red.y)).g;
    };
    const int plain = greenAfter(1);
    const auto wave = sendWave();
    EXPECT_EQ(greenAfter(2), plain);
    // The travel time is distance / 400 seconds, times 60 for frames. Two frames after the start
    // the wave has covered only about 13 points, so the colour was still plain.
    EXPECT_GT(greenAfter(static_cast<int>(red.distance(level.getWorldPoint({0, 0})) / 400 * 60) - 1),
              plain + 30);
    stage.step(30);
    EXPECT_FALSE(wave);
}

TEST_F(GlobalShockWaveTest, HoweverItEndsItLetsGoOfThePiecesSprites) {
    const Sprite* const sprite = addSpriteTo(at(0, 0));
    // This sprite hangs two levels below its piece; the wave takes only the sprites directly under
    // a piece.
    const Sprite* const grandchild = addSpriteTo(addSpriteTo(at(1, 0)));

    sendWave();
    EXPECT_TRUE(isInWave(sprite));
    EXPECT_FALSE(isInWave(grandchild));
    wait(0.6f);
    EXPECT_FALSE(isInWave(sprite));

    sendWave()->stopShockWave();
    EXPECT_FALSE(isInWave(sprite));

    const auto removed = sendWave();
    tap(0, 1);
    // The wave is still running after 0.4 of its 0.5 seconds, so it is removed in mid-course,
    // after a tap on the board.
    wait(0.4f);
    removed->removeFromParent();
    EXPECT_FALSE(isInWave(sprite));
}

}  // namespace
