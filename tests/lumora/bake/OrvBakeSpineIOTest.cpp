/*
 * Checks how animation models become a bake file and what the reader accepts in return. Models go
 * through `io` into a temporary folder; `recordOf` cuts the single record out of the file again
 * and parses it, so a test can alter the record before `read` turns it back into a model. Most
 * cases start from `twoSquares`, whose record is valid, and change one thing in it. Thus a
 * refusal, or a different value in the model, can be traced to that one change.
 */
#include "lumora/bake/OrvBakeSpineIO.h"

#include <gmock/gmock.h>

#include <functional>
#include <limits>

#include "lumora/proto/OrvSpineBakeProto.pb.h"
#include "tests/lumora/bake/SquareFigure.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/TemporaryFolder.h"

using engine::RefPtr;
using testing::ElementsAre;

namespace {

namespace proto = OrvSpineBakeProto;

const OrvBakeSpineIO& io = *OrvBakeSpineIO::getInstance();

/// Writes bake files and reads their records.
class BakeFiles : public testing::Test {
protected:
    // The file has the same name each time, so when `io.write` succeeds without writing, this
    // returns the content of the previous call.
    std::string write(const OrvBakeSpineIO::Animations& animations) {
        EXPECT_TRUE(io.write(folder.path("figure.obk"), animations));
        return folder.read("figure.obk");
    }
    proto::OrvAnimationBakeModel recordOf(const RefPtr<OrvAnimationBakeModel>& model) {
        const std::string file = write({{"a", model}});
        // The last eight bytes are two little-endian numbers, the first being the place where the
        // records end. With one animation its record begins at 0, so that place is also its size.
        // Two bytes of the number are read, which is enough for records below 65536 bytes.
        const size_t size = uint8_t(file[file.size() - 8]) + 256u * uint8_t(file[file.size() - 7]);
        proto::OrvAnimationBakeModel record;
        EXPECT_TRUE(record.ParseFromString(file.substr(0, size)));
        return record;
    }
    /// Returns null if the record is refused.
    static RefPtr<OrvAnimationBakeModel> read(const proto::OrvAnimationBakeModel& record) {
        const auto model = engine::adopt(new OrvAnimationBakeModel());
        return io.readAnimationBakeModel(record, model.get()) ? model : nullptr;
    }

    TemporaryFolder folder;
    LogCapture log;
};

TEST_F(BakeFiles, HaveTheRecordsThenTheIndexAndItsPlace) {
    const auto model = engine::adopt(new OrvAnimationBakeModel("", "a"));
    model->setTotalBakeFrame(1);
    constexpr char expected[] =
        "\x12\x01\x61\x2A\x00\x38\x01\x62\x00\x6A\x00\x72\x00\x7A\x00\x80\x01\x1E"  // the record
        "\x0A\x07\x0A\x01\x61\x12\x02\x10\x12"                                      // the index
        "\x12\x00\x00\x00\x09\x00\x00\x00";
    // The length is passed explicitly because the bytes contain zeros, at which a plain C string
    // would end; the 1 taken off is the literal's own terminator. 18 bytes of record, 9 of index
    // and 8 at the end make 35, the size that is still found after the write without animations.
    EXPECT_EQ(write({{"a", model}}), std::string(expected, sizeof expected - 1));
    // A model with nothing but a name and a length can be read, although it has no draw order.
    // Once there are slots, the same lack is a reason for refusal, as the damages below show.
    EXPECT_TRUE(read(recordOf(model)));

    // Without animations nothing is written.
    EXPECT_EQ(write({}).size(), 35u);
    // The writer does not create a folder that is missing; it returns false.
    EXPECT_FALSE(io.write(folder.path("missing/figure.obk"), {{"a", model}}));
}

// Fills the optional parts too, so that a part lost on the way shows up in a comparison. The
// second draw order swaps the two slots, and the coordinates include negative and large values.
SquareAnimation twoSquares() {
    return {.name = "walk",
            .frames = 4,
            .slots = {{"body", {1, 2, 3}, {{-3, 7}, {30000, -30000}}}, {"hat", {}, {{0, 0}}}},
            .drawOrders = {{0, 1}, {1, 0}},
            .drawOrderChanges = {{0, 0}, {2, 1}},
            .events = {{3, {"step", "sound"}}},
            .bones = {{"hand", {{1.5f, -2}}}},
            .lastDrawOverTime = 0.5f};
}

TEST_F(BakeFiles, KeepWhatPlayingNeeds) {
    const RefPtr<OrvAnimationBakeModel> written = baked(twoSquares());
    const RefPtr<OrvAnimationBakeModel> model = read(recordOf(written));
    ASSERT_TRUE(model);
    EXPECT_EQ(model->getAimationName(), "walk");
    EXPECT_EQ(model->getTotalBakeFrame(), 4);
    // `twoSquares` states no frame rate, so 30 is a default that has to survive the file.
    EXPECT_EQ(model->getCurrentFrameRate(), 30);
    EXPECT_EQ(model->getLastDrawOverTime(), 0.5f);
    EXPECT_EQ(model->getDrawOrderArr(), written->getDrawOrderArr());
    EXPECT_EQ(model->getDrawOrderArrIndex(), written->getDrawOrderArrIndex());
    EXPECT_EQ(model->getEventArr(), written->getEventArr());
    EXPECT_EQ(model->getBoneAttachs(), written->getBoneAttachs());
    ASSERT_EQ(model->getSlotCount(), 2);
    const OrvSlotBakeModel& slot = *model->getSlotFromKey(0);
    const OrvSlotBakeModel& writtenSlot = *written->getSlotFromKey(0);
    EXPECT_EQ(slot.getSlotName(), "body");
    EXPECT_EQ(slot.getPosArray(), writtenSlot.getPosArray());
    EXPECT_EQ(slot.getIndicesArray(), writtenSlot.getIndicesArray());
    EXPECT_EQ(slot.getFrameChangeArr(), writtenSlot.getFrameChangeArr());
    EXPECT_EQ(slot.getColorArray(), writtenSlot.getColorArray());
    EXPECT_EQ(slot.getAlphaArray(), writtenSlot.getAlphaArray());
    EXPECT_EQ(slot.getBlendFuncArray(), writtenSlot.getBlendFuncArray());
    EXPECT_EQ(slot.getUvArray()[0][0].u, 1);
}

// The record holds floats and the model integers. -2.9 becomes -2, where rounding down would give
// -3. Converting NaN to an integer is undefined in C++, so the reader has to treat it separately,
// and it becomes 0.
TEST_F(BakeFiles, RoundCoordinatesTowardsZero) {
    proto::OrvAnimationBakeModel record = recordOf(baked(twoSquares()));
    proto::Vec2* const point =
        (*record.mutable_slotarr())[0].mutable_posarray()->mutable_bakeposarr(0)->mutable_posarr(0);
    point->set_x(-2.9f);
    point->set_y(std::numeric_limits<float>::quiet_NaN());
    EXPECT_EQ(read(record)->getSlotFromKey(0)->getPosArray()[0][0], (BAKE_POS_INT{-2, 0}));
}

TEST_F(BakeFiles, MayHoldASlotThatShowsNothing) {
    proto::OrvAnimationBakeModel record = recordOf(baked(twoSquares()));
    // The frame changes are kept because a slot needs an entry for each of the four frames even if
    // it has nothing to draw. The slot index stays at its default 0, which matches the key 0.
    proto::OrvSlotBakeModel empty;
    *empty.mutable_framechangearr() = record.slotarr().at(0).framechangearr();
    (*record.mutable_slotarr())[0] = empty;
    const RefPtr<OrvAnimationBakeModel> model = read(record);
    ASSERT_TRUE(model);
    EXPECT_FALSE(model->getSlotFromKey(0)->slotShoudBeDrawSlot());
    EXPECT_TRUE(model->getSlotFromKey(1)->slotShoudBeDrawSlot());
}

TEST_F(BakeFiles, MayHaveTexCoordsForSomeVerticesOnly) {
    proto::OrvAnimationBakeModel record = recordOf(baked(twoSquares()));
    (*record.mutable_slotarr())[0].mutable_uvarray()->mutable_texarr(0)->mutable_uvarr()->RemoveLast();
    // Three pairs of coordinates are left for four vertices. The mesh keeps all four, and the last
    // one gets 0 instead of a value from behind the end of the list.
    const RefPtr<OrvAnimationBakeModel> model = read(record);
    ASSERT_TRUE(model);
    BKAE_FRAME_PLAY state;
    model->getSlotFromKey(0)->getTriangles(1, &state);
    EXPECT_EQ(state.triangles.vertexCount, 4);
    EXPECT_EQ(state.triangles.vertices[0].texCoord.u, 1);
    EXPECT_EQ(state.triangles.vertices[3].texCoord.u, 0);
}

// One way to spoil a record: `what` is printed if the reader accepts it nevertheless, and `apply`
// receives the record together with its slot 0.
struct Damage {
    const char* what;
    std::function<void(proto::OrvAnimationBakeModel&, proto::OrvSlotBakeModel&)> apply;
};

TEST_F(BakeFiles, AreReadOnlyIfEveryFrameCanBeDrawn) {
    using Animation = proto::OrvAnimationBakeModel;
    using Slot = proto::OrvSlotBakeModel;
    // Each entry breaks one relation between parts of the record. Five frames do not fit four
    // frame changes, draw order 2 does not exist when there are orders 0 and 1, and vertex 4 does
    // not exist in a mesh with vertices 0 to 3. One index more leaves a number that three does not
    // divide. A flag set for the fourth frame calls for a list entry that the slot does not have.
    const Damage damages[] = {
        {"negative length", [](Animation& a, Slot&) { a.set_totalbakeframe(-1); }},
        {"wrong slot index", [](Animation&, Slot& s) { s.set_slotindex(5); }},
        {"negative slot index",
         [](Animation& a, Slot& s) {
             // The slot is also stored under the key -1, where key and index agree, so comparing
             // the two does not suffice to refuse that entry.
             s.set_slotindex(-1);
             (*a.mutable_slotarr())[-1] = s;
         }},
        {"short draw order",
         [](Animation& a, Slot&) { a.mutable_draworderarr()->mutable_drawordersarr(1)->clear_draworder(); }},
        {"repeated slot",
         [](Animation& a, Slot&) {
             // Turns the order {1, 0} into {0, 0}: its length is still right, but slot 0 comes
             // twice and slot 1 is missing.
             a.mutable_draworderarr()->mutable_drawordersarr(1)->set_draworder(0, 0);
         }},
        {"no draw order", [](Animation& a, Slot&) { a.clear_draworderarr(); }},
        {"no draw-order change", [](Animation& a, Slot&) { a.clear_draworderarrindex(); }},
        {"missing draw order",
         [](Animation& a, Slot&) { a.mutable_draworderarrindex(1)->set_draworderindex(2); }},
        {"short frame table", [](Animation& a, Slot&) { a.set_totalbakeframe(5); }},
        {"missing positions", [](Animation&, Slot& s) { s.set_framechangearr(3, 0x80); }},
        {"missing colour", [](Animation&, Slot& s) { s.clear_colorarr(); }},
        {"missing alpha", [](Animation&, Slot& s) { s.clear_alphaarray(); }},
        {"missing blend function", [](Animation&, Slot& s) { s.set_framechangearr(3, 0x04); }},
        {"missing texture coordinates", [](Animation&, Slot& s) { s.clear_uvarray(); }},
        {"missing vertex",
         [](Animation&, Slot& s) { s.mutable_indicesarray()->mutable_indicesarr(0)->set_indices(0, 4); }},
        {"half a triangle",
         [](Animation&, Slot& s) { s.mutable_indicesarray()->mutable_indicesarr(0)->add_indices(0); }},
    };
    const Animation sound = recordOf(baked(twoSquares()));
    // Without this check the refusals below would prove nothing, as the record might be refused
    // for another reason.
    ASSERT_TRUE(read(sound));
    for (const Damage& damage : damages) {
        // A fresh copy for each damage keeps them from adding up.
        Animation record = sound;
        damage.apply(record, (*record.mutable_slotarr())[0]);
        EXPECT_FALSE(read(record)) << damage.what;
    }
}

}  // namespace
