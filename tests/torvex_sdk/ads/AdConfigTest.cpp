/*
 * Checks how AdConfig chooses the ad configuration file, the mediation and the way of pricing. A
 * test writes app.txt and other files to a fake device, sets what the Java side answers, calls
 * reloadAdConfig() or initAdConfig() and then reads the static members of AdConfig. Remote values
 * take another path: a test puts JSON texts into `remote`, and finishFetch() plays the end of a
 * fetch, whose effects appear in the stored settings and in the analytics events. AdConfig keeps
 * its state between calls, so the order of reloads within a test matters.
 */
#include "torvex_sdk/TorvexClass/AdSource/AdSourceData.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>

#include "engine/files/FileUtils.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/HttpServer.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/SteppedEngine.h"
#include "tests/tools/TestAssets.h"
#include "tests/tools/ZipFile.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/StrategyConfigUtils.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/java/OrvGoogleRemoteConfig.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"

using ad::AdConfig;
using testing::AnyOf;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

/// An app whose player belongs to the test group 0 and the user group 0.
class AdConfigTest : public testing::Test {
protected:
    AdConfigTest() {
        // The key is looked up at each call, so a test can change `remote` at any time. A key that
        // was not set yields an empty string, because operator[] inserts one.
        java.answerBy("getGoogleRemoteConfigString", [this](const FakeJavaSide::Arguments& arguments) {
            return remote[std::get<std::string>(arguments[0])];
        });
        device.write("package/sdk_event.json", R"({"activated": {"Remote_Updated": true}})");
        // Each file names the app's own package, since a file that names another one is not
        // chosen. A test that needs an unusable file writes it itself or, like missing.json,
        // leaves it out.
        for (const char* const name :
             {"all", "app", "facebook", "few", "group", "none", "r", "unknown", "dynamic_ad/ad_worth"})
            device.write("package/" + std::string(name) + ".json", R"({"package": "com.brisvale.test"})");
    }

    // Puts the version line before `sections`, where it belongs to none of them. An empty string
    // gives an app.txt that decides nothing.
    void writeSettings(const std::string& sections) {
        device.write("package/app.txt", "version = 3\n" + sections);
    }
    // Plays the end of a remote fetch. Fill `remote` before the call, because what it holds at
    // that moment counts as the result of the fetch.
    static void finishFetch() {
        orvgoogle::OrvGoogleRemoteConfig::getInstance()->callbackWithFetchActiveFinished();
    }
    /// Returns the properties of each report about a change.
    std::vector<std::string> reports() const {
        std::vector<std::string> found;
        for (const auto& call : java.callsOf("SendGoogleAnalyticsEventLog")) {
            // The first argument is the name of the event, the second its properties as one text.
            // Calls stay recorded, so the result only grows during a test and has to be compared
            // with an earlier size to find new reports.
            if (std::get<std::string>(call.arguments[0]) == "Remote_Updated")
                found.push_back(std::get<std::string>(call.arguments[1]));
        }
        return found;
    }
    // Reads the stored setting and not the member of AdConfig, since a fetch changes the first
    // while the second waits for the next choice. std::get throws if the setting holds something
    // other than an int.
    int storedAlgorithm() { return std::get<int>(settings.values["OrvDypricingAlgoType"]); }

    std::map<std::string, std::string> remote;
    FakeDevice device;
    MemorySettings settings;
    FakeJavaSide java;
    SteppedEngine engine;
};

// Each limit belongs to the smaller devices: 2000 still gets few.json and 2001 does not, 1500 gets
// none.json and 1501 does not. An answer of 0 is treated like plenty of memory, not like very
// little.
TEST_F(AdConfigTest, DevicesWithLittleMemoryHaveFilesOfTheirOwn) {
    writeSettings("[ad_init]\nfile_path_no_ads = none.json\nfile_path_low_memory = few.json\n");
    struct {
        int megabytes;
        const char* file;
    } const cases[] = {
        {0, "ad.json"},     {2001, "ad.json"},   {2000, "few.json"},
        {1501, "few.json"}, {1500, "none.json"}, {1, "none.json"},
    };
    for (const auto& test : cases) {
        // The memory is asked for again at each reload, so one test can go through all sizes.
        java.answer("getTotalMemory", test.megabytes);
        AdConfig::reloadAdConfig();
        EXPECT_EQ(AdConfig::getAdConfigFileName(), test.file) << test.megabytes;
    }
}

TEST_F(AdConfigTest, SomePlayersMayKeepFixedPricesForTheRun) {
    writeSettings("[ad_init]\nfile_path = all.json\nuse_dy_pricing = yes\n");
    for (const bool chosen : {false, true}) {
        TorvexPlatform::setIntForKey("Orv_Ad_Static_forever", chosen ? 1 : 2);
        // Has to run before the reload, which uses its result.
        AdConfig::_checkIsStaticForever();
        AdConfig::reloadAdConfig();
        EXPECT_EQ(AdConfig::_isDynamic, !chosen);
        EXPECT_EQ(AdConfig::getAdConfigFileName(), chosen ? "ad.json" : "all.json");
    }
}

// The list "0,7" contains the player's group 0, so [ab_test_0] is used in place of [ad_init].
// Within that section the memory still decides: 2000 megabytes select few.json and not group.json.
// No section names a mediation, which leaves "inhouse".
TEST_F(AdConfigTest, ATestGroupHasASectionOfItsOwn) {
    writeSettings(
        "[ab_test]\nopen = yes\ngroup = 0,7\n[ad_init]\nfile_path = all.json\n"
        "[ab_test_0]\nfile_path = group.json\nfile_path_low_memory = few.json\nuse_dy_pricing = yes\n");
    java.answer("getTotalMemory", 2000);
    AdConfig::reloadAdConfig();
    EXPECT_EQ(AdConfig::getAdConfigFileName(), "few.json");
    EXPECT_TRUE(AdConfig::_isDynamic);
    EXPECT_EQ(AdConfig::_mediation, "inhouse");
}

// With 1000 megabytes the memory alone would select none.json. An entry for the player's network
// goes before it, and an empty channel uses the entry for unknown ones. "push" has no entry, so
// there the memory decides after all.
TEST_F(AdConfigTest, ThePlayersOfANetworkMayHaveAFileOfTheirOwn) {
    writeSettings(
        "[ad_init]\nfile_path_no_ads = none.json\nfile_path_facebook = facebook.json\n"
        "file_path_unknown = unknown.json\n");
    java.answer("getTotalMemory", 1000);
    const std::pair<const char*, const char*> cases[] = {
        {"", "unknown.json"}, {"facebook", "facebook.json"}, {"push", "none.json"}};
    for (const auto& [channel, file] : cases) {
        adsource::AdSourceData::getInstance()->saveMaxPrioritySource(
            {.fromType = adsource::FROM_ADJUST, .channel = channel});
        AdConfig::reloadAdConfig();
        EXPECT_EQ(AdConfig::getAdConfigFileName(), file) << channel;
    }
}

// A remote entry counts as a whole or not at all. The useless ones are an empty text, broken JSON,
// an array, an entry for group 1 only, one without use_dy_pricing and one whose file_path is a
// number. In each case app.txt decides, and "amm" is not taken over either.
TEST_F(AdConfigTest, TheRemoteConfigurationDecidesFirstIfItIsComplete) {
    writeSettings("[ad_init]\nfile_path = app.json\n");
    for (const char* const useless :
         {"", "[", "[]", R"({"1": {"mediation": "amm", "file_path": "r.json", "use_dy_pricing": true}})",
          R"({"0": {"mediation": "amm", "file_path": "r.json"}})",
          R"({"0": {"mediation": "amm", "file_path": 7, "use_dy_pricing": true}})"}) {
        remote["MediationType"] = useless;
        AdConfig::reloadAdConfig();
        EXPECT_EQ(AdConfig::getAdConfigFileName(), "app.json") << useless;
        EXPECT_FALSE(AdConfig::isAdmobMediation()) << useless;
    }
    remote["MediationType"] = R"({"0": {"mediation": "amm", "file_path": "r.json", "use_dy_pricing": true}})";
    AdConfig::reloadAdConfig();
    EXPECT_EQ(AdConfig::getAdConfigFileName(), "r.json");
    EXPECT_TRUE(AdConfig::isAdmobMediation());
    EXPECT_TRUE(AdConfig::_isDynamic);

    // Without a remote entry app.txt names the file again, and the mediation that came with r.json
    // goes with it.
    remote.clear();
    AdConfig::reloadAdConfig();
    EXPECT_EQ(AdConfig::getAdConfigFileName(), "app.json");
    EXPECT_FALSE(AdConfig::isAdmobMediation());
}

// Whatever is chosen and cannot be read ends the game.
TEST_F(AdConfigTest, AFileThatTheAppDoesNotHaveIsNotChosen) {
    device.write("package/damaged.json", "{");
    device.write("package/foreign.json", R"({"package": "com.other"})");
    for (const std::string file : {"missing.json", "damaged.json", "foreign.json"}) {
        writeSettings("[ad_init]\nfile_path = " + file);
        // The same file is offered by app.txt and by the remote entry, so one reload has to turn
        // down both. The mediation and the pricing of the entry fall together with its file.
        remote["MediationType"] =
            R"({"0": {"mediation": "amm", "use_dy_pricing": true, "file_path": ")" + file + "\"}}";
        AdConfig::reloadAdConfig();
        EXPECT_EQ(AdConfig::getAdConfigFileName(), "ad.json") << file;
        EXPECT_FALSE(AdConfig::isAdmobMediation()) << file;
        EXPECT_FALSE(AdConfig::_isDynamic) << file;
    }
}

// The remote entry is the one that succeeds in the test of complete configurations. Here
// ad_worth.json belongs to another package, and that is enough to refuse the entry, including its
// readable r.json.
TEST_F(AdConfigTest, AServerCannotTurnOnComputedPricesThatTheAppDoesNotHave) {
    writeSettings("");
    remote["MediationType"] = R"({"0": {"mediation": "amm", "file_path": "r.json", "use_dy_pricing": true}})";
    device.write("package/dynamic_ad/ad_worth.json", R"({"package": "com.other"})");
    AdConfig::reloadAdConfig();
    EXPECT_EQ(AdConfig::getAdConfigFileName(), "ad.json");
    EXPECT_FALSE(AdConfig::_isDynamic);
}

// app.txt names no file here, so nothing replaces r.json once the remote entry is gone. Its
// mediation must stay as well, since the two belong together.
TEST_F(AdConfigTest, AFileKeepsItsMediationUntilAnotherFileIsChosen) {
    writeSettings("");
    remote["MediationType"] = R"({"0": {"mediation": "amm", "file_path": "r.json", "use_dy_pricing": true}})";
    AdConfig::reloadAdConfig();
    remote.clear();
    AdConfig::reloadAdConfig();
    EXPECT_EQ(AdConfig::getAdConfigFileName(), "r.json");
    EXPECT_TRUE(AdConfig::isAdmobMediation());
}

TEST_F(AdConfigTest, WhatAFetchBringsIsReportedAndWaitsForTheNextChoice) {
    writeSettings("[ad_init]\nuse_dy_pricing = yes\n");
    AdConfig::initAdConfig();
    const int runType = AdConfig::_dyPricingAlgoRunType;
    // The run type is drawn, so the test accepts both values and builds the expected strategy from
    // the one it finds, such as "dynamic_dc_2".
    EXPECT_THAT(runType, AnyOf(2, 3));
    EXPECT_EQ(AdConfig::_dyPricingAlgorithm, AdConfig::dataCollectionPricing) << "There is no model.";
    const std::string strategy = "dynamic_dc_" + std::to_string(runType);
    EXPECT_EQ(AdConfig::_nowAdStrategyStr, strategy);

    remote["MediationType"] =
        R"({"0": {"mediation": "amm", "file_path": "r.json", "use_dy_pricing": false}})";
    remote["DyPricingConfig"] = R"({"0": {"strategy": "dc", "runType": 9}})";
    // The fetch changes two remote values, the file and the run type, and each gives a report of
    // its own. The current strategy must not change in the middle of a run.
    finishFetch();
    ASSERT_THAT(reports(), SizeIs(2));
    EXPECT_THAT(reports()[0], testing::HasSubstr(R"("orvctm_a_filePath":"r.json")"));
    EXPECT_THAT(reports()[1], testing::HasSubstr(R"("orvctm_a_runtype":9)"));
    EXPECT_EQ(AdConfig::_nowAdStrategyStr, strategy);

    // The reload takes over what the fetch has brought. The run type becomes 9, but the strategy
    // is "static" because the new entry switches computed prices off.
    AdConfig::reloadAdConfig();
    EXPECT_EQ(AdConfig::_dyPricingAlgoRunType, 9);
    EXPECT_EQ(AdConfig::_nowAdStrategyStr, "static");
    finishFetch();
    EXPECT_THAT(reports(), SizeIs(2)) << "Only the first fetch of a run counts.";
}

TEST_F(AdConfigTest, AFetchThatChangesNothingIsNotReported) {
    writeSettings("");
    AdConfig::initAdConfig();
    finishFetch();
    EXPECT_THAT(reports(), IsEmpty());
}

TEST_F(AdConfigTest, ANewModelIsDownloadedBeforeItIsChosen) {
    writeSettings("");
    const std::string archive = makeZip({{"config_rc.json", "{}"}});
    // The MD5 is that of the whole archive, and the remote configuration has to name the same one
    // for the download to be accepted.
    const std::string md5 = TorvexTool::getInstance()->getMD5(archive);
    HttpServer server;
    server.answer({.body = archive});
    AdConfig::initAdConfig();
    remote["DyPricingConfig"] = R"({"0": {"strategy": "rc"}, "RCFiles": {"ver": 4, "md5": ")" + md5 +
                                R"(", "url": ")" + server.url("/model") + "\"}}";
    finishFetch();
    // The end of the fetch only starts the download. The report and the stored algorithm follow
    // while the engine is stepped, once the model has arrived.
    EXPECT_THAT(reports(), IsEmpty());
    ASSERT_TRUE(engine.stepUntil([this] { return !reports().empty(); }));
    EXPECT_EQ(storedAlgorithm(), AdConfig::modelPricing);
    auto* const strategy = ad::StrategyConfigUtils::getInstance();
    EXPECT_EQ(strategy->getModelConfigVersion(), 4);

    // Forgets the version but leaves the files, so the version has to return to 4 without a second
    // request.
    strategy->setModelConfigVersion(0);
    // Begins another run, since only the first fetch of a run counts.
    AdConfig::initAdConfig();
    finishFetch();
    EXPECT_TRUE(engine.stepUntil([strategy] { return strategy->getModelConfigVersion() == 4; }));
    EXPECT_THAT(server.requests(), SizeIs(1)) << "The file is still there.";

    // The number of the lost model once kept it from being downloaded again.
    engine::FileUtils::getInstance()->removeDirectory(device.writablePath() + "dynamic_ad/");
    strategy->updateModelCurVersion();  // as the next launch does
    AdConfig::initAdConfig();
    finishFetch();
    EXPECT_TRUE(engine.stepUntil([strategy] { return strategy->getModelConfigVersion() == 4; }));
    EXPECT_THAT(server.requests(), SizeIs(2));
}

// A model can be unavailable in three ways: no RCFiles at all, an entry without a version, and a
// download that the server answers with 404. Each must end with data collection.
TEST_F(AdConfigTest, WithoutItsModelAnAlgorithmIsNotChosen) {
    writeSettings("");
    HttpServer server;
    server.answer({.status = 404});
    for (const std::string& files : {std::string("null"), std::string(R"({"url": "x", "md5": "y"})"),
                                     R"({"ver": 4, "md5": "0", "url": ")" + server.url("/model") + "\"}"}) {
        remote["DyPricingConfig"] = R"({"0": {"strategy": "rc"}, "RCFiles": )" + files + "}";
        AdConfig::initAdConfig();
        // Stores the other algorithm first, so that the change to data collection can be seen in
        // each round.
        settings.values["OrvDypricingAlgoType"] = AdConfig::modelPricing;
        finishFetch();
        EXPECT_TRUE(engine.stepUntil([this] { return storedAlgorithm() == AdConfig::dataCollectionPricing; }))
            << files;
    }
    EXPECT_EQ(ad::StrategyConfigUtils::getInstance()->getModelConfigVersion(), 0);
}

// The prices that it computes were once given up for good after a failed download.
TEST_F(AdConfigTest, AnInstalledModelStaysInUseWhenANewerOneCannotCome) {
    writeSettings("");
    // Together these files count as an installed model, although each holds only an empty object.
    for (const char* const name : {"config_rc.json", "xgb_banner_admob.txt", "xgb_inter_admob.txt",
                                   "xgb_inter_unity.txt", "xgb_inter_ironsource.txt"})
        device.write("package/dynamic_ad/" + std::string(name), "{}");
    HttpServer server;
    server.answer({.status = 404});
    for (const std::string& files : {std::string(R"({"url": "x", "md5": "y"})"),
                                     R"({"ver": 4, "md5": "0", "url": ")" + server.url("/model") + "\"}"}) {
        // That a fetch has ended is reported with this change.
        remote["DyPricingConfig"] = R"({"0": {"strategy": "rc", "runType": 9}, "RCFiles": )" + files + "}";
        // The run type must differ from the fetched 9 in both rounds. Without this line the second
        // round would find 9 already stored, and no report would show that its fetch has ended.
        settings.values["OrvDypricingAlgoRunType"] = 2;
        AdConfig::initAdConfig();
        const size_t before = reports().size();
        finishFetch();
        ASSERT_TRUE(engine.stepUntil([&] { return reports().size() > before; })) << files;
        EXPECT_EQ(storedAlgorithm(), AdConfig::modelPricing) << files;
    }
}

// The update holds an unreadable all.json and an app.txt that selects it. The name is chosen all
// the same, because the copy that the fixture wrote into the package can be read.
TEST_F(AdConfigTest, ADamagedUpdateOfAFileLeavesThePackagedOneInUse) {
    TestAssets update;
    update.write("all.json", "{");
    update.write("app.txt", "version = 3\n[ad_init]\nfile_path = all.json\n");
    AdConfig::reloadAdConfig();
    EXPECT_EQ(AdConfig::getAdConfigFileName(), "all.json");
}

// A matching package opens no dialog. For a different one the text names the file, then the
// expected package, then the one that was passed in.
TEST_F(AdConfigTest, AFileForAnotherAppEndsThisOne) {
    AdConfig::checkAdConfigPackageName("com.brisvale.test", "ad.json");
    EXPECT_THAT(java.callsOf("showDialog"), IsEmpty());
    AdConfig::checkAdConfigPackageName("com.other", "ad.json");
    ASSERT_THAT(java.callsOf("showDialog"), SizeIs(1));
    EXPECT_EQ(std::get<std::string>(java.callsOf("showDialog")[0].arguments[1]),
              "包名不匹配(ad.json) 期待：com.brisvale.test 得到：com.other");
}

}  // namespace
