#include <gtest/gtest.h>

#include <fstream>

#include "engine/files/FileUtils.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/TestAssets.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/config/TorvexServerConfig.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace {

TEST(SampleSettingsTest, LetTheAppRun) {
    const TestAssets assets;
    const FakeJavaSide java;
    engine::FileUtils::getInstance()->addSearchPath(BRISVALE_SAMPLE_FILES);

    const TorvexAppConfig config;
    config.getGoogleS2SDeviceToken();
    config.getGoogleS2SLinkId();
    TorvexServerConfig::getInstance()->init(0);
    EXPECT_TRUE(TorvexServerConfig::getInstance()->getJsonServerConfig().is_object());
    EXPECT_TRUE(java.callsOf("showDialog").empty());
}

TEST(SampleSettingsTest, NameNoServer) {
    std::ifstream file(BRISVALE_SAMPLE_FILES "app.txt");
    int lines = 0;
    for (std::string line; std::getline(file, line); ++lines) {
        const bool isComment = line.starts_with(';');
        EXPECT_TRUE(isComment || line.find("//") == std::string::npos) << line;
    }
    EXPECT_GT(lines, 0);
}

}  // namespace
