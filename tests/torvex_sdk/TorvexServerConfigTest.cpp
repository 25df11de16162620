/*
 * Feeds ad configurations to TorvexServerConfig, from a file and as a server's update, and checks
 * which parameters count afterwards and what they set off. A test writes the file, has it read by
 * `init`, and may then pass an update that takes the place of the parameters. The results show in
 * the singletons, in the calls that reach the fake Java side and in the captured log. The
 * singletons keep their state between two starts within a test, and several tests rest on that.
 */
#include "torvex_sdk/TorvexClass/config/TorvexServerConfig.h"

#include <gmock/gmock.h>

#include "engine/files/FileUtils.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/TemporaryFolder.h"
#include "tests/tools/TestAssets.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

namespace {

/// Returns a configuration that carries the parameters in the way of the file and the server.
std::string configWith(const Json& parameters) {
    // The parameters are a text inside the outer JSON, so they are turned into text twice: {"GV":
    // "14"} becomes "parameters": "{\"GV\":\"14\"}".
    return compactJsonText(
        Json{{"package", "com.brisvale.test"}, {"parameters", compactJsonText(parameters)}});
}

class TorvexServerConfigTest : public testing::Test {
protected:
    /// Starts with this ad configuration file.
    void start(const std::string& text) {
        // The file must be in place before `init`, which reads it. A test may start again to have
        // a second file read.
        write(text);
        config().init(0);
    }
    void write(const std::string& text) { assets_.write(ad::AdConfig::getAdConfigFileName(), text); }

    static TorvexServerConfig& config() { return *TorvexServerConfig::getInstance(); }

    TestAssets assets_;
    FakeJavaSide java_;
    LogCapture log_;
};

TEST_F(TorvexServerConfigTest, ServerReplacesParametersUntilTheFileIsReadAgain) {
    start(configWith({{"LSR", "5"}, {"GV", "14"}}));
    EXPECT_EQ(config().getParametersForKey("GV"), "14");
    EXPECT_TRUE(config().isGameUpdatePrompt());

    // The update replaces the whole set. LSR comes as a number here, so its lookup gives an empty
    // text, and the "5" from the file does not show through.
    config().updateJsonParameters(configWith({{"GV", "12"}, {"LSR", 5}}));
    EXPECT_EQ(config().getParametersForKey("GV"), "12");
    EXPECT_EQ(config().getParametersForKey("LSR"), "");
    EXPECT_FALSE(config().isGameUpdatePrompt());

    config().reloadConfig();
    EXPECT_EQ(config().getParametersForKey("GV"), "14");
}

TEST_F(TorvexServerConfigTest, UnusableUpdateChangesNothing) {
    start(configWith({{"GV", "14"}}));
    // The outer text fails as empty, cut off, of the wrong kind or without parameters. The last
    // three have parameters that are an object, a text with cut JSON, and null.
    for (const char* text : {"", "{", "[]", "7", "{}", R"({"parameters": {"GV": "15"}})",
                             R"({"parameters": "{\"GV\": "})", R"({"parameters": null})"}) {
        config().updateJsonParameters(text);
        EXPECT_EQ(config().getParametersForKey("GV"), "14") << text;
    }
}

// Otherwise no player would ever be sampled, and nobody would know why.
TEST_F(TorvexServerConfigTest, ParametersInAnotherFormAreNamedWithTheRightOne) {
    start(R"({"package": "com.brisvale.test", "parameters": {"LSR": "1000"}})");
    EXPECT_THAT(log_.take(),
                HasSubstr(R"(ad.json/parameters: this must be a text, as in "{\"LSR\": \"1000\"}")"));
    // LSR is a text and GTSR a number, so the message must name GTSR alone.
    start(configWith({{"LSR", "1000"}, {"GTSR", 1000}}));
    EXPECT_THAT(log_.take(),
                AllOf(HasSubstr("ad.json/parameters/GTSR: this must be"), Not(HasSubstr("/LSR"))));

    // Neither correct parameters nor a file without any may cause a message.
    start(configWith({{"LSR", "1000"}}));
    start(R"({"package": "com.brisvale.test"})");
    EXPECT_EQ(log_.take(), "");
}

TEST_F(TorvexServerConfigTest, SamplingIsDecidedOnce) {
    // 1000 and 0 give the states 1 and 0 here. The second start swaps them, and the states must
    // stay as they were first decided.
    start(configWith({{"LSR", "1000"}, {"GTSR", "0"}}));
    EXPECT_EQ(TorvexFile::getInstance()->getLevelStatisticsUserState(), 1);
    EXPECT_EQ(TorvexFile::getInstance()->getGTStatisticsUserState(), 0);

    start(configWith({{"LSR", "0"}, {"GTSR", "1000"}}));
    EXPECT_EQ(TorvexFile::getInstance()->getLevelStatisticsUserState(), 1);
    EXPECT_EQ(TorvexFile::getInstance()->getGTStatisticsUserState(), 0);
}

TEST_F(TorvexServerConfigTest, UpdateIsDemandedOnlyWithAPackage) {
    // Neither half is enough: first "1" comes without a package, then a package comes with "01",
    // which does not count as "1".
    start(configWith({{"IFU", "1"}, {"FUTPN", ""}}));
    config().updateJsonParameters(configWith({{"IFU", "01"}, {"FUTPN", "com.newer"}}));
    EXPECT_TRUE(java_.callsOf("forceUpdateGame").empty());

    config().updateJsonParameters(configWith({{"IFU", "1"}, {"FUTPN", "com.newer"}}));
    // The assertion ends the test if there was no call, because the next line reads the first one.
    ASSERT_EQ(java_.callsOf("forceUpdateGame").size(), 1);
    EXPECT_EQ(std::get<std::string>(java_.callsOf("forceUpdateGame")[0].arguments[0]), "com.newer");
}

TEST_F(TorvexServerConfigTest, UnreadableFileEndsTheAppAndKeepsWhatWasRead) {
    start("{");
    EXPECT_EQ(config().getJsonServerConfig(), Json(""));
    ASSERT_EQ(java_.callsOf("showDialog").size(), 1);
    EXPECT_EQ(std::get<std::string>(java_.callsOf("showDialog")[0].arguments[1]),
              "配置文件读取错误(ad.json)");
    EXPECT_EQ(TorvexFile::getInstance()->getLevelStatisticsUserState(), 0);

    // A readable file comes first, so that the empty one after it has something to leave in place.
    start(R"({"ads": [1]})");
    start("");
    EXPECT_EQ(config().getJsonServerConfig(), Json({{"ads", {1}}}));
}

TEST_F(TorvexServerConfigTest, TheAppsOwnFileCountsIfAnUpdateHasBroughtADamagedOne) {
    const TemporaryFolder package;
    package.write("ad.json", configWith({{"GV", "14"}}));
    // The root must point to the folder with the good file before `start` writes the damaged one
    // and has it read.
    engine::FileUtils::getInstance()->setAssetRoot(package.path());
    start("{");
    EXPECT_EQ(config().getParametersForKey("GV"), "14");
    EXPECT_TRUE(java_.callsOf("showDialog").empty());
}

TEST_F(TorvexServerConfigTest, OfferedUpdateLeadsToTheNamedPackageOrTheOwn) {
    start(configWith({{"GVPN", "com.newer"}}));
    config().gameUpdateToStore();
    // This update drops GVPN, so the second offer names com.brisvale.test instead of com.newer.
    config().updateJsonParameters(configWith(Json::object()));
    config().gameUpdateToStore();
    const auto calls = java_.callsOf("showUpdateGameDialog");
    ASSERT_EQ(calls.size(), 2);
    EXPECT_EQ(std::get<std::string>(calls[0].arguments[0]), "com.newer");
    EXPECT_EQ(std::get<std::string>(calls[1].arguments[0]), "com.brisvale.test");
}

}  // namespace
