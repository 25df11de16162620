/*
 * Checks the way from a skeleton to a bake file. A small skeleton is read from text,
 * `bakeSkeleton` samples its animations and saves them, and the manager loads the result for
 * inspection. Frame 1 shows the time 0 and frame n the time (n - 1) / 15, so an animation has one
 * frame more than its length suggests. The tests look at the frame in which a slot disappears, and
 * at a figure that is refused because its pictures lie on different pages.
 */
#include "lumora/tools/SkeletonBaker.h"

#include <gmock/gmock.h>

#include <filesystem>

#include "lumora/bake/OrvSpineBakeManage.h"
#include "tests/engine/EngineTest.h"
#include "tests/skeleton/SkeletonFixture.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/TemporaryFolder.h"

namespace {

/// Bakes small skeletons at 15 frames per second.
class SkeletonBakerTest : public engine::EngineTest {
protected:
    ~SkeletonBakerTest() override { OrvSpineBakeManage::destoryInstance(); }

    /// Returns the baked form of an animation that lasts so many seconds and hides the slot "hat" at
    /// `hideTime`.
    const OrvAnimationBakeModel* bake(float duration, float hideTime) {
        // `std::to_string` writes six decimals, so the times are slightly off: 1/15 becomes
        // 0.066667, a little late, and 2/15 becomes 0.133333, a little early. The baker has to
        // assign both to the intended frame.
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
    // Three seconds are 45 steps and therefore 46 frames. A change at frame / 15 shows in the
    // frame after `frame`, up to the change at the very end, which shows in frame 46.
    for (int frame = 1; frame <= 45; ++frame) {
        const OrvAnimationBakeModel* const model = bake(3, float(frame) / 15);
        ASSERT_TRUE(model);
        ASSERT_EQ(model->getTotalBakeFrame(), 46);
        const OrvSlotBakeModel& hat = *model->getSlotFromKey(0);
        EXPECT_FALSE(hat.getFrameSkip(frame)) << frame;
        EXPECT_TRUE(hat.getFrameSkip(frame + 1)) << frame;
    }
}

TEST_F(SkeletonBakerTest, RefusesPicturesOnSeveralPages) {
    /// Gives each page a texture of its own.
    struct Pages : skeleton::TextureLoader {
        engine::Texture* load(const std::string&) override {
            textures.push_back(engine::adopt(new engine::Texture()));
            return textures.back().get();
        }
        std::vector<engine::RefPtr<engine::Texture>> textures;
    } pages;
    const engine::RefPtr<skeleton::Atlas> atlas = engine::adopt(new skeleton::Atlas());
    ASSERT_TRUE(
        atlas->initWithText("page 10 10 a.png\nregion 0 0 10 10 hat\n"
                            "page 10 10 b.png\nregion 0 0 10 10 shoe\n",
                            "", pages));
    skeleton::AtlasAttachmentLoader pictures(atlas.get());
    // The slot starts with the hat from the first page, and "juggle" alone swaps in the shoe from
    // the second. The baker has to look through all animations to notice, since "stand" by itself
    // would fit one page.
    const engine::RefPtr<skeleton::SkeletonData> data = skeleton::JsonReader(pictures).read(
        R"({"version": 1, "bones": [{"name": "root"}],
            "slots": [{"name": "top", "bone": "root", "attachment": "hat"}],
            "skins": [{"name": "plain", "attachments": [{"slot": "top", "picture": "hat"},
                                                        {"slot": "top", "picture": "shoe"}]}],
            "animations": [{"name": "stand"},
                           {"name": "juggle", "slots": [{"slot": "top", "attachment": [[0, "shoe"]]}]}]})");
    ASSERT_TRUE(data);
    // Capturing begins here, so the text holds what is logged during the baking and nothing from
    // the preparation.
    const LogCapture log;
    lumora::bakeSkeleton(data.get(), {}, "figure", folder.path());
    EXPECT_THAT(log.text(), testing::HasSubstr("2 pages"));
    // Nothing is saved, not even the animation that uses one page.
    EXPECT_FALSE(std::filesystem::exists(folder.path("figure.obk")));
}

// 0.01 seconds are 0.15 of a step, yet there are two frames, one for the start and one for the
// end. Without the second, the change at the end would be lost.
TEST_F(SkeletonBakerTest, AVeryShortAnimationKeepsItsEnd) {
    const OrvAnimationBakeModel* const model = bake(0.01f, 0.01f);
    ASSERT_TRUE(model);
    ASSERT_EQ(model->getTotalBakeFrame(), 2);
    EXPECT_TRUE(model->getSlotFromKey(0)->getFrameSkip(2));
}

}  // namespace
