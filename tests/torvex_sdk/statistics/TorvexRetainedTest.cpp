/*
 * Checks the reports that tell a server whether and when a player returns, and the records on the
 * device behind them. A device without the server's time asks for it first; after that a large
 * report is due, and on later days a small one about the last day of play. The server in the
 * fixture counts down failures and refusals, and the tests watch what is repeated, held back or
 * replaced. To show that nothing was sent, a test posts a text of its own and checks the number
 * under which it arrives. The last three tests use the records alone, without server or engine.
 */
#include "torvex_sdk/TorvexClass/statistics/retained/TorvexRetained.h"

#include <atomic>

#include <fmt/format.h>
#include <gmock/gmock.h>

#include "engine/app/Director.h"
#include "engine/events/EventDispatcher.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/HttpServer.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/SteppedEngine.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourceUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthStatistic.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/net/TorvexNet.h"
#include "torvex_sdk/TorvexClass/statistics/retained/RetainedRecord.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTUser.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/UrlEncodeHelper.h"

using namespace std::chrono_literals;

namespace {

/// A new player, and the server that the reports go to. Its clock is ten seconds behind.
class TorvexRetainedTest : public testing::Test {
protected:
    static constexpr int now = FakeClock::start.count();
    // Days are counted as whole days of UTC since 1970, as the integer division gives them.
    static constexpr int today = now / 86400;
    // Differs from the clock of the device, so that a report shows which of the two it has used.
    static constexpr int serverTime = now - 10;

    TorvexRetainedTest() {
        device_.write("package/app.txt", "version = 3\n[server]\nretention = " + server_.url() + "\n");
        java_.answer("getCurrentLanguage", std::string("fr"));
        TorvexPlatform::setStringForKey("RandomUUID", "user");
        server_.answerBy([this](const HttpServer::Request& request) -> HttpServer::Answer {
            // Failures come before everything else, even the question for the time. With four of
            // them the answers are 503, 502, 501 and 500, so the last one can be recognised by its
            // status.
            if (failures_ > 0)
                return {.status = 500 + --failures_};
            // The question for the time is answered even while reports are being refused, and uses
            // up no refusal.
            if (request.query.starts_with("act=303"))
                return {.body = "{\"data\":" + std::to_string(serverTime) + "}"};
            if (refusals_ > 0) {
                --refusals_;
                return {.body = R"({"status":0})"};
            }
            return {.body = R"({"status":1})"};
        });
        // Runs after the address, the player and the answers have been set up, although retained_
        // was fetched before them.
        retained_->init();
    }

    /// Waits for the request with this number, which must be the last one.
    HttpServer::Request request(size_t number) {
        EXPECT_TRUE(engine_.stepUntil([&] { return server_.requests().size() >= number; }));
        // Catches requests that came too early or too often. One that is still on its way is not
        // noticed here.
        EXPECT_EQ(server_.requests().size(), number);
        return server_.requests().back();
    }
    /// Does the same for a large report, and waits until the game knows that it was accepted.
    Json acceptedReport(size_t number, int day = today) {
        const HttpServer::Request sent = request(number);
        // The answer is read only while the engine steps. Without this wait, the next call of a
        // test would still find the report under way.
        EXPECT_TRUE(engine_.stepUntil([day] { return RetainedRecord::getSendDay() == day; }));
        return values(sent);
    }

    /// Returns the values of the large report in `request`.
    static Json values(const HttpServer::Request& request) {
        const std::string body = UrlEncodeHelper::url_decode(request.body);
        const size_t begin = body.find('{');
        // The body is "act=304&data=[{...}]&test=1" once decoded. The last closing bracket belongs
        // to data, so what lies between the first brace and it is exactly the object.
        Json report;
        EXPECT_TRUE(parseJsonText(body.substr(begin, body.rfind(']') - begin), &report)) << body;
        return jsonAt(report, "i");
    }

    /// Waits until the game knows of the last failure, so that nothing is repeated by itself any more.
    void waitForFailure() {
        // Looks for the status that the countdown gives to the last failure only. The log is not
        // cleared, so this works for one series of failures per test.
        EXPECT_TRUE(
            engine_.stepUntil([this] { return log_.text().find("status 500") != std::string::npos; }));
    }

    void dispatch(const char* event, std::string text) {
        // The listeners get a pointer to the text, which lives until this call returns.
        engine::Director::getInstance()->getEventDispatcher()->dispatchCustomEvent(event, &text);
    }

    LogCapture log_;
    HttpServer server_;
    std::atomic<int> failures_ = 0;  ///< so many requests fail first
    std::atomic<int> refusals_ = 0;  ///< so many reports are refused after that
    FakeDevice device_;
    MemorySettings settings_;
    FakeJavaSide java_;
    SteppedEngine engine_;
    TorvexRetained* const retained_ = TorvexRetained::getInstance();
};

TEST_F(TorvexRetainedTest, TheFirstStartAsksForTheTimeAndSendsEverything) {
    int figure = 90;
    // The keys get 91 to 97 in this order, and the end of the expected report shows them again
    // with 4096 between the fourth and the fifth.
    for (const char* key : {"mLSN", "mLFN", "mASSN", "TotalInterstitialAdClickNum", "TorvexGameTotalTimeSec",
                            "CurMaxLevel", "TotalAdShowNum"})
        TorvexPlatform::setIntForKey(key, ++figure);
    struct {
        const char* key;
        ad::AdShowType showType;
        const char* network;
        int shows;
        float worth;
    } const units[] = {
        {"a", ad::AdShowType::interstitial, "admob", 1, 0.5f},
        {"b", ad::AdShowType::video, "admob", 2, 0.25f},
        {"c", ad::AdShowType::banner, "admob", 3, 1},
        {"d", ad::AdShowType::interstitial, "facebook", 4, 2},
        {"e", ad::AdShowType::video, "facebook", 5, 4},
        {"f", ad::AdShowType::interstitial, "torvex", 6, 8},
    };
    for (const auto& unit : units) {
        ad::AdWorthStatistic::getInstance()->insertValueToMap(
            {.adKey = unit.key, .showType = unit.showType, .platform = unit.network});
        for (int i = 0; i < unit.shows; i++)
            ad::AdWorthDataUtils::getInstance()->addUserTotalAdWorthForAdType(unit.key, unit.worth);
    }
    gtuser2::GTUser* const user = gtuser2::GTUser::getInstance();
    user->setup(1);
    // The price of 2.5 appears as 2500 in the report, followed by one purchase, 3 gems spent and
    // 10 received.
    user->purchase(0, 5, 2.5f, 1, {}, 0, 0);
    user->userCostGem(3);
    user->userGotGem(10);
    adsource::AdSourceUtils::getInstance()->receiveAdSource("adjust", {.fromType = adsource::FROM_ADJUST,
                                                                       .channel = "network",
                                                                       .subChannelFrom = "campaign",
                                                                       .subChannelCreative = "picture",
                                                                       .country = "AT",
                                                                       .price = 0.5f});
    EXPECT_EQ(TorvexPlatform::getStringForKey("ORVReturnArray"), "0,0,0,0,0,0,0,0,0,0");
    // Becomes the last value of the report, at index 75, by which other tests tell their reports
    // apart.
    retained_->setGroup1_10(4);
    retained_->applicationOnResume();

    // Number 1 is the question for the time. The report has to wait for its answer, because it
    // contains the server's time and not that of the device.
    const HttpServer::Request report = request(2);
    EXPECT_EQ(server_.requests()[0].method, "GET");
    EXPECT_EQ(server_.requests()[0].path, "/remain/www/wwwroot/gateway.php");
    EXPECT_EQ(server_.requests()[0].query, "act=303&data=1&test=1");
    EXPECT_EQ(report.method, "POST");
    EXPECT_EQ(report.path, "/remain/www/wwwroot/gateway.php");

    const Json sent = values(report);
    // No id has been set, yet the field is not empty: it holds an encrypted text. The expected
    // report takes it over from the one received, after it has been checked on its own.
    const std::string deviceId = jsonString(sent, 20);
    EXPECT_EQ(TorvexTool::getInstance()->decrypt(deviceId), "");
    EXPECT_NE(deviceId, "");
    const std::string expected =
        R"({"i":["user",)" + std::to_string(serverTime) +
        R"(,0,0,0,0,0,0,0,0,0,0,12,12,"Test Phone","1080x2400","fr","DE","13","network",")" + deviceId +
        R"(","campaign","picture","AT",0.5,"AT",0,0,0,0,0,0,0,0,0,0,0,)"
        "6,48000,1,2,4,5,4,8000,5,20000,3,3000,1,500,2,500,3,3000,11,56500,7,20500,21,80000,"
        R"(1,1,2500,1,3,10,91,92,93,94,4096,95,96,97,4],"p":"com.brisvale.test"})";
    EXPECT_EQ(report.body, "act=304&data=[" + UrlEncodeHelper::url_encode(expected) + "]&test=1");
}

TEST_F(TorvexRetainedTest, TheReportIsDueOncePerDayAndAfterAChange) {
    // With a date from the server already stored, no question for the time comes first, and the
    // first request is the report.
    RetainedRecord::putServerLoginDate(serverTime);
    // These use up the tries of one report, so the next request is number 5.
    failures_ = 4;
    retained_->applicationOnResume();
    waitForFailure();
    retained_->handSendRequest();  // The server is left alone for a while.
    engine_.clock().advance(5s);
    retained_->applicationOnPause();
    // The device is described here because none of the earlier tries was accepted. Once this one
    // is, the fields 14 to 18 stay empty.
    EXPECT_EQ(jsonString(acceptedReport(5), 14), "Test Phone");
    // The report of today is done, and none of these calls changes a value; index 5 does not
    // exist. That number 6 is the one after the next change proves that nothing was sent here.
    retained_->applicationOnPause();
    retained_->setLevelType(0);
    retained_->setIntSpare(2, 0);
    retained_->setIntSpare(5, 1);
    retained_->setStringSpare(1, "");
    retained_->handSendRequest();

    // The server knows the device now, but not its id, which comes late.
    TorvexFile::getInstance()->setDeviceId("late");
    retained_->setLevelType(3);
    retained_->handSendRequest();
    const Json sent = acceptedReport(6);
    for (const size_t i : {14, 15, 16, 17, 18})
        EXPECT_EQ(jsonAt(sent, i), "") << i;
    EXPECT_EQ(jsonAt(sent, 20), "late");
    // A changed value makes the report due again on the same day. By now the server has the id
    // too, so that field is empty.
    retained_->setIntSpare(2, -8);
    retained_->handSendRequest();
    EXPECT_EQ(jsonString(acceptedReport(7), 20), "");
    retained_->setStringSpare(1, "a\"b");
    dispatch("handSendRequest", "");
    acceptedReport(8);
    // Makes the report due without any change of a value.
    dispatch("resetSendDayAndhandSendRequest", "");
    acceptedReport(9);

    EXPECT_EQ(retained_->getIntSpare(2), -8);
    // An index outside 0 to 4 is answered with -1, and the 1 passed for it above was not stored.
    EXPECT_EQ(retained_->getIntSpare(5), -1);
    EXPECT_EQ(TorvexPlatform::getStringForKey("ORVIntSpare"), "0,0,-8,0,0");
    EXPECT_EQ(TorvexPlatform::getStringForKey("ORVStringSpare"), R"(["","a\"b","",""])");
}

TEST_F(TorvexRetainedTest, FromTheFourthDayFiveMinutesPassBetweenReports) {
    // Three days back makes today the fourth day.
    TorvexFile::getInstance()->setFirstLaunchSec(now - 3 * 86400);
    RetainedRecord::putServerLoginDate(serverTime);
    retained_->handSendRequest();
    retained_->handSendRequest();  // This one waits for the other, and then for its time.
    request(1);
    // Set when the first report has been accepted. The clock must not move before that, or the
    // five minutes would be measured from another moment.
    EXPECT_TRUE(engine_.stepUntil([] { return TorvexPlatform::getIntForKey("c01_sdi", 0) == 1; }));
    engine_.clock().advance(299s);
    retained_->handSendRequest();
    // If that has sent a report, it arrives before this.
    TorvexNet::getInstance()->post(NET_ACT_RETAINED, "the next", nullptr, 0, 0);
    // After 299 seconds the report is still held back; the one second below completes the 300.
    EXPECT_EQ(request(2).body, "the next");
    engine_.clock().advance(1s);
    retained_->handSendRequest();
    acceptedReport(3);
}

TEST_F(TorvexRetainedTest, ANewConnectionSendsTheReportButCountsNoReturn) {
    TorvexFile::getInstance()->setFirstLaunchSec(now - 86400);
    RetainedRecord::putServerLoginDate(serverTime);
    // Losing the connection sends nothing: the report after the second event is number 1.
    dispatch("NetworkOnChange", "0");
    dispatch("NetworkOnChange", "1");
    EXPECT_EQ(jsonInt(values(request(1)), 2), 0);
    EXPECT_TRUE(engine_.stepUntil([] { return TorvexPlatform::getIntForKey("c01_sdi", 0) == 1; }));
    // The day does not count as reported, so the ordinary report still follows. Only that one
    // tells of the return after one day, as a 1 at index 2.
    EXPECT_EQ(RetainedRecord::getSendDay(), 0);
    retained_->handSendRequest();
    EXPECT_EQ(jsonInt(acceptedReport(2), 2), 1);
}

TEST_F(TorvexRetainedTest, ANewConnectionEndsThePauseAfterAFailure) {
    RetainedRecord::putServerLoginDate(serverTime);
    failures_ = 4;
    retained_->handSendRequest();
    waitForFailure();
    dispatch("NetworkOnChange", "1");
    // Arrives without the clock having moved, whereas other occasions have to wait five seconds
    // after a failure.
    request(5);
}

TEST_F(TorvexRetainedTest, ANewerReportTakesThePlaceOfOneThatWaits) {
    RetainedRecord::putServerLoginDate(serverTime);
    // The first two requests fail and would be repeated. Instead, the report with the next group
    // goes out in their place, so request 2 has group 2 and request 3 has group 3.
    failures_ = 2;
    for (const int group : {1, 2, 3}) {
        retained_->setGroup1_10(group);
        retained_->handSendRequest();
        // The last of these is accepted.
        EXPECT_EQ(jsonInt(values(request(group)), 75), group);
    }
    EXPECT_TRUE(engine_.stepUntil([] { return RetainedRecord::getSendDay() == today; }));
    engine_.step(2, 5);
    // Another report would arrive before this.
    TorvexNet::getInstance()->post(NET_ACT_RETAINED, "the next", nullptr, 0, 0);
    EXPECT_EQ(request(4).body, "the next");
}

// It may have been asked for because of something that the one on its way does not tell.
TEST_F(TorvexRetainedTest, ANewerReportFollowsTheOneThatIsOnItsWay) {
    RetainedRecord::putServerLoginDate(serverTime);
    for (const int group : {1, 2, 3}) {
        retained_->setGroup1_10(group);
        retained_->handSendRequest();
    }
    // The first report is already on its way when the others are asked for. Of these two only the
    // newer is sent, so there are two requests and not three.
    EXPECT_EQ(jsonInt(acceptedReport(2), 75), 3);
}

TEST_F(TorvexRetainedTest, AnOfflineDeviceAsksForTheTimeOncePerOccasion) {
    failures_ = 2;
    retained_->applicationOnResume();
    // The question for the time is still open, so this occasion adds no second one.
    retained_->applicationOnPause();
    request(2);  // repeats the first one
    waitForFailure();
    // If the failure led to another request, that would arrive before this one.
    retained_->handSendRequest();
    TorvexNet::getInstance()->post(NET_ACT_RETAINED, "the next", nullptr, 0, 0);
    EXPECT_EQ(request(3).body, "the next");

    engine_.clock().advance(5s);
    retained_->handSendRequest();
    // Number 4 is the new question for the time, and its answer lets the report follow as number
    // 5.
    EXPECT_EQ(jsonInt(acceptedReport(5), 1), serverTime);
}

TEST_F(TorvexRetainedTest, TheServerHearsOfTheRightDaysAfterAFirstStartOffline) {
    const int firstDay = RetainedRecord::getClientLoginDay();
    engine_.clock().advance(24h);
    // Stands for a start on the second day that also found no server.
    RetainedRecord::setLastLoginDay(firstDay + 1);
    engine_.clock().advance(24h);
    retained_->applicationOnResume();
    // The server's time is learned only on the third day. The date of the first start is counted
    // back from it by the two days that have passed on the device.
    EXPECT_EQ(jsonInt(acceptedReport(2, firstDay + 2), 1), serverTime - 2 * 86400);
    retained_->sendEverydayRequest();
    // The small report begins with the day on which it is sent, followed by the date of the last
    // day of play, which was yesterday.
    EXPECT_THAT(request(3).query,
                testing::HasSubstr(fmt::format(R"("i":[{},{},)", firstDay + 2, serverTime - 86400)));
}

TEST_F(TorvexRetainedTest, ReportsTheLastDayOfPlayUntilThatIsAccepted) {
    RetainedRecord::putServerLoginDate(serverTime);
    retained_->setGroup1_10(5);
    retained_->applicationOnResume();
    acceptedReport(1);
    // This stay supplies the 600 seconds that both small reports give for the first day, along
    // with one entry.
    engine_.clock().advance(600s);
    retained_->applicationOnPause();

    // The small report of the third day is refused, so on the fourth day the first day is still
    // the one to tell of.
    refusals_ = 1;
    for (const int age : {2, 3}) {
        RetainedRecord::setSendDay(today + age);  // The large report is not due.
        engine_.clock().setWallTime(std::chrono::hours(24) * (today + age));
        retained_->applicationOnResume();
        // Nothing is sent before the game has read the last answer.
        EXPECT_TRUE(engine_.stepUntil([&] {
            // The age is also the number of requests expected by then: the large report is the
            // first, and each of the two days adds one.
            const bool isSent = server_.requests().size() >= size_t(age);
            if (!isSent)
                retained_->sendEverydayRequest();
            return isSent;
        }));
    }
    EXPECT_TRUE(engine_.stepUntil([] { return RetainedRecord::getLastLoginDay() == today + 3; }));

    const auto report = [](int sentAfter) {
        return fmt::format(R"(act=305&data=[{{"i":[{},{},600,1,5],"p":"com.brisvale.test"}}]&test=1)",
                           today + sentAfter, serverTime);
    };
    std::vector<std::string> queries;
    for (const HttpServer::Request& request : server_.requests())
        queries.push_back(request.query);
    // The large report was a POST and has an empty query. The two small ones differ only in the
    // day of sending.
    EXPECT_THAT(queries, testing::ElementsAre("", report(2), report(3)));
}

// Each report also tells the server that somebody has returned on that day.
TEST_F(TorvexRetainedTest, AReturnIsReportedOnceEvenAfterTheClockWasSetBack) {
    RetainedRecord::putServerLoginDate(serverTime);
    // Days with entries exist on both sides of the moves of the clock. Even so, the two resumes
    // together bring just two requests, since the text posted below is the third.
    for (const int age : {3, 2, 1, 0})
        RetainedRecord::addLoginNumForDay(today - age);
    RetainedRecord::setLastLoginDay(today);
    for (const int age : {3, 0}) {
        RetainedRecord::setSendDay(today - age);  // The large report is not due.
        engine_.clock().setWallTime(std::chrono::hours(24) * (today - age));
        retained_->applicationOnResume();
        EXPECT_TRUE(engine_.stepUntil([&] { return RetainedRecord::getLastLoginDay() == today - age; }));
    }
    // Another report would arrive before this.
    TorvexNet::getInstance()->post(NET_ACT_RETAINED, "the next", nullptr, 0, 0);
    EXPECT_EQ(request(3).body, "the next");
}

// The report does not say who has played, so the server would count the day twice.
TEST_F(TorvexRetainedTest, ADayWhoseReportIsOnItsWayIsNotReportedAgain) {
    RetainedRecord::putServerLoginDate(serverTime);
    RetainedRecord::setLastLoginDay(today - 1);
    RetainedRecord::setSendDay(today);  // The large report is not due.
    retained_->applicationOnResume();
    // The engine does not step between these calls, so the second resume comes before the answer
    // to the first report has been read.
    retained_->applicationOnPause();
    retained_->applicationOnResume();
    EXPECT_TRUE(engine_.stepUntil([] { return RetainedRecord::getLastLoginDay() == today; }));
    // Another report would arrive before this.
    TorvexNet::getInstance()->post(NET_ACT_RETAINED, "the next", nullptr, 0, 0);
    EXPECT_EQ(request(2).body, "the next");
}

TEST_F(TorvexRetainedTest, AReturnIsReportedEvenIfTheAnswerToTheLastReportCameAfterIt) {
    RetainedRecord::putServerLoginDate(serverTime);
    RetainedRecord::setLastLoginDay(today - 1);
    // Both resumes follow each other without a step of the engine. The second day begins while the
    // report of the first is still open, and must get its own report as number 2.
    for (const int age : {0, 1}) {
        RetainedRecord::setSendDay(today + age);  // The large report is not due.
        engine_.clock().setWallTime(std::chrono::hours(24) * (today + age));
        retained_->applicationOnResume();
    }
    EXPECT_TRUE(engine_.stepUntil([] { return RetainedRecord::getLastLoginDay() == today + 1; }));
    EXPECT_THAT(request(2).query, testing::HasSubstr(fmt::format(R"("i":[{},)", today + 1)));
}

TEST_F(TorvexRetainedTest, CountsEntriesAndSeconds) {
    retained_->applicationOnResume();
    // On the very first day there is no earlier day to report, so the day is noted at once,
    // without waiting for an answer.
    EXPECT_EQ(RetainedRecord::getLastLoginDay(), today);
    struct {
        std::chrono::seconds stay;
        std::chrono::seconds away;
        int logins;
        // The seconds add up over the visits, 0 + 5 + 7 = 12. An absence of 120 seconds continues
        // the same entry and one of 121 begins another.
        int seconds;
    } const visits[] = {
        {0s, 120s, 1, 0},
        {5s, 121s, 2, 5},
        {7s, 1s, 2, 12},
    };
    for (const auto& visit : visits) {
        engine_.clock().advance(visit.stay);
        retained_->applicationOnPause();
        engine_.clock().advance(visit.away);
        retained_->applicationOnResume();
        EXPECT_EQ(RetainedRecord::getLoginNumForDay(today), visit.logins);
        EXPECT_EQ(RetainedRecord::getUseSecForDay(today), visit.seconds);
    }

    // A stay counts for the day on which it ends, unless it took a whole day. Setting the clock is no stay.
    engine_.clock().setWallTime(FakeClock::start + 5h);
    // From 17:00 this leads to 06:00 of the next day, which gets all 13 hours, while today keeps
    // its 12 seconds.
    engine_.clock().advance(13h);
    retained_->applicationOnPause();
    EXPECT_EQ(RetainedRecord::getUseSecForDay(today), 12);
    EXPECT_EQ(RetainedRecord::getUseSecForDay(today + 1), 13 * 3600);
    retained_->applicationOnResume();
    engine_.clock().advance(24h);
    retained_->applicationOnPause();
    // The stay of 24 hours is dropped altogether and not shortened.
    EXPECT_EQ(RetainedRecord::getUseSecForDay(today + 2), 0);
}

TEST(RetainedRecordTest, RemembersTheDaysOfReturn) {
    FakeJavaSide java;
    FakeClock clock;
    const int firstDay = RetainedRecord::getClientLoginDay();
    const auto returnAfter = [&](std::initializer_list<int> intervals) {
        for (const int interval : intervals) {
            // Moves the clock by the difference to the interval wanted, which may be negative. An
            // interval is the number of days since the first one.
            clock.advance(24h * (interval - RetainedRecord::getIntervalLoginDayForDay(utcDay())));
            EXPECT_EQ(RetainedRecord::getCurIntervalLoginDay(), std::max(interval, 0));
            RetainedRecord::createReturnArray();
        }
        return TorvexPlatform::getStringForKey("ORVReturnArray");
    };
    // The day before the first and the first day itself are no returns, so nothing is stored.
    EXPECT_EQ(returnAfter({-1, 0}), "");
    // The clock was ahead once, and the player returns on an earlier day.
    EXPECT_EQ(returnAfter({1, 3, 2}), "7,0,0,0,0,0,0,0,0,0");
    // Bit 31 is the sign of the first number, so the 7 becomes -2147483648 + 7.
    EXPECT_EQ(returnAfter({32}), "-2147483641,0,0,0,0,0,0,0,0,0");
    // Day 33 opens the second number. Ten numbers of 32 bits end at day 320, and the later days
    // 400 and 401 are both noted there.
    EXPECT_EQ(returnAfter({33, 400, 401}), "-2147483641,1,0,0,0,0,0,0,0,-2147483648");
    EXPECT_EQ(TorvexPlatform::getIntForKey("ReturnIntervalLoginDay2", 0), 320);
    EXPECT_EQ(RetainedRecord::getClientLoginDay(), firstDay);

    TorvexPlatform::setStringForKey("ORVReturnArray", "1,2,3,4,5,6,7,8,9");
    // Nine numbers instead of ten: an array of the wrong length is not used in part but replaced
    // by zeros.
    EXPECT_THAT(RetainedRecord::getReturnArray(), testing::Each(0));
}

TEST(RetainedRecordTest, TakesOverTheDaysOfAnOlderVersionOnce) {
    FakeJavaSide java;
    FakeClock clock;
    constexpr int today = FakeClock::start.count() / 86400;
    TorvexPlatform::setIntForKey("ReturnFirstVersionCode", 7);
    TorvexPlatform::setLongForKey("ReturnClientLoginDay2", today - 500);
    // The ages 399 and 400 lie on both sides of the limit. Entries from 400 days ago are not taken
    // over.
    for (const int age : {0, 3, 399, 400})
        TorvexPlatform::setIntForKey("ReturnLoginDay_" + std::to_string(today - age), 2);
    TorvexPlatform::setIntForKey("ReturnUseTime_" + std::to_string(today - 3), 600);

    // Nothing is lost if the process is killed right after this.
    RetainedRecord::initRetainedFromPlatformDataAndroid();
    EXPECT_EQ(RetainedRecord::getFirstVersionCode(), 7);
    EXPECT_EQ(RetainedRecord::getClientLoginDay(), today - 500);
    EXPECT_EQ(RetainedRecord::getLoginNumForDay(today), 2);
    EXPECT_EQ(RetainedRecord::getLoginNumForDay(today - 399), 2);
    EXPECT_EQ(RetainedRecord::getLoginNumForDay(today - 400), 0);
    EXPECT_EQ(RetainedRecord::getUseSecForDay(today - 3), 600);
    // Makes the new count differ from the old key, which still says 2. A second takeover would
    // overwrite the 3.
    RetainedRecord::addLoginNumForDay(today);
    RetainedRecord::initRetainedFromPlatformDataAndroid();
    EXPECT_EQ(RetainedRecord::getLoginNumForDay(today), 3);
}

TEST(RetainedRecordTest, DamagedCountsStartAgain) {
    FakeJavaSide java;
    // A text that is no JSON, one that is a list instead of an object, and one whose count is not
    // a number. Each is replaced as a whole, so the next entry gives 1.
    for (const char* damaged : {"{", "[1]", R"({"5":"x"})"}) {
        TorvexPlatform::setStringForKey("c1_nfd", damaged);
        RetainedRecord::addLoginNumForDay(5);
        EXPECT_EQ(TorvexPlatform::getStringForKey("c1_nfd"), R"({"5":1})");
    }
}

}  // namespace
