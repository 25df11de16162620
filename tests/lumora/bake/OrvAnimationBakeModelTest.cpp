/*
 * Checks baked animations from two sides, reading finished ones and capturing new ones. The
 * reading tests bake a figure of three squares and ask the model for slots by draw order and for
 * points of bones. The capturing tests feed a model frame by frame through record();
 * setBakeFinish() then trims it and files it with the shared manager, where stored() looks it up.
 * The fixture destroys that manager after each test, so that no figure is left for the next.
 */
#include "lumora/bake/OrvAnimationBakeModel.h"

#include <gmock/gmock.h>

#include "engine/texture/Texture.h"
#include "lumora/bake/OrvSpineBakeManage.h"
#include "tests/engine/EngineTest.h"
#include "tests/lumora/bake/SquareFigure.h"
#include "tests/tools/LogCapture.h"

using engine::RefPtr;
using engine::Vec2;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

SquareAnimation threeSquares() {
    return {.name = "squares",
            .frames = 10,
            .slots = {{"a", {}, {{0, 0}}}, {"b", {}, {{0, 0}}}, {"c", {}, {{0, 0}}}}};
}

// Joins the names of the slots in the order in which the frame draws them. All positions share one
// cursor into the draw order changes, so the caller keeps it from frame to frame and sets it to 0
// to start over.
std::string drawnIn(int frame, int* cursor, const OrvAnimationBakeModel& model) {
    std::string slots;
    for (int position = 0; position < model.getSlotCount(); ++position)
        slots += model.getSlotByDrawOrder(position, frame, cursor)->getSlotName();
    return slots;
}

TEST(OrvAnimationBakeModel, ChangesTheDrawOrderInTheFrameAfterTheRecordedOne) {
    SquareAnimation animation = threeSquares();
    animation.drawOrders = {{0, 1, 2}, {2, 1, 0}, {1, 2, 0}};
    animation.drawOrderChanges = {{1, 0}, {5, 1}, {6, 2}};
    const RefPtr<OrvAnimationBakeModel> model = baked(animation);
    int cursor = 0;
    EXPECT_EQ(drawnIn(5, &cursor, *model), "abc");
    EXPECT_EQ(drawnIn(6, &cursor, *model), "cba");
    EXPECT_EQ(drawnIn(7, &cursor, *model), "bca");
    // Each call makes up for one change.
    cursor = 0;
    // The first call gets to {2, 1, 0} and gives c for position 0, the second gets to {1, 2, 0}
    // and gives c for position 1, and the third finds a at position 2.
    EXPECT_EQ(drawnIn(8, &cursor, *model), "cca");
}

TEST(OrvAnimationBakeModel, KnowsWhereItsBonesAre) {
    SquareAnimation animation = threeSquares();
    animation.bones = {{"hand", {{0, 0}, {1, 2}}}, {"arm", {{5, 5}}}, {"leg", {}}};
    const RefPtr<OrvAnimationBakeModel> model = baked(animation);
    // The index follows the names in order, arm, hand, leg, and not the list above, where hand
    // comes first.
    EXPECT_EQ(model->getBoneAttachsSearchIndex("hand"), 1);
    EXPECT_EQ(model->getBoneAttachsSearchIndex("tail"), -1);
    EXPECT_EQ(model->getABakeModePoint(1, 1), Vec2(1, 2));
    EXPECT_EQ(model->getABakeModePoint("hand", 1), Vec2(1, 2));
    for (const int nowhere : {-1, 2})
        EXPECT_EQ(model->getABakeModePoint("hand", nowhere), Vec2());
    for (const int unknown : {-1, 3})
        EXPECT_EQ(model->getABakeModePoint(unknown, 0), Vec2());
}

// ---- Capturing

class AnimationCapture : public testing::Test {
protected:
    AnimationCapture() {
        OrvSpineBakeManage::getInstance()->startBake("figure");
        for (const char* const name : {"hat", "hidden", "shoe"})
            model->addSlotByName(std::make_unique<OrvSlotBakeModel>(name, slotCount++));
    }
    ~AnimationCapture() override { OrvSpineBakeManage::destoryInstance(); }

    /// Records a frame that draws the first and the last slot, the first with this attachment.
    void record(const std::vector<uint16_t>& drawOrder, const std::string& attachment = "picture",
                float u = 0) {
        // A change of order is numbered with the frames drawn so far, so it has to come before
        // drawOneFrame() counts this one.
        model->updateDrawOrder(drawOrder);
        model->drawOneFrame();
        const engine::Vertex hat[] = {{-20, 50, 0, {}, {u, 0}}, {100, 0, 0, {}, {}}, {0, 0, 0, {}, {}}};
        const engine::Vertex shoe[] = {{-50, -10, 0, {}, {}}, {30, 200, 0, {}, {}}, {0, 0, 0, {}, {}}};
        const uint16_t indices[] = {0, 1, 2};
        model->getSlotFromKey(0)->bakeFrameInfo(attachment, "", texture.get(), {}, {hat, indices, 3, 3});
        model->getSlotFromKey(1)->bakeFrameSkip();
        model->getSlotFromKey(2)->bakeFrameInfo("shoe", "", texture.get(), {}, {shoe, indices, 3, 3});
    }
    static OrvAnimationBakeModel* stored() {
        return OrvSpineBakeManage::getInstance()->getAnimateByName("figure", "walk");
    }

    int slotCount = 0;
    const RefPtr<engine::Texture> texture = engine::adopt(new engine::Texture());
    const RefPtr<OrvAnimationBakeModel> model = engine::adopt(new OrvAnimationBakeModel("figure", "walk"));
};

TEST_F(AnimationCapture, KeepsOnlyWhatIsDrawn) {
    record({0, 1, 2});
    model->setBakeFinish(0);
    EXPECT_THAT(model->getAllSlotKey(), ElementsAre(0, 2));
    EXPECT_FALSE(model->findSlotFromKey(1));
    // The corners span the vertices of both slots: the hat gives the right edge 100, the shoe the
    // left edge -50, the bottom -10 and the top 200.
    EXPECT_EQ(model->getLeftBottom(), Vec2(-50, -10));
    EXPECT_EQ(model->getRightTopPos(), Vec2(100, 200));
    EXPECT_EQ(model->getLeftBottomSubSizePos(), Vec2(100, 200));
    EXPECT_EQ(model->getRightTopSubSizePos(), Vec2(-50, -10));
    EXPECT_EQ(stored(), model.get());
}

TEST_F(AnimationCapture, StoresEachDrawOrderOnce) {
    for (const std::vector<uint16_t>& order :
         std::vector<std::vector<uint16_t>>{{0, 1, 2}, {0, 1, 2}, {2, 1, 0}, {0, 1, 2}})
        record(order);
    EXPECT_THAT(model->getDrawOrderArr(), ElementsAre(ElementsAre(0, 1, 2), ElementsAre(2, 1, 0)));
    // Frame 1 repeats the order and adds no entry; frame 3 goes back to the first order and refers
    // to it as number 0.
    EXPECT_THAT(model->getDrawOrderArrIndex(),
                ElementsAre(DrawOrderMD{0, 0}, DrawOrderMD{2, 1}, DrawOrderMD{3, 0}));
}

TEST_F(AnimationCapture, GathersEventsAndBones) {
    model->addboneAttachNames("hand");
    model->bakeAModePointBeginPos("hand", {10, 10});
    record({0, 1, 2});
    model->addEventData("step");
    model->addEventData("sound");
    model->bakeAModePoint("hand", {30, 40});
    EXPECT_THAT(model->getEventArr(), ElementsAre(EventMD{1, {"step", "sound"}}));
    // The point is kept relative to the begin position: 30 - 10 and 40 - 10.
    EXPECT_EQ(model->getABakeModePoint("hand", 0), Vec2(20, 30));
}

TEST_F(AnimationCapture, IsRefusedIfASlotChangesItsPictureTooOften) {
    const LogCapture log;
    // The number of a picture has eight bits.
    for (int frame = 0; frame < 257; ++frame)
        record({0, 1, 2}, frame % 2 ? "open" : "closed", float(frame % 2));
    model->setBakeFinish(0);
    // Only two pictures alternate, yet each change takes a new number, so 257 frames need one more
    // than the 256 that eight bits hold.
    EXPECT_FALSE(stored());
    EXPECT_THAT(log.text(), HasSubstr("hat"));
}

}  // namespace
