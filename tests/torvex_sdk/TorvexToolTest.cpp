/*
 * Checks the helpers of TorvexTool: random draws, stored test groups, time spans, file names,
 * folders, touches, scaling and archives. The fixture puts fakes in place of the device's files,
 * the Java side, the settings and the engine's clock. A test prepares a state through them, calls
 * the tool, and reads the effect from the return value or from the same fakes. The archive tests
 * extend the fixture with a helper that also checks what becomes of the archive.
 */
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"

#include <gmock/gmock.h>

#include <cstdlib>
#include <filesystem>
#include <iostream>

#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/events/EventListener.h"
#include "engine/scene/Layer.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/SteppedEngine.h"
#include "tests/tools/ZipFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"

using namespace std::chrono_literals;
using testing::AnyOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Matches;
using testing::UnorderedElementsAre;

namespace {

class TorvexToolTest : public testing::Test {
protected:
    FakeDevice device_;
    FakeJavaSide java_;
    MemorySettings settings_;
    LogCapture log_;
    SteppedEngine engine_;
    // Fetched after the fakes above have been built, since members are initialized in the order of
    // their declaration.
    TorvexTool* const tool_ = TorvexTool::getInstance();
};

/// Returns the id that a player gets in the first run of the app, which is a process of its own.
std::string drawPlayerId() {
    std::string id;
    // The child process can hand over its id just by its error output. The matcher runs in the
    // parent, so it can store that output in `id`, and it accepts whatever came.
    EXPECT_EXIT(
        {
            std::cerr << TorvexTool::getInstance()->randomString(16);
            std::exit(0);
        },
        testing::ExitedWithCode(0), testing::Truly([&id](const std::string& output) {
            id = output;
            return true;
        }));
    return id;
}

TEST(TorvexToolDeathTest, EachPlayerGetsAnotherId) {
    // A child that is merely forked would inherit the random state of this process, and two of
    // them could draw the same id.
    GTEST_FLAG_SET(death_test_style, "threadsafe");  // starts the program anew
    const std::string id = drawPlayerId();
    EXPECT_EQ(id.size(), 16);
    EXPECT_NE(drawPlayerId(), id);
}

TEST_F(TorvexToolTest, DrawsFromTheWholeRangeAndNothingElse) {
    std::set<int> drawn, drawnEx;
    // Both ends belong to the range. With 200 draws from three values, the chance that a given one
    // is missing is (2/3)^200, about 6e-36, so the test does not fail by bad luck.
    for (int i = 0; i < 200; i++) {
        drawn.insert(tool_->randomInt(-1, 1));
        drawnEx.insert(tool_->randomIntEx(-1, 1));
        const float number = tool_->randomFloat(2, 3);
        EXPECT_TRUE(number >= 2 && number <= 3) << number;
    }
    EXPECT_THAT(drawn, ElementsAre(-1, 0, 1));
    EXPECT_THAT(drawnEx, ElementsAre(-1, 0, 1));
    // If the range is reversed, the lower bound that was passed comes back, here 5.
    EXPECT_EQ(tool_->randomInt(5, 1), 5);
    EXPECT_EQ(tool_->randomIntEx(5, 1), 5);
    EXPECT_THAT(tool_->randomString(50), testing::MatchesRegex("[a-z0-9]+"));
    EXPECT_EQ(tool_->randomString(50).size(), 50);
    // A negative length counts as none.
    EXPECT_EQ(tool_->randomString(-1), "");
}

TEST_F(TorvexToolTest, DrawsDifferentNumbersInRandomOrder) {
    // Five numbers are asked for, but the range holds three. Those come first, each once, and
    // zeros fill the remaining two places.
    std::vector<int> numbers = tool_->randomIntVector(1, 3, 5);
    EXPECT_THAT(std::vector<int>(numbers.begin(), numbers.begin() + 3), UnorderedElementsAre(1, 2, 3));
    EXPECT_THAT(std::vector<int>(numbers.begin() + 3, numbers.end()), ElementsAre(0, 0));

    // 900 different numbers out of 1000 show that no number repeats. A sorted result would mean
    // that the order is not random.
    numbers = tool_->randomIntVector(1, 1000, 900);
    EXPECT_EQ(std::set<int>(numbers.begin(), numbers.end()).size(), 900);
    EXPECT_FALSE(std::is_sorted(numbers.begin(), numbers.end()));
    // A reversed range holds no number, so the one place that was asked for stays 0.
    EXPECT_THAT(tool_->randomIntVector(3, 1, 1), ElementsAre(0));
}

TEST_F(TorvexToolTest, ATestsValueStaysWhileItIsValid) {
    // The stored 5 is among the first choices and stays. It is not among {2, 3}, so a new value is
    // drawn and stored in its place.
    settings_.values["group"] = 5;
    EXPECT_EQ(tool_->getABTestRandomValue("group", {2, 5}), 5);
    const int redrawn = tool_->getABTestRandomValue("group", {2, 3});
    EXPECT_THAT(redrawn, AnyOf(2, 3));
    EXPECT_EQ(std::get<int>(settings_.values["group"]), redrawn);
    // With nothing to choose from, the result is 0 whatever is stored.
    EXPECT_EQ(tool_->getABTestRandomValue("group", {}), 0);

    const int drawn = tool_->getABTestRandomInt("percent", 1, 100);
    EXPECT_TRUE(drawn >= 1 && drawn <= 100);
    EXPECT_EQ(tool_->getABTestRandomInt("percent", 1, 100), drawn);
    // The stored value lies between 1 and 100, outside the new range, so it is drawn again. A
    // range of one number makes the result certain.
    EXPECT_EQ(tool_->getABTestRandomInt("percent", -7, -7), -7);
}

TEST_F(TorvexToolTest, SomeTestsDrawOnlyInTheFirstRun) {
    // Both values are equal, so the draw from this array has a certain result. With a count of 0
    // the array's content does not matter.
    const int values[] = {4, 4};
    EXPECT_EQ(tool_->getABTestForFirstLaunchRandom("range", 3, 3), 3);
    EXPECT_EQ(tool_->getABTestForFirstLaunchRandom("set", {9}), 9);
    EXPECT_EQ(tool_->getABCTestForFirstLaunchRandom("array", values, 2), 4);
    EXPECT_EQ(tool_->getABTestForFirstLaunchRandom("none", {}), 0);
    EXPECT_EQ(tool_->getABCTestForFirstLaunchRandom("none", values, 0), 0);
    EXPECT_EQ(TorvexPlatform::getIntForKey("range", 0), 3);
    // The stored 3 wins although it lies outside the range 5 to 5.
    EXPECT_EQ(tool_->getABTestForFirstLaunchRandom("range", 5, 5), 3) << "the value is drawn once";
    EXPECT_EQ(TorvexPlatform::getIntForKey("set", 0), 9);
    EXPECT_EQ(TorvexPlatform::getIntForKey("array", 0), 4);
}

TEST_F(TorvexToolTest, LaterRunsKeepTheDrawnValueAndDrawNoOthers) {
    // This mark makes the tool take the run for a later one.
    TorvexPlatform::setIntForKey("isNewUser_1", 1);
    TorvexPlatform::setIntForKey("old", 8);
    // The stored 8 is kept even though the range ends at 3.
    EXPECT_EQ(tool_->getABTestForFirstLaunchRandom("old", 1, 3), 8);
    EXPECT_EQ(tool_->getABTestForFirstLaunchRandom("new", {1, 2}), 0);
    // The default of -1 comes back, which shows that the 0 above was returned but not stored.
    EXPECT_EQ(TorvexPlatform::getIntForKey("new", -1), -1);
}

TEST_F(TorvexToolTest, CountsTheTimeSinceTheFirstLaunch) {
    // The engine's clock starts at noon.
    TorvexFile::getInstance()->saveCurTimeToFirstLaunchMin();
    TorvexFile::getInstance()->saveCurTimeToFirstLaunchSec();
    // The install time is answered in seconds, as a double, and lies one day before the start of
    // the clock.
    java_.answer("getInstallTime", double((FakeClock::start - 24h).count()));
    // The plain count since the first launch begins with 1, the UTC count with 0.
    EXPECT_EQ(tool_->getIntervalDayForFirstLaunch(), 1);
    EXPECT_EQ(tool_->getIntervalDayForFirstLaunchUTC(), 0);
    EXPECT_EQ(tool_->getIntervalDayForInstall(), 1);

    // Midnight has passed by one second. The UTC count rises to 1, while the plain count stays at
    // 1 until 24 hours are over. The minutes are rounded down: 43,201 seconds make 720.
    engine_.clock().advance(12h + 1s);
    EXPECT_EQ(tool_->getIntervalSecForFirstLaunch(), 12 * 3600 + 1);
    EXPECT_EQ(tool_->getIntervalMinForFirstLaunch(), 12 * 60);
    EXPECT_EQ(tool_->getIntervalDayForFirstLaunch(), 1);
    EXPECT_EQ(tool_->getIntervalDayForFirstLaunchUTC(), 1);
    EXPECT_EQ(tool_->getIntervalDayForInstall(), 2);

    engine_.clock().advance(12h);
    EXPECT_EQ(tool_->getIntervalDayForFirstLaunch(), 2);
    // The argument takes the place of the present time. It lies a day before the first launch,
    // hence -1.
    EXPECT_EQ(tool_->getIntervalDayForFirstLaunchUTC((FakeClock::start - 24h).count()), -1);
}

TEST_F(TorvexToolTest, StopwatchesReadNothingUnlessTheyRun) {
    EXPECT_EQ(tool_->getIntervalTimeForStart("level"), 0);
    tool_->setStartTime("level");
    engine_.clock().advance(90s);
    EXPECT_EQ(tool_->getIntervalTimeForStart("level"), 90);
    // The wall clock jumps a day back and a day ahead. The stopwatch must not follow it, or it
    // would show far more or less than 90 seconds.
    for (const auto days : {-24h, 24h}) {
        engine_.clock().setWallTime(FakeClock::start + days);
        EXPECT_EQ(tool_->getIntervalTimeForStart("level"), 90) << "The player has set the clock.";
    }
    // After a reset, the name reads 0 again, like one that was never started.
    tool_->resetStartTime("level");
    EXPECT_EQ(tool_->getIntervalTimeForStart("level"), 0);
}

TEST_F(TorvexToolTest, TakesFileNamesApart) {
    EXPECT_TRUE(tool_->isPath("a\\b") && tool_->isPath("/") && !tool_->isPath("a.b"));
    EXPECT_EQ(tool_->getFileNameForPath("a/b\\c.png"), "c.png");
    EXPECT_EQ(tool_->getFileNameForPath("c.png"), "c.png");
    // A path that ends with a separator has no file name, so the result is empty.
    EXPECT_EQ(tool_->getFileNameForPath("a/"), "");
    // The text is cut at the dot even if that belongs to a folder: "a.b/c" gives "a".
    EXPECT_EQ(tool_->getFileNameNoSuffix("a.b/c"), "a");
    EXPECT_EQ(tool_->getFileNameNoSuffix("readme"), "readme");
    // The suffix is what follows the last dot. Without a dot, the whole name comes back.
    EXPECT_EQ(tool_->getSuffix("a.tar.gz"), "gz");
    EXPECT_EQ(tool_->getSuffix("readme"), "readme");
}

TEST_F(TorvexToolTest, ListsAFoldersFilesFromAnywhere) {
    device_.write("ads/icon.png", "");
    device_.write("ads/scene.ccbi", "");
    // Neither this file nor its folder may be listed, because the listing does not go deeper and
    // names files alone.
    device_.write("ads/more/deep.png", "");
    const std::filesystem::path workingFolder = std::filesystem::current_path();
    EXPECT_THAT(tool_->getFilePathVector(device_.path("ads")),
                UnorderedElementsAre("icon.png", "scene.ccbi"));
    // The listing must leave the process's working folder as it was, since relative paths
    // elsewhere depend on it.
    EXPECT_EQ(std::filesystem::current_path(), workingFolder);

    EXPECT_TRUE(tool_->getFilePathVector(device_.path("none")).empty());
    EXPECT_THAT(log_.take(), HasSubstr("cannot open " + device_.path("none")));
}

TEST_F(TorvexToolTest, NamesTheLanguageWithoutItsCountry) {
    java_.answer("getCurrentLanguage", std::string("pt"));
    java_.answer("getCurrentLanguageFullCode", std::string("pt-BR"));
    EXPECT_EQ(tool_->getCurrentLanguageCode(), "pt");
}

TEST_F(TorvexToolTest, MemoryIsSafeUnlessThePhoneReportsLittle) {
    // -1 and 0 count as no report and therefore as enough. From 1 to 300 megabytes the memory is
    // too little, and 301 is enough again.
    for (const auto& [megabytes, isSafe] :
         {std::pair(-1, true), {0, true}, {1, false}, {300, false}, {301, true}}) {
        java_.answer("getAvailableMemory", megabytes);
        EXPECT_EQ(tool_->isMemorySafe(), isSafe) << megabytes;
    }
}

TEST_F(TorvexToolTest, ANodeKeepsTouchesFromWhatIsBelow) {
    engine::Layer* const below = engine::Layer::create();
    engine::Layer* const above = engine::Layer::create();
    engine_.scene()->addChild(below);
    engine_.scene()->addChild(above);
    int touches = 0;
    auto* const listener = engine::EventListenerTouchOneByOne::create();
    // Counts each touch that reaches the lower layer. The pre-increment makes the result true from
    // the first touch on.
    listener->onTouchBegan = [&](engine::Touch*, engine::Event*) { return ++touches > 0; };
    engine::Director::getInstance()->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener,
                                                                                                  below);
    engine_.step();
    // This first tap shows that the upper layer alone holds nothing back. The second one must
    // leave the count at 1.
    engine_.tap({10, 10});
    EXPECT_EQ(touches, 1);

    tool_->swallowTouches(above);
    engine_.tap({10, 10});
    EXPECT_EQ(touches, 1);
}

TEST_F(TorvexToolTest, ANodeShrinksOnALowViewOnly) {
    engine::Node* const node = engine::Node::create();
    node->setScale(2);
    tool_->smartScaleHeightNoContentSize(node);
    EXPECT_EQ(node->getScale(), 2);
    engine::Director::getInstance()->getView()->setDesignResolutionSize(640, 852,
                                                                        engine::ResolutionPolicy::None);
    tool_->smartScaleHeightNoContentSize(node);
    // The node's own scale is multiplied, not replaced: 2 * 0.875 = 1.75.
    EXPECT_EQ(node->getScale(), 1.75f);
}

/// Archives in a folder of their own.
class TorvexToolZipTest : public TorvexToolTest {
protected:
    /// Unpacks an archive that lies in the folder "ads", and returns whether that succeeded and deleted it.
    bool unpack(const std::string& archive, const std::string& password = {}) {
        const std::string path = device_.write("ads/app.zip", archive);
        const bool succeeded = tool_->unCompress(path.c_str(), password);
        // The archive must be gone after success and still be there after failure, so exactly one
        // of the two values is true.
        EXPECT_NE(std::filesystem::exists(path), succeeded);
        return succeeded;
    }
};

TEST_F(TorvexToolZipTest, UnpacksAnArchiveWhereItLiesAndDeletesIt) {
    ASSERT_TRUE(unpack(makeZip({{"app/", ""}, {"app/icon.png", "icon"}, {"app/sounds/a.mp3", "sound"}})));
    EXPECT_EQ(device_.read("ads/app/icon.png"), "icon");
    EXPECT_EQ(device_.read("ads/app/sounds/a.mp3"), "sound");

    const std::string secret = makeZip({{"secret.txt", "open"}}, "sesame");
    EXPECT_FALSE(unpack(secret));
    // `unpack` writes the archive anew, so this attempt does not depend on what the failed one
    // left behind.
    EXPECT_TRUE(unpack(secret, "sesame"));
    EXPECT_EQ(device_.read("ads/secret.txt"), "open");
}

TEST_F(TorvexToolZipTest, RefusesWhatIsDamagedOrLeavesItsFolder) {
    const std::string longName = std::string(600, '/') + std::string(600, 'a');
    // The first two names climb out of "ads" to the same out.txt that the absolute path names, so
    // one check below covers the three. "a/../b" would stay inside and is refused all the same.
    // The last name is 1201 characters long.
    for (const std::string& name : {std::string("../out.txt"), std::string("a/../../out.txt"),
                                    std::string("a/../b"), device_.path("out.txt"), "b" + longName})
        EXPECT_FALSE(unpack(makeZip({{name, "x"}}))) << name;
    EXPECT_FALSE(std::filesystem::exists(device_.path("out.txt")));

    const std::string content = "stored as it is";
    std::string damaged = makeZip({{"a.txt", content}});
    // The content lies uncompressed in the archive, so it can be found there. Flipping its lowest
    // bit turns "s" into "r", and the checksum no longer fits.
    damaged[damaged.find(content)] ^= 1;
    EXPECT_FALSE(unpack(damaged));
    EXPECT_FALSE(unpack(""));
    EXPECT_FALSE(unpack("no archive"));
    EXPECT_FALSE(tool_->unCompress(nullptr, ""));

    // A file already has the name of the folder that the archive wants to create.
    device_.write("ads/taken", "a file");
    EXPECT_FALSE(unpack(makeZip({{"taken/", ""}})));
}

TEST_F(TorvexToolZipTest, LoadsAnArchiveFromTheAssets) {
    device_.write("package/pack.zip", makeZip({{"a.txt", "content"}}));
    EXPECT_TRUE(tool_->loadZIP("pack.zip", ""));
    EXPECT_EQ(device_.read("device/a.txt"), "content");

    const std::string local = device_.path("device/later.zip");
    // There is no such asset, so loading fails and must not leave a file at the target.
    EXPECT_FALSE(tool_->loadZIP(local, "later.zip", ""));
    EXPECT_FALSE(std::filesystem::exists(local)) << "it would hide the asset once there is one";
}

}  // namespace
