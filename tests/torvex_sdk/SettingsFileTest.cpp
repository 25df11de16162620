/*
 * Checks how JSON settings are read when a hot update and the package may both have the file. The
 * update is tried first and the packaged file takes its place if it is damaged, while settings in
 * use change only if a usable file is found. Mistakes go to the log, without the text of the file.
 */
#include "torvex_sdk/TorvexClass/tools/SettingsFile.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/files/FileUtils.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/TestAssets.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

using testing::AllOf;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

/// The app's packaged files, and those of a hot update, which are found first.
class SettingsFileTest : public testing::Test {
protected:
    SettingsFileTest() { engine::FileUtils::getInstance()->setAssetRoot(package_.path()); }

    TemporaryFolder package_;
    TestAssets update_;
    // A known value, which shows whether a failed read has left the settings alone.
    Json settings_ = {{"from", "before"}};
    LogCapture log_;
};

TEST_F(SettingsFileTest, ThePackagedFileCountsInPlaceOfADamagedUpdate) {
    package_.write("prices.json", R"({"from": "package"})");
    update_.write("prices.json", "{\n  \"from\": \"update\",\n}");
    EXPECT_TRUE(readSettingsFile("prices.json", &settings_));
    EXPECT_EQ(settings_["from"], "package");
    EXPECT_THAT(log_.take(), AllOf(HasSubstr(update_.path("prices.json")), HasSubstr("line 3")));

    settings_["from"] = "before";
    // Unlike readSettingsFile, this does not turn to the packaged file when the update is damaged.
    EXPECT_FALSE(readFirstSettingsFile({"prices.json"}, &settings_));
    EXPECT_EQ(settings_["from"], "before") << "an update must not take the settings in use away";
    EXPECT_THAT(log_.take(), IsEmpty()) << "the mistake was told already";
}

TEST_F(SettingsFileTest, NamesWhatCannotBeUsed) {
    EXPECT_FALSE(readSettingsFile("missing.json", &settings_));
    EXPECT_THAT(log_.take(), HasSubstr("\"missing.json\" is missing"));

    update_.write("list.json", "[1]");
    EXPECT_FALSE(readSettingsFile("list.json", &settings_));
    EXPECT_THAT(log_.take(), AllOf(HasSubstr("list.json"), HasSubstr("no JSON object")));
    EXPECT_EQ(settings_["from"], "before");

    // The quote is never closed, so a parser's message could easily carry the token into the log.
    update_.write("tokens.json", "{\"token\": \"secret}");
    EXPECT_FALSE(readSettingsFile("tokens.json", &settings_));
    EXPECT_THAT(log_.take(), AllOf(HasSubstr("missing closing quote"), Not(HasSubstr("secret"))));
}

}  // namespace
