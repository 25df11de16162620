/*
 * Checks the fade from a pose on show into the next animation. `fadeTo` writes both animations to
 * a bake file, loads them through the shared manager, draws the first frame of "stand" and hands
 * that state to a new mix. The tests then ask the mix for colours, vertices and bone positions at
 * chosen frames, or expect it to refuse a pair whose parts differ.
 */
#include "lumora/bake/OrvMixAnimationBakeModel.h"

#include <gmock/gmock.h>

#include "engine/files/FileUtils.h"
#include "lumora/bake/OrvSpineBakeManage.h"
#include "tests/lumora/bake/SquareFigure.h"
#include "tests/tools/TestAssets.h"

using engine::Color4B;
using engine::Vec2;
using testing::ElementsAre;

namespace {

/// Fades between animations of one file, from the first frame of "stand".
class CrossFade : public testing::Test {
protected:
    // The manager is shared by the whole process, so it is dropped to keep its files from reaching
    // the next test.
    ~CrossFade() override { OrvSpineBakeManage::destoryInstance(); }

    bool fadeTo(const SquareAnimation& next, float seconds = 0.4f) {
        const SquareAnimation stand{.name = "stand",
                                    .frames = 3,
                                    .slots = {{"body", {10, 0, 0}, {{0, 0}}}},
                                    .bones = {{"hand", {{0, 0}, {4, 4}}}}};
        writeBakeFile(assets.path("figure.obk"), {stand, next});
        OrvSpineBakeManage* const manager = OrvSpineBakeManage::getInstance();
        // Some tests call this repeatedly with a new file of the same name. The manager would go
        // on using the animations it has already read if they were not released first.
        manager->releaseAimationFile("figure");
        manager->loadAnimationFile("figure", "", false);
        OrvAnimationBakeModel* const from = manager->getAnimateByName("figure", "stand");
        std::map<int, BKAE_FRAME_PLAY> shown;
        from->getSlotFromKey(0)->initBKAE_FRAME_PLAY(&shown[0]);
        from->getSlotFromKey(0)->getTriangles(1, &shown[0]);
        // The length of a fade follows from this rate: 0.4 seconds at 15 frames per second are 6
        // frames, and 0.5 seconds are 7.5, which become 8.
        manager->getAnimateByName("figure", next.name)->setCurrentFrameRate(15);
        mix = engine::adopt(new OrvMixAnimationBakeModel());
        // The vertices come from frame 1 of "stand", but the bones from frame 2, the first
        // argument: its hand at (4, 4), moved by (100, 0), starts the fade at (104, 4).
        return mix->setMixInfo(2, seconds, shown, manager->getAnimateByName("figure", next.name), from,
                               {100, 0});
    }

    TestAssets assets;
    engine::RefPtr<OrvMixAnimationBakeModel> mix;
};

SquareAnimation leap() {
    return {.name = "leap",
            .frames = 2,
            .slots = {{"body", {11, 0, 0}, {{60, 30}}}},
            .bones = {{"hand", {{8, 8}}}}};
}

TEST_F(CrossFade, BlendsVerticesColoursAndBones) {
    ASSERT_TRUE(fadeTo(leap()));
    EXPECT_EQ(mix->getTotalBakeFrame(), 6);
    EXPECT_THAT(mix->getMixBakeFrameArrAllKey(), ElementsAre(0));
    constexpr int lowerLeft = 2;
    const Color4B color = mix->getColor(0, 3);
    EXPECT_EQ(color, (Color4B{10, 0, 0, 255})) << "10.5 is truncated";
    const engine::Vertex* const vertices = mix->getTriangles(0, 3, color, {1, 0}).vertices;
    // Frame 3 of 6 is halfway: the corner has gone from (0, 0) to (30, 15), and the offset (1, 0)
    // passed to `getTriangles` is added.
    EXPECT_EQ(Vec2(vertices[lowerLeft].x, vertices[lowerLeft].y), Vec2(31, 15));
    EXPECT_EQ(vertices[lowerLeft].color, color);
    EXPECT_EQ(mix->getABakeModePoint("hand", 0), Vec2(104, 4));
    EXPECT_EQ(mix->getABakeModePoint("hand", 6), Vec2(8, 8));
    // A bone that neither animation has yields the origin.
    EXPECT_EQ(mix->getABakeModePoint("foot", 6), Vec2());
}

TEST_F(CrossFade, RoundsItsLengthUp) {
    ASSERT_TRUE(fadeTo(leap(), 0.5f));
    EXPECT_EQ(mix->getTotalBakeFrame(), 8);
    // Without any length it shows its end.
    ASSERT_TRUE(fadeTo(leap(), 0));
    // Frame 0 of 0 has no meaningful fraction, so the end is used: the left edge of "leap" at 60
    // plus the width of 10.
    EXPECT_EQ(mix->getTriangles(0, 0, {}).vertices[0].x, 70);
}

TEST_F(CrossFade, FadesASlotOutInItsColourIfTheNextAnimationBeginsWithoutIt) {
    SquareAnimation late = leap();
    late.slots[0].appearsLate = true;
    ASSERT_TRUE(fadeTo(late));
    // After 1.5 of 6 frames a quarter of the fade is over. The slot loses visibility while its
    // colour stays the 10 of "stand" and does not move to the 11 of "leap".
    EXPECT_EQ(mix->getVisibility(0, 1.5f), 0.75f);
    EXPECT_EQ(mix->getColor(0, 6), (Color4B{10, 0, 0, 255}));
}

TEST_F(CrossFade, RefusesAnimationsThatDoNotMatch) {
    SquareAnimation otherSlot = leap();
    otherSlot.slots[0].name = "tail";
    SquareAnimation moreSlots = leap();
    moreSlots.slots.push_back({"hat", {}, {{0, 0}}});
    SquareAnimation otherBone = leap();
    otherBone.bones = {{"foot", {}}};
    SquareAnimation nothing = leap();
    nothing.frames = 0;
    // In turn: another slot name, one slot more, another bone, and no frames at all.
    for (const SquareAnimation& next : {otherSlot, moreSlots, otherBone, nothing})
        EXPECT_FALSE(fadeTo(next));
    // Called for the file it leaves loaded, since `animationCanbeMix` looks the animations up by
    // name.
    fadeTo(otherSlot);
    EXPECT_FALSE(OrvMixAnimationBakeModel::animationCanbeMix("stand", "leap", "figure"));
    fadeTo(leap());
    EXPECT_TRUE(OrvMixAnimationBakeModel::animationCanbeMix("stand", "leap", "figure"));
    EXPECT_FALSE(OrvMixAnimationBakeModel::animationCanbeMix("stand", "fly", "figure"));
}

}  // namespace
