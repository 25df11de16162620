#include "torvex_sdk/TorvexClass/TorvexSdk.h"

#include <algorithm>
#include <thread>

#include <gmock/gmock.h>

#include "engine/schedule/TaskPool.h"
#include "engine_ext/storage/SQLiteManager.h"
#include "kvstore/Store.h"
#include "services/TokenKey.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/HttpServer.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/SteppedEngine.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthStatistic.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/OrvAdLayerController.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/config/TorvexUserData.h"
#include "torvex_sdk/TorvexClass/eventlog/EventLog.h"
#include "torvex_sdk/TorvexClass/eventlog/OrvEventStorage.h"
#include "torvex_sdk/TorvexClass/game/GameContext.h"
#include "torvex_sdk/TorvexClass/game/TorvexDelegate.h"
#include "torvex_sdk/TorvexClass/hotupdate/HotUpdateController.h"
#include "torvex_sdk/TorvexClass/hotupdate/HotUpdateStateFile.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/statistics/tables/TorvexAdStatistics.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"
#include "torvex_sdk/TorvexClass/tools/UrlEncodeHelper.h"

using namespace std::chrono_literals;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

/// A newly installed app, and the server that its SDK asks for ad settings.
class TorvexSdkTest : public testing::Test, protected TorvexDelegate {
protected:
    TorvexSdkTest() {
        writeConfig("[server]\nsdk_config = " + server_.url());
        device_.write("package/ad.json", "{}");
        device_.write("package/iap.json", R"({"products": {"coins": {"type": "consumable", "price": 1}}})");
        device_.write("package/sdk_event.json", R"({"activated": {"ANA_kAppStart": true,
            "ANA_kAppOnPause": true, "ANA_kAppOnResume": true}})");
    }

    void writeConfig(const std::string& sections) {
        device_.write("package/app.txt", "version = 3\n[ab_test]\ngroup = 4\n" + sections + "\n");
    }

    /// Makes a hot update that has replaced "app.txt" a part of the installed app.
    void installUpdate(const std::string& appTxt) {
        device_.write("device/tx_hot_update/settings/app.txt", appTxt);
        TXHotUpdate::LocalState state;
        TXHotUpdate::LocalPatchInfo* const patch = state.add_patches();
        patch->set_patchname("settings");
        patch->set_version(1);
        TXHotUpdate::serializeHotUpdateState(
            state, device_.path("device/tx_hot_update/tx_hot_update_local_state.bin"));
    }

    /// Starts the SDK as the game does.
    TorvexSdk* start() {
        sdk_->setLogMode(false);
        sdk_->init(this, 3, 2);
        return sdk_;
    }

    /// Returns those of the named calls to Java that were made since the last time, in their order. A call is
    /// named after its method, or its method and first argument.
    std::vector<std::string> takeCalls(const std::vector<std::string>& names) {
        std::vector<std::string> found;
        for (const FakeJavaSide::Call& call : java_.calls()) {
            const std::string* const argument =
                call.arguments.empty() ? nullptr : std::get_if<std::string>(&call.arguments[0]);
            for (const std::string& name : {call.method, call.method + " " + (argument ? *argument : "")})
                if (std::count(names.begin(), names.end(), name) > 0)
                    found.push_back(name);
        }
        java_.forgetCalls();
        return found;
    }

    const TorvexDelegate* delegate() const { return this; }

    void torvexInterstitialAdCallback(const std::string& /*text*/) override {}
    void torvexInterstitialAdOpen() override { isCovered_ = true; }
    void torvexInterstitialAdClose() override { isCovered_ = false; }

    HttpServer server_;
    FakeDevice device_;
    MemorySettings settings_;
    FakeJavaSide java_;
    LogCapture log_;
    SteppedEngine engine_;
    TorvexSdk* const sdk_ = TorvexSdk::getInstance();
    bool isCovered_ = false;
};

TEST_F(TorvexSdkTest, StartsTheServicesInOrder) {
    writeConfig("[init_sdk]\ntiktok = yes\n");
    const std::vector<std::string> order = {
        "setLogMode",  // to the store
        "setLogMode",
        "remoteConfigFetchAndActivate",
        "setGameLaunchFinished",
        "setIntForKey TorvexFirstLaunchMin",
        "setIntForKey TorvexFirstLaunchSec",
        "setIntForKey StatisticsFirstVersionCode",
        "setIntForKey TorvexLoginGameNum",
        "setIntForKey isNewUser_1",
        "SendGoogleAnalyticsEventLog ANA_kAppStart",
        "loadIAPConfig",
        "initTiktokSDK",
    };
    start();
    EXPECT_EQ(takeCalls(order), order);
    EXPECT_EQ(sdk_->getTorvexDelegate(), delegate());
    EXPECT_EQ(GameContext::getInstance().userGroup, 2);
    EXPECT_EQ(GameContext::getInstance().abTestValue, 4);
    EXPECT_THAT(java_.callsOf("showDialog"), IsEmpty());
}

TEST_F(TorvexSdkTest, TheGameIsToldWhileAHouseAdCoversIt) {
    start();
    OrvAdLayerController::getInstance()->showInterstitial();
    EXPECT_TRUE(isCovered_);
    OrvAdLayerController::getInstance()->closeInterstitial();
    EXPECT_FALSE(isCovered_);
}

TEST_F(TorvexSdkTest, OnlyTheFirstLaunchStartsALevel) {
    start();
    EXPECT_EQ(TorvexFile::getInstance()->gLSN(), 1);
    EXPECT_EQ(TorvexFile::getInstance()->getLoginGameNum(), 1);
}

TEST_F(TorvexSdkTest, TheGameLogsOnlyItsErrors) {
    start();
    torvex::sdkLog().info("not this");
    TorvexTool::getInstance()->getFilePathVector(device_.path("none"));
    EXPECT_THAT(log_.text(), Not(HasSubstr("not this")));
    EXPECT_THAT(log_.text(), HasSubstr("cannot open"));
}

TEST_F(TorvexSdkTest, ALaterLaunchKeepsTheDateOfTheFirst) {
    TorvexPlatform::setIntForKey("isNewUser_1", 1);
    TorvexPlatform::setIntForKey("TorvexFirstLaunchSec", 1'600'000'000);
    TorvexPlatform::setIntForKey("TorvexLoginGameNum", 7);
    start();
    EXPECT_EQ(TorvexFile::getInstance()->gLSN(), 0);
    EXPECT_EQ(TorvexFile::getInstance()->getFirstLaunchSec(), 1'600'000'000);
    EXPECT_EQ(TorvexFile::getInstance()->getLoginGameNum(), 8);
}

TEST_F(TorvexSdkTest, ConversionEventsKnowThePlayersRecordFromTheStart) {
    settings_.values["user_data_gt_214_201"] = R"({"firstLoginTime": 1700000000, "customInt3": 5})";
    device_.write("package/ad_worth_event.json", R"({"events": {"1": {
        "init": {"customInt": {"pos": 3, "value": 5}}, "conditions": {}, "sendingTime": ["gameStart"],
        "sendPlatform": {"tiktok": {"name": "event"}}}}})");
    start();
    EXPECT_EQ(java_.callsOf("sendTiktokEvent").size(), 1);
}

TEST_F(TorvexSdkTest, ReportsAndConversionEventsKnowThePlayersAdsFromTheStart) {
    device_.write("package/ad.json", R"({"ad": {"interstitials": {
        "pools": {"admob": {"ad_unit_list": ["cheap", "dear"]}}, "bidders": {"pangle": {"bid": 7}}}}})");
    device_.write("package/ad_worth_event.json", R"({"events": {"1": {
        "conditions": {"showVideoAd": {"relp": "GE", "value": 1}}, "sendingTime": ["gameStart"],
        "sendPlatform": {"tiktok": {"name": "event"}}}}})");
    TorvexAdStatistics::getInstance();  // creates the table
    SQLiteManager::getInstance()->insertData(
        "INSERT INTO ad_show (time_stamp, type, platform, worth, priority, bid) VALUES "
        "(1, 1, 'admob', 2, 0, 0), (2, 1, 'admob', 4, 1, 0), (3, 2, 'unity', 9, 1, 0);");
    start();
    EXPECT_EQ(java_.callsOf("sendTiktokEvent").size(), 1);
    EXPECT_FALSE(ad::AdUtils::shared()->isInitialized()) << "The player was not asked for consent yet.";
    const ad::AdWorthStatistic* const statistic = ad::AdWorthStatistic::getInstance();
    EXPECT_EQ(statistic->adShow_Max(ad::AdShowType::interstitial, "admob"), 1);
    EXPECT_EQ(statistic->getPriority("bid"), 7);
}

TEST_F(TorvexSdkTest, AsksForAdSettingsAndKeepsThem) {
    const TorvexTool* const tool = TorvexTool::getInstance();
    const std::string settings = R"({"ad":{"a":[1,2]},"parameters":"{\"GV\":\"13\"}"})";
    server_.answer({.body = R"({"data":{"adVersion":"17b","adJson":")" + tool->encrypt(settings) + "\"}}"});
    start();
    ASSERT_TRUE(engine_.stepUntil([] { return TorvexFile::getInstance()->getServerConfigAdVersion() != 0; }));
    EXPECT_EQ(TorvexFile::getInstance()->getServerConfigAdVersion(), 17);
    EXPECT_EQ(TorvexFile::getInstance()->getServerConfig(), settings);

    const std::string asked =
        R"({"sdkVersion":"3","appVersion":"12","adVersion":"0","packname":"com.brisvale.test","uid":")" +
        TorvexFile::getInstance()->getRandomUUID() + "\"}";
    ASSERT_EQ(server_.requests().size(), 1);
    EXPECT_EQ(server_.requests()[0].query, "act=105&data=" + UrlEncodeHelper::url_encode(asked));
}

TEST_F(TorvexSdkTest, UnusableAdSettingsChangeNothing) {
    const TorvexTool* const tool = TorvexTool::getInstance();
    const std::vector<std::string> replies = {
        "",
        "<html>",
        "[1]",
        R"({"data":{"adVersion":"5"}})",
        R"({"data":{"adVersion":"5","adJson":"rubbish"}})",
        R"({"data":{"adVersion":"5","adJson":")" + tool->encrypt("{") + "\"}}",
        // These settings have no ads, but their version counts.
        R"({"data":{"adVersion":"6","adJson":")" + tool->encrypt("{}") + "\"}}",
    };
    for (const std::string& reply : replies) {
        server_.answer({.body = reply});
        const size_t count = server_.requests().size();
        sdk_->requestConfigDataFromServer();
        ASSERT_TRUE(engine_.stepUntil([&] { return server_.requests().size() > count; }));
    }
    ASSERT_TRUE(engine_.stepUntil([] { return TorvexFile::getInstance()->getServerConfigAdVersion() != 0; }));
    EXPECT_EQ(TorvexFile::getInstance()->getServerConfigAdVersion(), 6);
    EXPECT_EQ(TorvexFile::getInstance()->getServerConfig(), "");
}

TEST_F(TorvexSdkTest, CountsThePlayTimeOnce) {
    start();
    engine_.clock().advance(10s);
    sdk_->levelStart(5);
    engine_.clock().advance(30s);
    sdk_->levelEnd(5, 1);
    engine_.clock().advance(2s);
    engine_.clock().setWallTime(FakeClock::start + 24h);
    sdk_->enterBackground();
    EXPECT_EQ(TorvexFile::getInstance()->getGameTotalTimeSec(), 42);
    EXPECT_EQ(TorvexFile::getInstance()->getLevelTotalTimeSec(), 30);
    EXPECT_EQ(TorvexFile::getInstance()->getPlayNumForLevel(5), 1);

    // The time in the background does not count, and nobody plays for a day without a break.
    engine_.clock().advance(1h);
    sdk_->enterForeground();
    sdk_->levelStart(6);
    engine_.clock().advance(24h);
    sdk_->levelEnd(6, 3);
    EXPECT_EQ(TorvexFile::getInstance()->getGameTotalTimeSec(), 42 + 36'000);
    EXPECT_EQ(TorvexFile::getInstance()->getLevelTotalTimeSec(), 30 + 86'400);
    EXPECT_EQ(TorvexUserData::getInstance()->getCurPlayGameTimeSec(), 42 + 36'000);
}

TEST_F(TorvexSdkTest, AnAdIsNoPauseForTheAnalytics) {
    const std::string pause = "SendGoogleAnalyticsEventLog ANA_kAppOnPause";
    const std::string resume = "SendGoogleAnalyticsEventLog ANA_kAppOnResume";
    start();
    sdk_->enterForeground();
    EXPECT_THAT(takeCalls({pause, resume}), IsEmpty());
    sdk_->enterBackground();
    sdk_->enterForeground();
    EXPECT_THAT(takeCalls({pause, resume}), ElementsAre(pause, resume));

    ad::AdUtils::shared()->setAdShowing(true);
    sdk_->enterBackground();
    sdk_->enterForeground();
    EXPECT_THAT(takeCalls({pause, resume}), IsEmpty());
    ad::AdUtils::shared()->setAdShowing(true);
    sdk_->enterBackground();
    ad::AdUtils::shared()->setAdShowing(false);
    sdk_->enterForeground();
    EXPECT_THAT(takeCalls({pause, resume}), ElementsAre(resume));
}

// Android may end the app at any time from then on.
TEST_F(TorvexSdkTest, EventsAreStoredWhenThePlayerLeaves) {
    const TokenKey key;
    writeConfig("[OrvGoolgLog]\ntype = logging_all\nproject_id = candy\nupload_url = " + server_.url() +
                "\ntoken_url = " + server_.url() + "\ntoken_letters = xyz\ntoken_key = <<<END\n" + key.pem() +
                "END");
    start();
    orvlog::sendEvent("last");
    sdk_->enterBackground();
    ASSERT_TRUE(engine_.finishTasks(engine::TaskPool::Queue::Other));
    EXPECT_THAT(orvlog::OrvEventStorage::store()->getStrings("OrvGoogleLogEventsV2"),
                Contains(HasSubstr("\"last\"")));
}

TEST_F(TorvexSdkTest, OffersTheUpdateThatTheServerDemands) {
    start();
    std::thread([] {
        TXHotUpdate::AskForUpdateConfig demand;
        demand.isForce = 1;
        TXHotUpdate::HotUpdateController::getInstance()->askUpgradeObservers.notify(demand);
    }).join();
    EXPECT_THAT(java_.callsOf("showUpdateGameDialog"), IsEmpty());
    engine_.step();
    const std::vector<FakeJavaSide::Call> dialogs = java_.callsOf("showUpdateGameDialog");
    ASSERT_EQ(dialogs.size(), 1);
    EXPECT_THAT(dialogs[0].arguments,
                ElementsAre(FakeJavaSide::Value("com.brisvale.test"), FakeJavaSide::Value(true)));
}

TEST_F(TorvexSdkTest, AnUpdateMayReplaceTheSettingsButNotItsServer) {
    writeConfig("[hot_update]\nhost = " + server_.url("/old"));
    installUpdate("version = 3\n[ab_test]\ngroup = 5\n[hot_update]\nhost = " + server_.url("/new"));
    start();
    EXPECT_EQ(GameContext::getInstance().abTestValue, 5);
    ASSERT_TRUE(engine_.stepUntil([&] { return !server_.requests().empty(); }));
    EXPECT_EQ(server_.requests()[0].path, "/old/hot-update/OnStart");
}

TEST_F(TorvexSdkTest, UnusableSettingsOfAnUpdateAreLeftOut) {
    writeConfig("[hot_update]\nhost = " + server_.url());
    installUpdate("version = 4\n[ab_test]\ngroup = 5\n");
    start();
    EXPECT_EQ(GameContext::getInstance().abTestValue, 4);
}

TEST_F(TorvexSdkTest, AsksForTheDeviceIdUntilItIsKnown) {
    TorvexSdk::requestDeviceId();
    EXPECT_EQ(java_.callsOf("requestDeviceId").size(), 1);
    TorvexFile::getInstance()->setDeviceId("phone");
    TorvexSdk::requestDeviceId();
    EXPECT_EQ(java_.callsOf("requestDeviceId").size(), 1);
}

}  // namespace
