/*
 * Bakes a skeleton into a bake file with its picture, then plays the bake next to the live
 * skeleton and checks that pixels, frame, bone movement and events agree. The fixture's
 * constructor bakes and places both figures; play() must come before advance(), which gives both
 * the same time step. picture() then draws one figure at a time in the same place, so that two
 * pictures compare pixel by pixel. The event test goes without play(), because there the baked
 * node has to move by itself.
 */
#include <gmock/gmock.h>

#include <algorithm>

#include "engine/files/FileUtils.h"
#include "engine/texture/TextureCache.h"
#include "lumora/bake/OrvBakeNode.h"
#include "lumora/bake/OrvSpineBakeManage.h"
#include "lumora/tools/SkeletonBaker.h"
#include "skeleton/SkeletonNode.h"
#include "tests/engine/PictureTest.h"
#include "tests/tools/TestAssets.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {

constexpr int side = 240;
// Converts seconds to baked frames: 0.2 s are 3 frames.
constexpr float framesPerSecond = 15;
using Pixels = std::vector<engine::Color3B>;

/// Counts the pixels of `a` whose colour lies outside of what `b` shows there and in the adjacent pixels.
/// Baked positions are whole numbers, so an edge may be off by up to one pixel.
int countStrangers(const Pixels& a, const Pixels& b) {
    // Applies to each channel: neighbours with red from 100 to 120 accept 88 to 132.
    constexpr int tolerance = 12;
    const auto isWithin = [](uint8_t value, std::pair<int, int> range) {
        return value >= range.first - tolerance && value <= range.second + tolerance;
    };
    int strangers = 0;
    // The outermost pixels are left out, so that the 3 x 3 block around a pixel stays inside the
    // picture.
    for (int y = 1; y < side - 1; ++y) {
        for (int x = 1; x < side - 1; ++x) {
            // The ranges start inverted, so the first neighbour sets both ends.
            std::pair<int, int> red(255, 0), green = red, blue = red;
            for (int i = 0; i < 9; ++i) {
                // Walks the block row by row: i = 5 gives row offset 0 and column offset 1, the
                // pixel to the right.
                const engine::Color3B color = b[(y + i / 3 - 1) * side + x + i % 3 - 1];
                red = {std::min<int>(red.first, color.r), std::max<int>(red.second, color.r)};
                green = {std::min<int>(green.first, color.g), std::max<int>(green.second, color.g)};
                blue = {std::min<int>(blue.first, color.b), std::max<int>(blue.second, color.b)};
            }
            const engine::Color3B color = a[y * side + x];
            // Adds 0 or 1, so a pixel counts once even if several channels are off.
            strangers += !isWithin(color.r, red) || !isWithin(color.g, green) || !isWithin(color.b, blue);
        }
    }
    return strangers;
}

/// The jelly figure of the sample content, alive and baked in the same place.
class BakedFigureTest : public engine::PictureTest {
protected:
    BakedFigureTest() {
        openPicture(side, side);
        engine::FileUtils::getInstance()->addSearchPath(BRISVALE_CONTENT_FOLDER);
        live = skeleton::SkeletonNode::createWithBinaryFile("jelly.skel", "jelly.atlas");
        lumora::bakeSkeleton(live->getSkeletonData(), {.skin = "party", .attachBones = {"crown"}}, "jelly",
                             assets.path());
        // Has to be the skin that was baked above, or the pictures would differ.
        live->setSkin("party");
        baked = OrvBakeNode::create();
        baked->setBakeDataFile("jelly.obk");
        baked->setTexture(director->getTextureCache()->addImage("jelly.png"));
        for (engine::Node* const node :
             {static_cast<engine::Node*>(live.get()), static_cast<engine::Node*>(baked.get())}) {
            node->setPosition(side / 2, 20);
            scene->addChild(node);
        }
        // From here on only explicit update() calls move the live figure.
        live->unscheduleUpdate();
    }
    ~BakedFigureTest() override { OrvSpineBakeManage::destoryInstance(); }

    /// Starts an animation of both figures, which then only move in advance().
    void play(const std::string& animation, bool loop) {
        live->setAnimation(0, animation, loop);
        // Applies the first pose without moving time, so that a picture or bone position taken
        // before advance() belongs to this animation.
        live->update(0);
        baked->playAnimation(animation, loop, 1);
        baked->stopAutoDraw();
    }
    void advance(float dt) {
        live->update(dt);
        baked->update(dt);
    }

    // Returns the position in the skeleton's own space, without the node's position. The skeleton
    // must have a bone of that name, as its place in the list serves as the index.
    engine::Vec2 placeOfCrown() const {
        const std::vector<skeleton::Bone>& bones = live->getSkeletonData()->bones;
        const auto crown =
            std::find_if(bones.begin(), bones.end(), [](const auto& bone) { return bone.name == "crown"; });
        return live->getSkeleton().getBoneMatrix(uint16_t(crown - bones.begin())).origin;
    }

    // Leaves the other figure hidden. Pixels are stored row by row: with a side of 240, index 500
    // is x = 20, y = 2.
    Pixels picture(const engine::Node* node) {
        live->setVisible(node == live.get());
        baked->setVisible(node == baked.get());
        drawFrames();
        Pixels pixels;
        for (int i = 0; i < side * side; ++i)
            pixels.push_back(color(i % side, i / side));
        return pixels;
    }

    TestAssets assets;
    engine::RefPtr<skeleton::SkeletonNode> live;
    engine::RefPtr<OrvBakeNode> baked;
};

TEST_F(BakedFigureTest, LooksLikeTheLiveSkeleton) {
    EXPECT_THAT(baked->getAnimations(), UnorderedElementsAre("idle", "wave", "jump"));
    for (const std::string& animation : baked->getAnimations()) {
        // Without looping, so that the animation finishes and ends the loop below.
        play(animation, false);
        while (!baked->IscurrentAnimationFinished()) {
            const Pixels expected = picture(live.get());
            const Pixels shown = picture(baked.get());
            // Compares both ways: one finds what the bake lacks, the other what it adds.
            EXPECT_LE(countStrangers(expected, shown), 10) << animation << baked->getRealCurrentBakeFrame();
            EXPECT_LE(countStrangers(shown, expected), 10) << animation << baked->getRealCurrentBakeFrame();
            advance(3 / framesPerSecond);
        }
    }
}

TEST_F(BakedFigureTest, LoopsAndMovesItsBonesInTimeWithTheLiveSkeleton) {
    for (const std::string animation : {"idle", "wave", "jump"}) {
        play(animation, true);
        const engine::Vec2 start = placeOfCrown();
        for (int frame = 0; frame < 250; ++frame)
            advance(1.0f / 64);
        // Baked frames count from 1 and have fractions: a track time of 0.5 s is frame 8.5.
        EXPECT_NEAR(baked->getRealCurrentBakeFrame(), 1 + live->getState().getTrackTime(0) * framesPerSecond,
                    0.01f);
        // The baked offset is compared with the movement since the animation's start, not with a
        // position.
        const engine::Vec2 moved = placeOfCrown() - start;
        EXPECT_LT(baked->getFatherBoneOffset("crown").distance(moved), 1) << animation;
    }
}

TEST_F(BakedFigureTest, TellsTheEventsOfTheSkeleton) {
    std::vector<std::string> events;
    baked->setEventCallBack([&](const std::string& event) { events.push_back(event); });
    baked->playAnimation("wave", true, 1);
    step(15);
    // The event must wait for its time in the animation, then come exactly once within the next 8
    // steps.
    EXPECT_THAT(events, IsEmpty());
    step(8);
    EXPECT_THAT(events, ElementsAre("hello"));
}

}  // namespace
