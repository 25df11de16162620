/*
 * Checks what is counted for a player who starts, fails, quits, replays and finishes levels, and
 * which reports about it reach the server. The counters are kept for each player, while reports
 * need the player to be chosen with setLevelStatisticsUser(). A test drives levels_ as a game
 * would, moves the clock between the calls, and then reads the stored values or the bodies that
 * the server received. Several figures in a report change only after the server has accepted an
 * earlier one, so the order of answers and calls matters.
 */
#include "torvex_sdk/TorvexClass/statistics/TorvexLevelStatistics.h"

#include <gmock/gmock.h>

#include "engine/settings/SettingsStore.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/HttpServer.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/SteppedEngine.h"
#include "torvex_sdk/TorvexClass/TorvexSdk.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/config/TorvexUserData.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/statistics/tables/LevelActionStatistics.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/UrlEncodeHelper.h"

using namespace std::chrono_literals;

namespace {

/// A player in level set 3, and the server of the level statistics.
class TorvexLevelStatisticsTest : public testing::Test {
protected:
    static constexpr int now = FakeClock::start.count();

    TorvexLevelStatisticsTest() {
        // Both addresses lead to the same server, so its list of requests holds both kinds.
        device_.write("package/app.txt", "version = 3\n[server]\nlevel_statistics = " + server_.url() +
                                             "\nunity_ads = " + server_.url() + "\n");
        java_.answer("getCurrentLanguage", std::string("fr"));
        TorvexPlatform::setStringForKey("RandomUUID", "user");
        // The launch lies 1000 seconds back, which makes 1090 in a report that is sent 90 seconds
        // later.
        TorvexPlatform::setIntForKey("TorvexFirstLaunchSec", now - 1000);
        TorvexPlatform::setIntForKey("StatisticsFirstVersionCode", 9);
    }

    /// Waits for a number of requests, and returns the last one.
    HttpServer::Request request(size_t number) {
        EXPECT_TRUE(engine_.stepUntil([&] { return server_.requests().size() >= number; }));
        return server_.requests().back();
    }

    /// Returns the body of a request with this report.
    static std::string body(const std::string& act, const std::string& report) {
        // Only the report itself is encoded; the brackets around it stay as they are.
        return "act=" + act + "&data=[" + UrlEncodeHelper::url_encode(report) + "]&test=1";
    }

    HttpServer server_;
    FakeDevice device_;
    MemorySettings settings_;
    FakeJavaSide java_;
    SteppedEngine engine_;
    TorvexFile* const file_ = TorvexFile::getInstance();
    TorvexLevelStatistics* const levels_ = TorvexLevelStatistics::getInstance();
};

TEST_F(TorvexLevelStatisticsTest, ReportsALevelUntilTheServerHasAccepted) {
    int figure = 30;
    // The keys get 31 to 38 in this order. The different values show in the expected report which
    // figure went where: the last one, 38, stands behind the versions 3 and 9.
    for (const char* key : {"TotalAdShowNum", "TotalInterstitialAdClickNum", "TotalBannerAdClickNum",
                            "TotalInterstitialAdValidClickNum", "TotalInterstitialAdValidClickNum0",
                            "TotalInterstitialAdValidClickNum1", "TotalInterstitialAdClickNum0",
                            "TotalInterstitialAdClickNum1"})
        TorvexPlatform::setIntForKey(key, ++figure);
    file_->setLevelStatisticsUser(true);
    file_->addLevelFailNum(11);
    file_->addLevelFailNum(11);
    file_->setLevelAdClick(11, 4);
    // Only 9 is a valid index here, and its 79 ends the list "f". The values 69 and 80 for the
    // indexes beside the range must not appear there.
    for (const int index : {-1, 9, 10})
        levels_->setLevelGameSpareForIndex(index, 70 + index);
    // The player has six of these, 0 to 5. Index 0 shows up as 80 in "g", followed by five zeros,
    // and the other two are dropped.
    for (const int index : {-1, 0, 6})
        levels_->setPlayerGameSpareForIndex(index, 80 + index);

    // A refusal: the report of the start arrives but does not count as delivered. Therefore the
    // report of the finish still carries the device in "h".
    server_.answer({.body = R"({"status":0})"});
    levels_->levelStart_statistics(3, 12);
    EXPECT_EQ(request(1).path, "/appfloor/selfpush/gameframe/www/wwwroot/gateway.php");
    // Lets the game read the refusal before the server begins to accept.
    engine_.step(10);
    engine_.clock().advance(90s);
    server_.answer({.body = R"({"status":1})"});
    levels_->levelFinish_statistics(3, 12, 20, 4500, 2, 8, 75, "the moves", {});

    const std::string record = TorvexTool::getInstance()->compress("the moves");
    EXPECT_EQ(request(2).method, "POST");
    EXPECT_EQ(
        request(2).body,
        body("203", R"({"f":[12,12,3,2,1,90,1090,20,4500,2,8,75,1,4,1,0,0,0,0,0,0,0,0,0,0,0,0,0,0,79],)"
                    R"("g":["user",13,31,32,75,12,1090,0,33,34,35,36,37,80,0,0,0,0,0,1700006400,3,9,38,0],)"
                    R"("h":["13","Test Phone","1080x2400","fr","DE"],"p":"com.brisvale.test",)"
                    R"("r":")" +
                        record + R"(","rl":12})"));

    ASSERT_TRUE(engine_.stepUntil([&] { return file_->isDeviceInfoSendFinished_levelStatistics(); }));
    // The start was refused, so it is still the first of its kind to report, whereas the finish
    // has been accepted.
    EXPECT_TRUE(file_->getFirstLevelState(3, 12, LEVEL_STATE_START));
    EXPECT_FALSE(file_->getFirstLevelState(3, 12, LEVEL_STATE_FINISH));
    // The clicks of level 11 travelled with the report on level 12. After its acceptance they are
    // cleared, and the level is marked as sent, which makes the later 6 clicks "not the first".
    EXPECT_EQ(file_->getLevelAdClick(11), 0);
    EXPECT_EQ(file_->getLevelAdClickSend(11), 1);

    file_->setLevelAdClick(11, 6);
    levels_->levelFinish_statistics(3, 12, 20, 4500, 2, 8, 75, "", {});
    const std::string repeated = UrlEncodeHelper::url_decode(request(3).body);
    EXPECT_THAT(repeated, testing::HasSubstr(R"("f":[12,12,3,2,0,)")) << "not the first win";
    EXPECT_THAT(repeated, testing::HasSubstr(",75,1,6,0,")) << "not the first clicks";
    // Says that the server has a record of level 13, so the moves passed below are left out.
    file_->setSendScreenRecordFinished(13);
    levels_->levelQuit_statistics(3, 13, 0, 75, "the moves", {});
    const std::string last = UrlEncodeHelper::url_decode(request(4).body);
    EXPECT_THAT(last, testing::Not(testing::HasSubstr("\"h\"")));
    EXPECT_THAT(last, testing::Not(testing::HasSubstr("\"r\"")))
        << "The record of that level is there already.";
    EXPECT_THAT(last, testing::HasSubstr(R"("f":[13,12,3,4,1,0,)")) << "It was never started.";
}

TEST_F(TorvexLevelStatisticsTest, CountsLevelsOfEveryPlayer) {
    levels_->levelStart_statistics(3, 5);
    EXPECT_EQ(levels_->getCurEnterLevelTimeSec(), now);
    EXPECT_EQ(TorvexUserData::getInstance()->getCurLevel(), 5);
    EXPECT_EQ(file_->getMaxLevel(), 5);
    engine_.clock().advance(10s);
    // A replay clears the time of entry but adds no seconds yet. The failure that follows adds the
    // 10 seconds since the start.
    levels_->levelReplay_statistics(3, 5, 0, 100, "", {});
    EXPECT_EQ(levels_->getCurEnterLevelTimeSec(), -1);
    EXPECT_EQ(file_->getLevelTotalTimeSec(), 0) << "a replay does not end the level";

    levels_->levelFail_statistics(3, 5, 0, 100, "", {});
    // Started and left at the same moment, so the total stays at 10 seconds.
    levels_->levelStart_statistics(3, 5);
    levels_->levelQuit_statistics(3, 5, 0, 100, "", {});
    EXPECT_EQ(file_->getMaxLevel(), 5);
    EXPECT_EQ(file_->getLevelTotalTimeSec(), 10);
    levels_->levelFinish_statistics(3, 5, 9, 100, 1, 0, 100, "", {});
    // Finishing level 5 opens level 6, while failing and quitting left the highest level at 5.
    EXPECT_EQ(file_->getMaxLevel(), 6);
    EXPECT_EQ(file_->getLevelFailNum(5), 1);
    EXPECT_EQ(file_->getLevelQuitNum(5), 1);
    EXPECT_EQ(file_->gLSN(), 2);
    EXPECT_EQ(file_->gLFN(), 1);

    levels_->levelStart_statistics(3, 2);
    EXPECT_EQ(TorvexUserData::getInstance()->getCurLevel(), 2) << "Players may go back.";
    EXPECT_EQ(TorvexUserData::getInstance()->getMaxLevel(), 6);

    // Nothing is sent before this player is chosen for the reports.
    levels_->statistics_uploadReplay(1, 2, REPLAY_STATE(3), "the moves", {});
    engine_.step(10);
    file_->setLevelStatisticsUser(true);
    levels_->levelStart_statistics(3, 77);
    // The first request of the whole test is about level 77, so the levels played before and the
    // replay above were not kept for later.
    EXPECT_THAT(UrlEncodeHelper::url_decode(request(1).body), testing::HasSubstr(R"("rl":77)"));
    EXPECT_EQ(server_.requests().size(), 1);
}

TEST_F(TorvexLevelStatisticsTest, ALevelThatStaysOpenOvernightIsNotPlayedMeanwhile) {
    file_->setLevelStatisticsUser(true);
    levels_->levelStart_statistics(3, 5);
    engine_.clock().advance(60s);
    TorvexSdk::getInstance()->enterBackground();
    engine_.clock().advance(8h);
    TorvexSdk::getInstance()->enterForeground();
    engine_.clock().advance(30s);
    levels_->levelFinish_statistics(3, 5, 9, 100, 1, 0, 100, "", {});
    // 60 seconds before the night and 30 after it; the 8 hours in the background are left out.
    EXPECT_EQ(file_->getLevelTotalTimeSec(), 90);
    EXPECT_EQ(LevelActionStatistics::getInstance()->getTotalLevelPlayTime(), 90);
    std::vector<std::string> reports;
    ASSERT_TRUE(engine_.stepUntil([&] {
        // The condition is evaluated again on each step, so the list has to be built anew.
        reports.clear();
        for (const HttpServer::Request& request : server_.requests())
            reports.push_back(UrlEncodeHelper::url_decode(request.body));
        return reports.size() == 2;
    }));
    // The start and the finish may arrive in either order, so only the presence of the second is
    // checked.
    EXPECT_THAT(reports, testing::Contains(testing::HasSubstr(R"("f":[5,12,3,2,1,90,)")));
}

TEST_F(TorvexLevelStatisticsTest, AStartCanBeReportedWithoutAnAttempt) {
    const auto* const attempts = LevelActionStatistics::getInstance();
    file_->setLevelStatisticsUser(true);
    // Sends the same kind of report as a start, but writes no attempt into the table, as the two
    // queries show.
    levels_->statistics_event_with_level(3, 5);
    EXPECT_THAT(UrlEncodeHelper::url_decode(request(1).body), testing::HasSubstr(R"("rl":5)"));
    EXPECT_THAT(attempts->_queryLevelAction(5, 5), testing::IsEmpty());
    levels_->levelStart_statistics(3, 5);
    EXPECT_THAT(attempts->_queryLevelAction(5, 5), testing::SizeIs(1));
}

TEST_F(TorvexLevelStatisticsTest, AReportIsAnOccasionToRepeatConversions) {
    // A session that is still to be reported. The report of the level sets off its delivery, after
    // which the log is empty.
    settings_.values["UnityEventsSaveKey_SessionTsLog"] = std::string("100*");
    for (const char* key : {"adsource_idfa_real", "UnityEventsSaveKey_CampaignId",
                            "UnityEventsSaveKey_GameRid", "UnityEventsSaveKey_GameId"})
        settings_.values[key] = std::string("id");
    file_->setLevelStatisticsUser(true);
    levels_->levelStart_statistics(3, 5);
    EXPECT_TRUE(engine_.stepUntil([] {
        return engine::SettingsStore::getInstance()
            ->getStringForKey("UnityEventsSaveKey_SessionTsLog")
            .empty();
    }));
}

TEST_F(TorvexLevelStatisticsTest, UploadsAReplay) {
    file_->setLevelStatisticsUser(true);
    // The first two numbers of the list change places in the report, 12 before 11, and the others
    // keep their order. The leading 1700006400 is a midnight in UTC, not the moment of the upload.
    levels_->statistics_uploadReplay(1, 2, REPLAY_STATE(3), "", {11, 12, 13, 14, 15, 16, 17, 18});
    EXPECT_EQ(request(1).body,
              body("301", R"({"p":"com.brisvale.test",)"
                          R"("p_i":[1700006400,"user",12,1,2,3,12,11,13,14,15,16,17,18],"r":""})"));
}

/// The clocks were put forward from 2 to 3 o'clock, eleven hours ago.
struct FirstDayOfSummerTime : FakeClock {
    // One hour ahead of UTC until the change and two hours since then.
    int utcOffsetSeconds(int64_t time) override { return time < start.count() - 11 * 3600 ? 3600 : 7200; }
};

TEST_F(TorvexLevelStatisticsTest, TheDayOfTheFirstReplayBeginsAtMidnight) {
    const FirstDayOfSummerTime clock;
    file_->setLevelStatisticsUser(true);
    levels_->statistics_uploadReplay(1, 2, REPLAY_STATE(3), "", {});
    // It is 14:00 on the new time, but only 13 hours have passed since midnight. Taking 14 hours
    // off would give 23:00 of the day before, so the offset that was valid at midnight has to be
    // used.
    EXPECT_EQ(TorvexPlatform::getLongForKey("UploadReplayFirstTime", 0), now - 13 * 3600);
}

}  // namespace
