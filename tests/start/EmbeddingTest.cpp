/*
 * Tests the built library from outside, by running other programs and reading their output. The
 * scenarios run in separate processes on a data folder that already holds a returning player's
 * progress, and runProgram() fails the test if a process reports an error. The last two tests
 * inspect the library file itself with symbol and header listings.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <sstream>
#include <string>

#include "tests/start/RunProgram.h"
#include "tests/tools/TemporaryFolder.h"

using testing::AnyOf;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

namespace {

/// Runs the Java class TestApp, which embeds the product's library and holds the expectations of these tests.
class EmbeddingTest : public testing::Test {
protected:
    // The folder is a member, so it exists before this body runs.
    EmbeddingTest() { prepareReturningPlayer(folder.makeFolder("files")); }

    /// Plays one of the app's scenarios in a process of its own.
    void play(const std::string& scenario) const {
        const std::string output =
            runProgram(BRISVALE_PHONE " " + scenario + " " BRISVALE_LIBRARY " " BRISVALE_CONTENT_FOLDER " " +
                       folder.path());
        EXPECT_THAT(output, Not(HasSubstr("WARNING"))) << "The machine's checks of JNI calls complain.";
    }

    const TemporaryFolder folder;
};

// Both processes get the same folder, which is how the second can find the setting that the first
// has kept.
TEST_F(EmbeddingTest, AnAppGetsPictureSoundAndAKeptSetting) {
    play("firstStart");
    play("secondStart");
}

TEST_F(EmbeddingTest, TheGameSurvivesANewActivityAndALostContext) {
    play("recreatedActivity");
}

TEST_F(EmbeddingTest, APauseBeforeTheLaunchHolds) {
    play("pausedBeforeLaunch");
}

TEST_F(EmbeddingTest, TheLogNamesEveryForgottenStep) {
    play("forgottenSteps");
}

TEST_F(EmbeddingTest, TheLibraryExportsItsNativeMethodsAndNothingElse) {
    std::istringstream symbols(
        runProgram(BRISVALE_NM " -D --defined-only --format=just-symbols " BRISVALE_LIBRARY));
    // Without this check, an empty listing would pass the loop below.
    EXPECT_THAT(symbols.str(), HasSubstr("JNI_OnLoad"));
    for (std::string symbol; symbols >> symbol;)
        ASSERT_THAT(symbol, AnyOf("JNI_OnLoad", StartsWith("Java_")));
}

TEST_F(EmbeddingTest, PhonesWithPagesOf16KilobytesCanMapTheLibrary) {
    std::istringstream headers(runProgram(BRISVALE_READELF " --program-headers --wide " BRISVALE_LIBRARY));
    int segments = 0;
    for (std::string line; std::getline(headers, line);) {
        // The wide format keeps a segment on one line, so its alignment is the last word of the
        // line that says LOAD.
        if (line.find(" LOAD ") == std::string::npos)
            continue;
        segments++;
        // 0x4000 is 16384 bytes, the page size in question.
        EXPECT_THAT(line, EndsWith("0x4000"));
    }
    // Guards against a listing in which no line matched.
    EXPECT_GT(segments, 0);
}

}  // namespace
