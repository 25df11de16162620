#include <gtest/gtest.h>

#include <fstream>

#include "engine/files/FileUtils.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/TestAssets.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"

namespace {

TEST(SampleSettingsTest, LetTheAppRun) {
    const TestAssets assets;
    FakeJavaSide java;
    java.answer("getPackageName", std::string("com.brisvale.desktop"));
    engine::FileUtils::getInstance()->addSearchPath(BRISVALE_SAMPLE_FILES);

    const TorvexAppConfig config;
    config.getGoogleS2SDeviceToken();
    config.getGoogleS2SLinkId();
    ad::AdUtils::shared()->passGDPRCheck();
    EXPECT_TRUE(ad::AdUtils::shared()->isInitialized());
    EXPECT_TRUE(java.callsOf("showDialog").empty());
}

TEST(SampleSettingsTest, NameNoServer) {
    std::ifstream file(BRISVALE_SAMPLE_FILES "app.txt");
    int lines = 0;
    for (std::string line; std::getline(file, line); ++lines) {
        // All addresses have a scheme, except that of the time server.
        const bool isAddress = line.find("//") != std::string::npos || line.starts_with("ntp_host");
        EXPECT_TRUE(line.starts_with(';') || !isAddress) << line;
    }
    EXPECT_GT(lines, 0);
}

}  // namespace
