#include "lumora/tools/SkeletonBaker.h"

#include "lumora/bake/OrvSpineBakeManage.h"
#include "tests/engine/EngineTest.h"
#include "tests/skeleton/SkeletonFixture.h"
#include "tests/tools/TemporaryFolder.h"

namespace {

/// Bakes small skeletons at 15 frames per second.
class SkeletonBakerTest : public engine::EngineTest {
protected:
    ~SkeletonBakerTest() override { OrvSpineBakeManage::destoryInstance(); }

    /// Returns the baked form of an animation that lasts so many seconds and hides the slot "hat" at
    /// `hideTime`.
    const OrvAnimationBakeModel* bake(float duration, float hideTime) {
        const std::string seconds = std::to_string(duration), hidden = std::to_string(hideTime);
        const engine::RefPtr<skeleton::SkeletonData> data = skeleton::readSkeleton(
            R"("bones": [{"name": "root"}],
               "slots": [{"name": "hat", "bone": "root", "attachment": "square"}],
               "skins": [{"name": "plain", "attachments": [{"slot": "hat", "picture": "square"}]}],
               "animations": [{"name": "greet", "duration": )" +
            seconds + R"(, "slots": [{"slot": "hat", "attachment": [[)" + hidden + ", null]]}]}]");
        lumora::bakeSkeleton(data.get(), {}, "figure", folder.path());
        OrvSpineBakeManage* const manager = OrvSpineBakeManage::getInstance();
        manager->loadAnimationFile("figure", folder.path() + "/", false);
        return manager->getAnimateByName("figure", "greet");
    }

    const TemporaryFolder folder;
};

TEST_F(SkeletonBakerTest, AChangeShowsInTheFrameOfItsTime) {
    for (int frame = 1; frame <= 45; ++frame) {
        const OrvAnimationBakeModel* const model = bake(3, float(frame) / 15);
        ASSERT_TRUE(model);
        ASSERT_EQ(model->getTotalBakeFrame(), 46);
        const OrvSlotBakeModel& hat = *model->getSlotFromKey(0);
        EXPECT_FALSE(hat.getFrameSkip(frame)) << frame;
        EXPECT_TRUE(hat.getFrameSkip(frame + 1)) << frame;
    }
}

TEST_F(SkeletonBakerTest, AVeryShortAnimationKeepsItsEnd) {
    const OrvAnimationBakeModel* const model = bake(0.01f, 0.01f);
    ASSERT_TRUE(model);
    ASSERT_EQ(model->getTotalBakeFrame(), 2);
    EXPECT_TRUE(model->getSlotFromKey(0)->getFrameSkip(2));
}

}  // namespace
