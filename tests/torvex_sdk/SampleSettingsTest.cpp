/*
 * Reads the sample settings files with the SDK's own code and checks that they can be used as they
 * are. The fixture adds their folder to the search path and fakes the Java side, where a fatal
 * complaint would arrive as a showDialog call, while lesser mistakes go to the log. The last test
 * reads app.txt as plain lines instead, to look for addresses.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "engine/files/FileUtils.h"
#include "engine_ext/storage/DataSyncConfig.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/TestAssets.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdRule.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"

namespace {

class SampleSettingsTest : public testing::Test {
protected:
    SampleSettingsTest() {
        java.answer("getPackageName", std::string("com.brisvale.desktop"));
        engine::FileUtils::getInstance()->addSearchPath(BRISVALE_SAMPLE_FILES);
    }

    MemorySettings settings;
    TestAssets assets;
    FakeJavaSide java;
};

TEST_F(SampleSettingsTest, LetTheAppRun) {
    const TorvexAppConfig config;
    // The results do not matter: a missing credential would open a dialog, which the last
    // expectation would find.
    config.getGoogleS2SDeviceToken();
    config.getGoogleS2SLinkId();
    ad::AdUtils::shared()->passGDPRCheck();
    EXPECT_TRUE(ad::AdUtils::shared()->isInitialized());
    EXPECT_TRUE(java.callsOf("showDialog").empty());
}

TEST_F(SampleSettingsTest, TellWhatTheAdsAreWorth) {
    settings.values["awu_2oi2_ci1"] = std::string("DE");
    ad::AdUtils* const ads = ad::AdUtils::shared();
    ads->passGDPRCheck();
    for (const ad::AdFrontEnd* const frontEnd : std::initializer_list<ad::AdFrontEnd*>{
             ads->getBannerAdUtils(), ads->getInterstitialUtils(), ads->getVideoUtils()}) {
        // With an empty pool the loop below would check nothing and pass.
        ASSERT_FALSE(frontEnd->getAllPoolMap().empty());
        for (const ad::AdPoolItem& unit : frontEnd->getAllPoolMap())
            EXPECT_GT(ad::AdWorthUtils::getInstance()->getEcpmForAdKey(unit.adKey), 0) << unit.adKey;
    }
    EXPECT_GT(ad::AdWorthUtils::getInstance()->getBidderDefaultEcpm("test_interstitial_bid"), 0);
    EXPECT_TRUE(java.callsOf("showDialog").empty());
}

TEST_F(SampleSettingsTest, HaveNoMistakesInRulesAndEvents) {
    // Has to exist before the two singletons are first used, as they may complain while they are
    // created.
    const LogCapture log;
    EXPECT_EQ(ad::AdRule::getInstance()->getGroupName(), "beginners");
    ad::event::AdWorthEventUtils::getInstance();
    EXPECT_EQ(log.text(), "");
}

TEST_F(SampleSettingsTest, KeepHouseAdsAndMergedPicturesOutOfTheSave) {
    const DataSyncConfig config(engine::FileUtils::getInstance()->getStringFromFile("data_sync_config.json"));
    for (const char* file : {"houseAds/promo_1/bg.png", "houseAdArchives/a.zip", "mergeTexture/map.webp"})
        EXPECT_TRUE(config.staysOnDevice(file)) << file;
    // The counterexample: without it, settings that keep each file on the device would pass.
    EXPECT_FALSE(config.staysOnDevice("database.db"));
}

TEST_F(SampleSettingsTest, NameNoServer) {
    // The macro is a string literal joined to the name by the compiler, so it has to end with a
    // separator.
    std::ifstream file(BRISVALE_SAMPLE_FILES "app.txt");
    // A file that cannot be opened yields no line, and the loop would pass unnoticed without this
    // count.
    int lines = 0;
    for (std::string line; std::getline(file, line); ++lines) {
        // All addresses have a scheme, except that of the time server.
        const bool isAddress = line.find("//") != std::string::npos || line.starts_with("ntp_host");
        // An address may stand in a comment: "; ntp_host = x" passes, while "ntp_host = x" fails.
        EXPECT_TRUE(line.starts_with(';') || !isAddress) << line;
    }
    EXPECT_GT(lines, 0);
}

}  // namespace
