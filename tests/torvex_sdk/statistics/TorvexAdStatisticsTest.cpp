/*
 * Checks how shows of ads are stored in a database, what averages, maxima and counts are drawn
 * from them, and what is reported to a server about placements and frequent clicks. The fixture
 * registers three units, and its helper records a show and moves the clock, so that the order and
 * the day of each show are known. The tests of reports share one pattern: let the server fail,
 * wait until the game has noticed, change the answer, then count the requests that follow.
 */
#include "torvex_sdk/TorvexClass/statistics/tables/TorvexAdStatistics.h"

#include <gmock/gmock.h>

#include "engine_ext/storage/SQLiteManager.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/HttpServer.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/Payloads.h"
#include "tests/tools/SteppedEngine.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthStatistic.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"

using ad::AdShowType;
using std::chrono::hours;
using std::chrono::seconds;
using testing::ElementsAre;

namespace {

/// An app with a unit of each show type, whose keys are "banner", "inter" and "video".
class TorvexAdStatisticsTest : public testing::Test {
protected:
    static constexpr int noon = FakeClock::start.count();

    TorvexAdStatisticsTest() {
        // The members are built before this body runs, so ads_ has been fetched already when the
        // address of the server is written.
        device_.write("package/app.txt", "version = 3\n[server]\nstatistics = " + server_.url() + "\n");
        for (const AdShowType type : {AdShowType::banner, AdShowType::interstitial, AdShowType::video}) {
            ad::AdWorthStatistic::getInstance()->insertValueToMap(
                {.adKey = getAdshowTypeString(type), .showType = type, .platform = "ad'mob", .priority = 4});
        }
    }

    /// Records a show, and lets a second pass.
    void show(const std::string& adKey, float price) {
        ads_->recordAdShow(adKey, false, price);
        // Gives each show of a test a time stamp of its own, which the queries for a span of time
        // depend on.
        engine_.clock().advance(seconds(1));
    }

    /// Waits until the server has a number of requests in all, and returns the last ones as path and query.
    std::vector<std::string> requests(size_t all, size_t last) {
        // Waiting for at least this many and then stepping on gives surplus requests a chance to
        // arrive, which the exact comparison below then reports.
        EXPECT_TRUE(engine_.stepUntil([&] { return server_.requests().size() >= all; }));
        engine_.step(30);  // for the replies
        std::vector<std::string> texts;
        const std::vector<HttpServer::Request> requests = server_.requests();
        EXPECT_EQ(requests.size(), all);
        // Needs last to be no larger than the number received, because the unsigned difference
        // would wrap around.
        for (size_t i = requests.size() - last; i < requests.size(); i++)
            texts.push_back(requests[i].path + "?" + requests[i].query);
        // Requests sent together may arrive in either order, so the tests compare them sorted.
        // "testAdPos.php" comes before "testAdPosDay.php", as a dot sorts before a capital letter.
        std::sort(texts.begin(), texts.end());
        return texts;
    }

    /// Waits until the game knows that a request to `page` has failed, and will not be repeated by itself.
    void waitForFailure(const std::string& page) {
        EXPECT_TRUE(
            engine_.stepUntil([&] { return log_.text().find(page + " has failed") != std::string::npos; }));
    }

    LogCapture log_;
    HttpServer server_;
    FakeDevice device_;
    MemorySettings settings_;
    FakeJavaSide java_;
    SteppedEngine engine_;
    // Stands last because members are built in the order of their declaration: the fakes and the
    // engine exist by the time the singleton is fetched.
    TorvexAdStatistics* const ads_ = TorvexAdStatistics::getInstance();
};

TEST_F(TorvexAdStatisticsTest, RecordsAShowWithItsUnit) {
    ads_->recordAdShow("video", true, 1.23456F);
    // No unit has this key, so the show leaves no row; the comparison below expects a single one.
    ads_->recordAdShow("unknown", true, 1);
    const auto rows = SQLiteManager::getInstance()->selectWithValues("SELECT * FROM ad_show").value();
    // The type, network and priority come from the unit, not from the call. The price is rounded
    // to three decimals, 1.23456 to 1.235, and the apostrophe in the network has to survive the
    // SQL.
    const std::vector<SQLiteManager::Value> expected = {int64_t{1}, int64_t{noon}, int64_t{2}, "ad'mob",
                                                        1.235,      int64_t{4},    int64_t{1}};
    EXPECT_THAT(rows, ElementsAre(expected));
}

TEST_F(TorvexAdStatisticsTest, AnswersWhatShowsWereWorth) {
    constexpr AdShowType inter = AdShowType::interstitial;
    EXPECT_EQ(ads_->getAvgPriceOfAdShow(inter, 5), 0);
    EXPECT_EQ(ads_->getMaxPriceOfBeginAdShow(inter, 5), 0);

    for (const float price : {2.0F, 9.0F, 4.0F})
        show("inter", price);
    // Much dearer than the others, so that any answer about interstitials that let it in would be
    // far off.
    show("video", 100);
    engine_.clock().advance(hours(24));
    for (const float price : {0.0F, 6.0F, 8.0F, 1.0F})
        show("inter", price);

    // The plain queries look at the latest shows, here 8 and 1: the average is 4.5 and the maximum
    // 8. Those named after the registration or the beginning look at the earliest, 2 and 9, which
    // gives 5.5.
    EXPECT_FLOAT_EQ(ads_->getAvgPriceOfAdShow(inter, 2), 4.5F);
    EXPECT_FLOAT_EQ(ads_->getMaxPriceOfAdShow(inter, 2), 8);
    EXPECT_FLOAT_EQ(ads_->getAvgPriceOfAdShowAfterRegister(inter, 2), 5.5F);
    EXPECT_FLOAT_EQ(ads_->getMaxPriceOfBeginAdShow(inter, 1), 2);
    // The first two of today that have a worth are 6 and 8, hence 7.
    EXPECT_FLOAT_EQ(ads_->getAvgPriceOfTodayBeginAdSHow(inter, 2), 7) << "a show without worth is left out";
    // The first number is that of days, the second that of shows taken from the start of each day.
    // One day with two shows gives 2 and 9, or 5.5; two days with one show each give 2 and 0, or
    // 1. A show without worth does count here, so all seven give 30 / 7.
    EXPECT_FLOAT_EQ(ads_->getAvgPriceOfAdShowAfterRegisterInDays(inter, 1, 2), 5.5F);
    EXPECT_FLOAT_EQ(ads_->getAvgPriceOfAdShowAfterRegisterInDays(inter, 2, 1), 1);
    EXPECT_FLOAT_EQ(ads_->getAvgPriceOfAdShowAfterRegisterInDays(inter, 9, 9), 30.0F / 7);
    EXPECT_EQ(ads_->getAvgPriceOfAdShowAfterRegisterInDays(inter, 0, 9), 0);
}

TEST_F(TorvexAdStatisticsTest, CountsShows) {
    EXPECT_EQ(ads_->queryAdShowDays(), 0);
    show("inter", 1);
    show("banner", 1);
    show("video", 1);
    engine_.clock().advance(hours(24));
    show("inter", 1);
    show("inter", 1);
    EXPECT_EQ(ads_->queryAdShowCount(AdShowType::interstitial), 3);
    EXPECT_EQ(ads_->queryAdShowCountInDay(AdShowType::interstitial), 2);
    EXPECT_EQ(ads_->queryAdShowCountInDay(AdShowType::video), 0);
    // Both ends of the span belong to it: the interstitial at noon and the video two seconds later
    // count. The banner between them does not, as the next line shows.
    EXPECT_EQ(ads_->queryInterVideoShowCount(noon, noon + 2), 2);
    EXPECT_EQ(ads_->queryInterVideoShowCount(noon + 1, noon + 1), 0);
    EXPECT_EQ(ads_->queryAdShowDays(), 2);
}

TEST_F(TorvexAdStatisticsTest, CountsDaysWhereTheClocksChangeAtMidnight) {
    // Egypt, where the last Friday of April begins at one o'clock.
    setenv("TZ", "EET-2EEST,M4.5.5/0,M10.5.4/24", 1);
    tzset();
    constexpr seconds halfAnHourBefore{1714080600};
    engine_.clock().setWallTime(halfAnHourBefore);
    show("inter", 1);
    show("inter", 1);
    EXPECT_EQ(ads_->queryAdShowDays(), 1);
    // From 23:30 one hour leads to 01:30 of the next day, because the hour after midnight is
    // skipped. That day has no 00:00 at which it could begin.
    engine_.clock().advance(hours(1));
    show("inter", 1);
    EXPECT_EQ(ads_->queryAdShowDays(), 2);
}

TEST_F(TorvexAdStatisticsTest, OpensTheDatabaseAgainIfItTakesNoShow) {
    SQLiteManager::getInstance()->_closeDB();
    // Without a database the count is -1 and the average 0, so a failed count can be told from a
    // count of no shows. The next show opens the database again and is not lost itself.
    EXPECT_EQ(ads_->queryAdShowCount(AdShowType::video), -1);
    EXPECT_EQ(ads_->getAvgPriceOfAdShow(AdShowType::video, 1), 0);
    show("video", 1);
    EXPECT_EQ(ads_->queryAdShowCount(AdShowType::video), 1);
}

TEST_F(TorvexAdStatisticsTest, ReportsThePlacementsThatShowAds) {
    constexpr const char* show = "/other/www/wwwroot/testAdPos.php?packname=com.brisvale.test&pos=";
    constexpr const char* day = "/other/www/wwwroot/testAdPosDay.php?packname=com.brisvale.test&";
    // Comes before the reports are switched on, so it is neither sent nor counted: the next show
    // of this placement is number 1.
    ads_->sendAdPositionShow("win");
    ads_->setOpenAdPositionShowAdStatistics();
    ads_->sendAdPositionShow("win");
    ads_->sendAdPositionShow("win");
    EXPECT_THAT(requests(2, 2), ElementsAre(std::string(show) + "win_1", std::string(show) + "win_2"));

    // The report of a day is repeated until the server has taken it.
    engine_.clock().advance(hours(48));
    server_.answer({.status = 500});
    ads_->sendAdPositionShow("map");
    waitForFailure("testAdPosDay.php");
    // The two shows of "win" on the first day. The day on which this is sent is the third.
    const std::string firstDay = std::string(day) + "times=2&spareDay=1";
    const std::string firstShow = std::string(show) + "map_1";
    // Each of the two requests is tried twice, so four join the two from before.
    EXPECT_THAT(requests(6, 4), ElementsAre(firstShow, firstShow, firstDay, firstDay));
    server_.answer({.body = "1\n"});
    ads_->sendAdPositionShow("map");
    EXPECT_THAT(requests(7, 1), ElementsAre(std::string(show) + "map_2")) << "The server has just failed.";
    engine_.clock().advance(seconds(5));
    ads_->sendAdPositionShow("map");
    EXPECT_THAT(requests(9, 2), ElementsAre(std::string(show) + "map_3", firstDay));
    // Once the answer has been read, the third day is noted as reported, and the next show brings
    // no report of a day.
    ASSERT_TRUE(engine_.stepUntil([] { return TorvexFile::getInstance()->getLastSendAdShowDay() == 3; }));
    ads_->sendAdPositionShow("map");
    EXPECT_THAT(requests(10, 1), ElementsAre(std::string(show) + "map_4"));
}

TEST_F(TorvexAdStatisticsTest, ReportsOnceThatAPlayerOftenClicks) {
    TorvexFile* const file = TorvexFile::getInstance();
    file->setDeviceId("id");
    // Nine clicks are one too few: had the first call sent anything, the number of requests below
    // would not fit.
    for (int i = 0; i < 9; i++)
        file->addTotalInterstitialAdClickNum();
    ads_->sendAdVipUser();
    file->addTotalInterstitialAdClickNum();
    server_.answer({.status = 500});
    ads_->sendAdVipUser();
    waitForFailure("gateway.php");
    const std::string request = requests(2, 1).at(0);
    const std::string address = "/other/www/wwwroot/gateway.php?act=301&data=";
    ASSERT_TRUE(request.starts_with(address)) << request;
    EXPECT_EQ(unscramble(request.substr(address.size())), R"({"gghm":"id","pn":"com.brisvale.test"})");

    server_.answer({.body = R"({"status":1})"});
    // Comes too soon after the failure and sends nothing. Five seconds later the same call sends
    // the third request, and after its acceptance a further call is without effect.
    ads_->sendAdVipUser();
    engine_.clock().advance(seconds(5));
    ads_->sendAdVipUser();
    ASSERT_TRUE(engine_.stepUntil([&] { return file->getAdVipUserSend(); }));
    ads_->sendAdVipUser();
    engine_.step(30);
    EXPECT_EQ(server_.requests().size(), 3);
}

}  // namespace
