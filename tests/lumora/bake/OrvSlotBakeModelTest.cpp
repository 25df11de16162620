/*
 * Checks a slot from both sides. For playing, a slot is filled by hand and `getTriangles` writes
 * the vertices of a frame into a buffer, blending positions where that is possible. For capturing,
 * frames are fed in one by one and `finishBake` leaves compact lists. Both rest on the same
 * scheme: frames count from 1, the first frame uses the first entry of each list, and a flag in a
 * later frame's change byte moves on to the next entry.
 */
#include "lumora/bake/OrvSlotBakeModel.h"

#include <gmock/gmock.h>

#include "engine/texture/Texture.h"

using engine::Color4B;
using engine::Tex2F;
using engine::Triangles;
using engine::Vec2;
using engine::Vertex;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr uint8_t changesPositions = OrvSlotBakeModel::changesPositions;
constexpr uint8_t changesUvs = OrvSlotBakeModel::changesUvs;
constexpr uint8_t skips = OrvSlotBakeModel::skipsFrame;

/// A slot with one vertex, whose lists a test extends.
class SlotPlaying : public testing::Test {
protected:
    // Gives each list but the positions its first entry, the one used by frame 1. The indices name
    // vertex 0 three times, which makes a complete triangle out of a single vertex.
    SlotPlaying() {
        slot.addUvArray({{0.1f, 0.2f}});
        slot.addIndicesArray({0, 0, 0});
        slot.addBlendFuncToArray(engine::BlendFunc::premultiplied);
        slot.addColorToArray({10, 20, 30});
        slot.addAlphaToArray(40);
    }

    /// Completes the slot and returns the place of its first vertex in `frame`.
    void finish(const std::vector<uint8_t>& changes) {
        for (const uint8_t change : changes)
            slot.addFrameChangeToArr(change);
        slot.initBakeFrameInfos();
        slot.initBKAE_FRAME_PLAY(&state);
        // `getTriangles` writes into this buffer, so it must have room for the largest mesh of the
        // slot. This is done after the test has added its position lists.
        buffer.resize(size_t(slot.getVertCount()));
    }
    Vec2 placeIn(int frame, float fraction = 0, Vec2 offset = {}) {
        // The state lives on between calls, so the outcome can depend on the frames drawn before.
        slot.getTriangles(frame, &state, offset, fraction, buffer, true, skin);
        EXPECT_EQ(state.triangles.vertices, buffer.data());
        return {buffer[0].x, buffer[0].y};
    }

    OrvSlotBakeModel slot{"slot", 0};
    OrvSkinInfo skin;
    BKAE_FRAME_PLAY state;
    std::vector<Vertex> buffer;
};

TEST_F(SlotPlaying, BlendsBetweenFramesThatMove) {
    slot.addPosArray({{0, 0}});
    slot.addPosArray({{8, -4}});
    slot.addPosArray({{16, -4}});
    slot.addUvArray({{0.7f, 0.8f}});
    finish({0, 0, changesPositions, changesPositions | changesUvs});
    // A fraction leads from the previous frame to this one: a quarter of the way from (0, 0) to
    // (8, -4) is (2, -1), and the offset adds 100.
    EXPECT_EQ(placeIn(3, 0.25f, {100, 0}), Vec2(102, -1));
    EXPECT_EQ(placeIn(4, 0.5f), Vec2(12, -4)) << "The eyes that open in a leap stay on the face.";
    // A fraction of 0 means no blending and gives the frame's own place, not that of the frame
    // before.
    EXPECT_EQ(placeIn(3), Vec2(8, -4));
    // Frame 2 does not move, so it stays where it is, even though frame 3 will move.
    EXPECT_EQ(placeIn(2, 0.5f), Vec2(0, 0));
    EXPECT_EQ(placeIn(1, 0.5f), Vec2(0, 0));
}

TEST_F(SlotPlaying, DoesNotBlendWithOtherMeshesOrFromHiddenFrames) {
    slot.addPosArray({{0, 0}});
    slot.addPosArray({{8, 8}, {9, 9}});
    slot.addPosArray({{20, 20}, {21, 21}});
    slot.addUvArray({{0.5f, 0.5f}, {0.6f, 0.6f}});
    finish({0, changesPositions | changesUvs, skips, changesPositions});
    EXPECT_EQ(slot.getVertCount(), 2);
    // Frame 1 has one vertex and frame 2 has two, so there are no pairs to blend and the new mesh
    // appears at once.
    EXPECT_EQ(placeIn(2, 0.5f), Vec2(8, 8));
    EXPECT_EQ(state.triangles.vertexCount, 2);
    // Frame 3 is hidden. Blending from the last visible place would give (14, 14), but the slot
    // reappears where it belongs.
    EXPECT_EQ(placeIn(4, 0.5f), Vec2(20, 20));
}

TEST_F(SlotPlaying, WritesColoursAndTexCoordsOnlyWhenTheyChange) {
    slot.addPosArray({{0, 0}});
    slot.addUvArray({{0.7f, 0.8f}});
    finish({0, 0, changesUvs});
    placeIn(1);
    EXPECT_EQ(buffer[0].color, (Color4B{10, 20, 30, 40}));
    EXPECT_EQ(buffer[0].texCoord.u, 0.1f);
    EXPECT_EQ(state.triangles.indexCount, 3);

    // A colour that the slot never has serves as a marker: it survives frame 2, which proves that
    // the frame does not write colours again.
    buffer[0].color = {1, 2, 3, 4};
    placeIn(2);
    EXPECT_EQ(buffer[0].color, (Color4B{1, 2, 3, 4}));
    placeIn(3);
    EXPECT_EQ(buffer[0].texCoord.u, 0.7f);
    // A loop goes back to the first frame, without a reset.
    placeIn(1);
    EXPECT_EQ(buffer[0].texCoord.u, 0.1f);

    // Clearing `uvDone` requests the values afresh, so the slot's own colour is in the buffer
    // afterwards.
    state.uvDone = false;
    placeIn(1);
    EXPECT_EQ(buffer[0].color, (Color4B{10, 20, 30, 40}));
}

TEST_F(SlotPlaying, AReplacementPictureHasItsOwnTexCoords) {
    slot.addPosArray({{0, 0}});
    finish({0});
    skin = {.uvMin = {0.5f, 0.5f}, .uvMax = {0.6f, 0.6f}, .frameName = "hat.png"};
    skin.regionSize = {64, 64};
    skin.textureSize = {256, 256};
    placeIn(1);
    // The picture covers 64 of 256 pixels, a quarter of the texture, so 0.1 becomes 0.5 + 0.1 *
    // 0.25 = 0.525. Scaling by the distance from `uvMin` to `uvMax` would give 0.51.
    EXPECT_FLOAT_EQ(buffer[0].texCoord.u, 0.525f);
}

TEST_F(SlotPlaying, CountsHiddenFramesUpToTheLastFrame) {
    slot.addPosArray({{0, 0}});
    finish({0, skips, skips});
    // Asking for frame 3 twice must not count it twice, and frame 4, beyond the end, adds nothing.
    for (const auto& [frame, count] : {std::pair(0, 0), {1, 0}, {2, 1}, {3, 2}, {3, 2}, {4, 2}}) {
        slot.setFrameSkip(frame, &state);
        EXPECT_EQ(state.skipCount, count) << frame;
    }
}

// Coordinates as a slot lists them, and what the first of them should become.
struct UvCase {
    std::vector<Tex2F> given;
    Tex2F first;
};

TEST(calUV, PutsThePictureOntoTheSlot) {
    const OrvSkinInfo skin{{0.5f, 0.5f}, {0.75f, 0.75f}, {64, 64}, {256, 256}, "picture"};
    // The picture spans 0.5 to 0.75 of the texture. Half of it is 0.5 + 0.5 * 0.25 = 0.625, and 32
    // pixels are 0.5 + 32 / 256, again 0.625. The last three cases have five or three vertices,
    // which no rectangle has.
    const UvCase cases[] = {
        {{{0, 0}, {0, 0}, {0, 0}, {0, 0}}, {0.75f, 0.75f}},                    // a rectangle has its corners
        {{{1, 0.5f}, {0, 0}, {0, 1}, {0.2f, 0.2f}, {1, 1}}, {0.75f, 0.625f}},  // from 0 to 1
        {{{32, 16}, {0, 0}, {64, 64}, {8, 8}, {2, 2}}, {0.625f, 0.5625f}},     // in pixels
        {{{0.6f, 0.7f}, {0.5f, 0.5f}, {0.7f, 0.7f}}, {0.6f, 0.7f}},            // in the picture already
    };
    for (const UvCase& uvs : cases) {
        // The second list is there to be dropped: the result has one list, made from the first.
        const std::vector<OrvSlotBakeModel::TexCoords> lists = calUV({uvs.given, {{9, 9}}}, skin);
        ASSERT_EQ(lists.size(), 1u);
        EXPECT_FLOAT_EQ(lists[0][0].u, uvs.first.u);
        EXPECT_FLOAT_EQ(lists[0][0].v, uvs.first.v);
        EXPECT_EQ(lists[0].size(), uvs.given.size());
    }
    // Without any list there is still one in the result, an empty one, so its first element
    // exists.
    EXPECT_THAT(calUV({}, skin), ElementsAre(IsEmpty()));
}

// ---- Capturing

/// Records frames of a slot that shows a triangle.
class SlotCapture : public testing::Test {
protected:
    /// Records a frame that shows the triangle with its first corner at (x, y).
    void show(float x, float y, uint8_t alpha = 255, const std::string& attachment = "hat", float u = 0) {
        const Color4B color{9, 9, 9, alpha};
        const Vertex vertices[] = {{x, y, 0, color, {u, 0}}, {5, 5, 0, color, {}}, {40, 6, 0, color, {}}};
        slot.startBakeOneFrame();
        slot.bakeFrameInfo(attachment, "hats", texture.get(), engine::BlendFunc::additive,
                           {vertices, indices, 3, 3});
    }
    void hide() {
        slot.startBakeOneFrame();
        slot.bakeFrameSkip();
    }

    static constexpr uint16_t indices[] = {0, 1, 2};
    const engine::RefPtr<engine::Texture> texture = engine::adopt(new engine::Texture());
    OrvSlotBakeModel slot{"slot", 0};
};

// Coordinates lose their fraction before they are compared, so the first two frames are both at
// (10, -3) and the second stores nothing. The fourth frame has other texture coordinates but the
// same attachment, and they are not stored; the fifth changes the attachment, and they are.
TEST_F(SlotCapture, StoresOnlyWhatChanges) {
    show(10.9f, -3.7f);
    show(10.2f, -3.1f);
    show(11, 0, 128);
    show(11, 0, 255, "hat", 0.5f);
    show(11, 0, 255, "cap", 0.5f);
    slot.finishBake();

    constexpr uint8_t changesAlpha = OrvSlotBakeModel::changesAlpha;
    EXPECT_THAT(slot.getFrameChangeArr(),
                ElementsAre(0, 0, changesPositions | changesAlpha, changesAlpha, changesUvs));
    ASSERT_EQ(slot.getPosArray().size(), 2u);
    EXPECT_EQ(slot.getPosArray()[0][0], (BAKE_POS_INT{10, -3}));
    // The list follows the changes in order, so 255 is stored again when it returns.
    EXPECT_THAT(slot.getAlphaArray(), ElementsAre(255, 128, 255));
    EXPECT_THAT(slot.getTextureArray(), ElementsAre(texture));
    // The smallest x of the vertices is 5.
    EXPECT_EQ(slot.getMinXPos(), 0) << "the extent includes the origin";
    EXPECT_EQ(slot.getMaxXPos(), 40);
    EXPECT_EQ(slot.getMinYPos(), -3);
}

TEST_F(SlotCapture, AppearsLate) {
    hide();
    hide();
    show(1, 1);
    hide();
    slot.finishBake();
    // The first visible frame has no flags although it is the third, because it uses the first
    // entry of each list.
    EXPECT_THAT(slot.getFrameChangeArr(), ElementsAre(skips, skips, 0, skips));
    EXPECT_TRUE(slot.slotShoudBeDrawSlot());
}

TEST_F(SlotCapture, IsNotDrawnIfItNeverShowedAnything) {
    hide();
    slot.finishBake();
    EXPECT_FALSE(slot.slotShoudBeDrawSlot());
}

}  // namespace
