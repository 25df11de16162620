/*
 * Checks how the manager finds, keeps, replaces and saves bake files. The tests write small files
 * into an asset folder, load them at once or in the background, and ask for animations by file
 * name and animation name. A file stays in the manager until it is released or a search path leads
 * to another one, while whoever holds a file or a model can go on using it. Captured animations
 * take the opposite way, from `startBake` to a file on disk.
 */
#include <gmock/gmock.h>

#include <cstring>

#include "engine/base/RefPtr.h"
#include "engine/files/FileUtils.h"
#include "lumora/bake/OrvSpineBakeManage.h"
#include "tests/engine/EngineTest.h"
#include "tests/lumora/bake/SquareFigure.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/TestAssets.h"

using testing::HasSubstr;
using testing::UnorderedElementsAre;

namespace {

/// A manager without files, and a folder for them.
class OrvSpineBakeManageTest : public engine::EngineTest {
protected:
    // The instance outlives a test unless it is destroyed, and its files would then be found by
    // the next one.
    ~OrvSpineBakeManageTest() override { OrvSpineBakeManage::destoryInstance(); }

    static SquareAnimation animation(const std::string& name) {
        return {.name = name, .frames = 2, .slots = {{"body", {}, {{0, 0}, {5, 0}}}}};
    }
    void save(const std::string& file, const std::vector<std::string>& names) {
        std::vector<SquareAnimation> animations;
        for (const std::string& name : names)
            animations.push_back(animation(name));
        // Keeps the part up to the last slash: "figures/hero.obk" gives "figures/". Without a
        // slash, `rfind` returns `npos`, adding 1 wraps it to 0, and the folder name is empty.
        assets.makeFolder(file.substr(0, file.rfind('/') + 1));
        writeBakeFile(assets.path(file), animations);
    }
    /// Installs a file as a hot update does, in a folder that comes before the others.
    void update(const std::string& file, const std::vector<std::string>& names) {
        save("patch/" + file, names);
        // The flag puts the folder in front, so the same file name now leads to the new file while
        // the old one stays on disk.
        engine::FileUtils::getInstance()->addSearchPath(assets.path("patch"), true);
    }
    std::vector<std::string> animationsOf(const std::string& file) const {
        std::vector<std::string> names;
        manager->fetchAnimations(file, &names);
        return names;
    }

    LogCapture log;
    TestAssets assets;
    OrvSpineBakeManage* const manager = OrvSpineBakeManage::getInstance();
};

TEST_F(OrvSpineBakeManageTest, AFileIsReadOnceUntilItIsReleased) {
    save("figures/hero.obk", {"walk", "jump"});
    manager->loadAnimationFile("hero", "figures/", false);
    const engine::RefPtr<OrvAnimationBakeModel> walk = manager->getAnimateByName("hero", "walk");
    ASSERT_TRUE(walk);
    EXPECT_EQ(walk->getTotalBakeFrame(), 2);
    EXPECT_EQ(manager->getAnimateByName("hero", "walk"), walk.get());
    EXPECT_FALSE(manager->getAnimateByName("hero", "swim"));
    EXPECT_THAT(animationsOf("hero"), UnorderedElementsAre("walk", "jump"));

    // The file on disk changes, but loading it again has no effect on what the manager holds until
    // the release below.
    save("figures/hero.obk", {"swim"});
    manager->loadAnimationFile("hero", "figures/", false);
    EXPECT_FALSE(manager->getAnimateByName("hero", "swim"));
    manager->releaseAimationFile("hero");
    EXPECT_FALSE(manager->getAnimateByName("hero", "walk"));
    manager->loadAnimationFile("hero", "figures/", false);
    EXPECT_TRUE(manager->getAnimateByName("hero", "swim"));
    EXPECT_EQ(walk->getTotalBakeFrame(), 2) << "Whoever retains a model may go on.";
}

TEST_F(OrvSpineBakeManageTest, AMissingOrUnreadableFileIsReadOnceThatIsPossible) {
    // Loading returns a file object even if there is nothing to read, so it can be asked for an
    // animation without a null check. Such a failure is not remembered: the same call succeeds as
    // soon as a usable file is there.
    EXPECT_FALSE(manager->loadAnimationFile("hero", "", false)->getAnimation("walk"));
    assets.write("hero.obk", "");
    EXPECT_FALSE(manager->loadAnimationFile("hero", "", false)->getAnimation("walk"));
    save("hero.obk", {"walk"});
    manager->loadAnimationFile("hero", "", false);
    EXPECT_TRUE(manager->getAnimateByName("hero", "walk"));
}

TEST_F(OrvSpineBakeManageTest, TheNameAloneMeansTheFileThatWasLoadedLast) {
    save("map/hero.obk", {"walk"});
    save("shop/hero.obk", {"buy"});
    // The last round loads a file that was loaded before. It must still become the one that "hero"
    // stands for, in place of the one from the shop.
    for (const char* const folder : {"map/", "shop/", "map/"})
        manager->loadAnimationFile("hero", folder, false);
    EXPECT_THAT(animationsOf("hero"), UnorderedElementsAre("walk"));
    manager->releaseAimationFile("hero");
    EXPECT_FALSE(manager->getAnimateByName("hero", "walk"));
}

TEST_F(OrvSpineBakeManageTest, AnUpdateReachesWhoeverLoadsTheFileNext) {
    save("hero.obk", {"walk"});
    const std::shared_ptr<BakeFile> user = manager->loadAnimationFile("hero", "", false);
    update("hero.obk", {"swim"});
    // No release is needed here: the name leads to a different file than before, so it is read
    // anew. The old one lives on through `user` alone.
    EXPECT_TRUE(manager->loadAnimationFile("hero", "", false)->getAnimation("swim"));
    EXPECT_TRUE(user->getAnimation("walk"));
    EXPECT_EQ(user.use_count(), 1) << "Only its user keeps the old file.";
}

TEST_F(OrvSpineBakeManageTest, AnUpdateReachesWhatIsReadMeanwhile) {
    save("hero.obk", {"walk"});
    manager->loadAnimationFileAsync("hero", "", false);
    // The update arrives after the reading was requested and before the result is taken over. What
    // finally appears under the name must be the new content, not that of the file first found.
    update("hero.obk", {"swim"});
    EXPECT_TRUE(stage.stepUntil([&] { return !animationsOf("hero").empty(); }));
    EXPECT_THAT(animationsOf("hero"), UnorderedElementsAre("swim"));
}

TEST_F(OrvSpineBakeManageTest, AFileIsReadInTheBackground) {
    save("hero.obk", {"walk"});
    manager->loadAnimationFileAsync("hero", "", false);
    // A missing file in the queue must not keep the other from arriving.
    manager->loadAnimationFileAsync("missing", "", false);
    // The result cannot be there yet, since it is taken over while the stage steps.
    EXPECT_FALSE(manager->getAnimateByName("hero", "walk"));
    EXPECT_TRUE(stage.stepUntil([&] { return manager->getAnimateByName("hero", "walk") != nullptr; }));

    // The manager may go before the file has arrived.
    manager->releaseAimationFile("hero");
    manager->loadAnimationFileAsync("hero", "", false);
    OrvSpineBakeManage::destoryInstance();
    step();
    // The member `manager` points to the destroyed instance by now, so a new one is fetched. The
    // late file must not turn up in it.
    EXPECT_FALSE(OrvSpineBakeManage::getInstance()->getAnimateByName("hero", "walk"));
}

TEST_F(OrvSpineBakeManageTest, DamageCostsOnlyTheDamagedAnimation) {
    save("hero.obk", {"walk", "jump", "swim"});
    const std::string sound = assets.read("hero.obk");
    // Writes the content, has it read again and counts the animations that can still be had. The
    // release is essential, as otherwise the first version would be counted each time.
    const auto countUsable = [&](const std::string& content) {
        assets.write("hero.obk", content);
        manager->releaseAimationFile("hero");
        manager->loadAnimationFile("hero", "", false);
        int usable = 0;
        for (const char* const name : {"walk", "jump", "swim"})
            usable += manager->getAnimateByName("hero", name) != nullptr;
        return usable;
    };
    // The last eight bytes say where the records end and the index begins.
    uint32_t recordsEnd = 0;
    // Copies the number because its place in the string need not be aligned. The file stores it
    // with the low byte first, so this relies on a machine that does the same.
    std::memcpy(&recordsEnd, &sound[sound.size() - 8], sizeof recordsEnd);
    // Flips one bit in every third byte. Within the records this may cost one animation, so two of
    // three must remain. In the index or the last eight bytes it may cost all of them, and the
    // test then shows that reading copes with it.
    for (size_t place = 0; place < sound.size(); place += 3) {
        std::string damaged = sound;
        damaged[place] ^= 1;
        EXPECT_GE(countUsable(damaged), place < recordsEnd ? 2 : 0) << "byte " << place;
    }
    // A shortened file has lost the end that says where the index is, so nothing in it can be
    // found.
    for (size_t size = 0; size < sound.size(); size += 7)
        EXPECT_EQ(countUsable(sound.substr(0, size)), 0) << "cut to " << size;
}

TEST_F(OrvSpineBakeManageTest, ADamagedAnimationIsReportedOnce) {
    SquareAnimation broken = animation("limp");
    // The animation has a single slot, number 0, so a draw order that names slot 7 cannot be
    // drawn.
    broken.drawOrders = {{7}};
    writeBakeFile(assets.path("hero.obk"), {broken});
    manager->loadAnimationFile("hero", "", false);
    EXPECT_FALSE(manager->getAnimateByName("hero", "limp"));
    EXPECT_THAT(log.take(), HasSubstr("limp"));
    // Asking again gives null again, but without a second message; a game may ask in each frame.
    EXPECT_FALSE(manager->getAnimateByName("hero", "limp"));
    EXPECT_EQ(log.take(), "");
}

TEST_F(OrvSpineBakeManageTest, OnlyCapturedFilesAreSaved) {
    save("hero.obk", {"walk", "jump"});
    const std::string before = assets.read("hero.obk");
    manager->loadAnimationFile("hero", "", false);
    EXPECT_TRUE(manager->getAnimateByName("hero", "walk"));

    manager->startBake("witch");
    const engine::RefPtr<OrvAnimationBakeModel> fly = baked(animation("fly"));
    manager->setCurrentAnimationBakeModel("fly", fly.get());
    // The name "fly" is taken already, and the first model stays.
    manager->setCurrentAnimationBakeModel("fly", baked(animation("other")).get());
    EXPECT_EQ(manager->getAnimateByName("witch", "fly"), fly.get());
    // The path ends with a slash, which is cut off here because the folder is expected without it.
    manager->endBakeSaveToFile(assets.path().substr(0, assets.path().size() - 1));
    // The loaded file must stay as it was, byte for byte, although the manager holds it during the
    // saving.
    EXPECT_EQ(assets.read("hero.obk"), before);

    // Makes the manager forget the captured model, so that the names below come from the saved
    // file.
    manager->releaseAimationFile("witch");
    manager->loadAnimationFile("witch", "", false);
    EXPECT_THAT(animationsOf("witch"), UnorderedElementsAre("fly"));
}

}  // namespace
