/*
 * Checks how UnityEventManager stores session starts and ad revenue, sends them to the service and
 * forgets them once they are accepted. Sessions are kept as times that each end in an asterisk,
 * revenue as a JSON array of pairs of time and value. A local HTTP server plays the service and
 * decides by its status whether a record may go. Answers are handled on another thread, so the
 * tests step the engine until a request or a stored text shows up, and they move a fake clock
 * where a pause has to run out.
 */
#include "torvex_sdk/TorvexClass/conversions/UnityEventManager.h"

#include <algorithm>
#include <chrono>
#include <functional>
#include <thread>

#include <gmock/gmock.h>

#include "engine/settings/SettingsStore.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/HttpServer.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/SteppedEngine.h"
#include "tests/tools/TestAssets.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourceData.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourceUtils.h"

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

/// A player whom Unity Ads has brought. The manager is created when a test uses it for the first time.
class UnityEventManagerTest : public testing::Test {
protected:
    // Everything the manager reads is in place before a test first calls manager(). A test can
    // still replace a value at its beginning, as those do that empty the game id or name another
    // channel.
    UnityEventManagerTest() {
        assets_.write("app.txt", "version = 3\n[server]\nunity_ads = " + server_.url());
        adsource::AdSourceData::getInstance()->saveMaxPrioritySource(
            {.fromType = adsource::FROM_S2S_API, .channel = "unityads"});
        set("UnityEventsSaveKey_CampaignId", "c1");
        set("UnityEventsSaveKey_GameRid", "u1");
        set("UnityEventsSaveKey_GameId", "g1");
        set("adsource_idfa_real", "a-1");
        settings_.values["UnityEventsSaveKey_InstallTime"] = 400;
    }

    void set(const std::string& key, const std::string& text) { settings_.values[key] = text; }
    static std::string stored(const char* key) {
        return engine::SettingsStore::getInstance()->getStringForKey(key);
    }
    static std::string storedSessions() { return stored("UnityEventsSaveKey_SessionTsLog"); }
    static std::string storedRevenue() { return stored("UnityEventsSaveKey_AdRevenueTsLog"); }

    static UnityEventManager* manager() { return UnityEventManager::GetUnityEventManager(); }
    /// Lets the manager look at the revenue until the server has received `count` requests.
    [[nodiscard]] bool waitForRequests(size_t count) {
        return engine_.stepUntil([&] { return server_.requests().size() >= count; });
    }
    /// Waits until no revenue is stored but `rest`. Another thread removes what the service accepts, so a
    /// test must not end before that.
    [[nodiscard]] bool waitForAcceptance(const std::string& rest = "[]") {
        return engine_.stepUntil([&] { return storedRevenue() == rest; });
    }
    /// Lets time pass until `isDone` returns true, and sends stored sessions again meanwhile.
    [[nodiscard]] bool sendSessionsUntil(const std::function<bool()>& isDone) {
        // The scan is repeated in each round because a stored session is not sent again by the
        // steps alone in these tests. The condition is checked last, so at least one scan has
        // taken place when this returns.
        return engine_.stepUntil([&] {
            engine_.clock().advance(1s);
            manager()->scanUnityEventLogSend();
            return isDone();
        });
    }
    /// Returns the times that the server was sent, in ascending order.
    std::vector<int> sentTimes() const {
        std::vector<int> times;
        // Expects "&ts=" in each query. The 4 skips these characters, and stoi stops at the next
        // "&", so "event=session&ts=100&install_ts=400" gives 100. The name install_ts does not
        // match, as no "&" stands directly before its "ts=".
        for (const HttpServer::Request& request : server_.requests())
            times.push_back(std::stoi(request.query.substr(request.query.find("&ts=") + 4)));
        // Several requests can be on their way at once, so their order of arrival says nothing.
        std::sort(times.begin(), times.end());
        return times;
    }

    // Members are destroyed in reverse order: the engine goes first, and the server outlives the
    // settings and the engine.
    HttpServer server_;
    TestAssets assets_;
    MemorySettings settings_;
    FakeJavaSide java_;
    SteppedEngine engine_;
};

constexpr const char* start = "1700049600";  // of FakeClock
// Queries are compared as whole texts, so the order of the parameters counts. The part that
// belongs to the event stands between this head and urlEnd, and the ids in both are those that the
// constructor stores.
constexpr const char* urlHead =
    "aid=a-1&tracking_enabled=1&campaign_id=c1&game_id=g1&platform=android&store_id=com.brisvale.test&";
constexpr const char* urlEnd = "&install_ts=400&was_conversion_attributed=1&gamer_id=u1";

TEST_F(UnityEventManagerTest, ASessionIsSentUntilTheServiceAcceptsIt) {
    server_.answer({.status = 500});
    manager()->SendSessionEventByAuto();
    // The session is stored before any answer has come, as "1700049600*", so it outlasts a request
    // that fails.
    EXPECT_EQ(storedSessions(), std::string(start) + "*");
    manager()->scanUnityEventLogSend();  // The request is still on its way.
    ASSERT_TRUE(waitForRequests(1));
    EXPECT_EQ(server_.requests()[0].method, "GET");
    EXPECT_EQ(server_.requests()[0].path, "/v1/events");
    EXPECT_EQ(server_.requests()[0].query, std::string(urlHead) + "event=session&ts=" + start + urlEnd);

    server_.answer({});
    ASSERT_TRUE(sendSessionsUntil([&] { return storedSessions().empty(); }));
    // One request was refused and one accepted. A third would mean that the scan during the first
    // request had sent the session twice.
    EXPECT_EQ(server_.requests().size(), 2);
}

TEST_F(UnityEventManagerTest, WhatIsAcceptedWhileThePlayerIsAwayIsNotSentAgain) {
    set("UnityEventsSaveKey_SessionTsLog", "100*");
    set("UnityEventsSaveKey_AdRevenueTsLog", "[[1000, 1]]");
    manager()->scanUnityEventLogSend();
    manager()->scanUnityEventRevenue();
    engine_.step(1, 3);
    // No frame runs until the player returns, and the process may be killed before that.
    const auto end = std::chrono::steady_clock::now() + 1min;
    // Both texts are checked at once: "100*" and "[[1000, 1]]" must have become "" and "[]". The
    // limit is measured in real time, because the fake clock stands still here.
    while (storedSessions() + storedRevenue() != "[]" && std::chrono::steady_clock::now() < end)
        std::this_thread::yield();
    EXPECT_EQ(storedSessions(), "");
    EXPECT_EQ(storedRevenue(), "[]");
}

TEST_F(UnityEventManagerTest, SessionsOfEarlierRunsAreSentAgain) {
    set("UnityEventsSaveKey_SessionTsLog", "100*200*100*");
    ASSERT_TRUE(sendSessionsUntil([] { return storedSessions().empty(); }));
    // Two sessions of the same second are two entries, and neither is dropped as a duplicate.
    EXPECT_THAT(sentTimes(), ElementsAre(100, 100, 200));
}

TEST_F(UnityEventManagerTest, TheUrlTellsTheDeviceOfTheEvent) {
    SessionEvent_st event(500);
    const auto query = [&] {
        return manager()->FormatSessionUrl(event).substr((server_.url() + "/v1/events?").size());
    };
    EXPECT_EQ(query(), std::string(urlHead) + "event=session&ts=500" + urlEnd);
    // The platform decides the name of the id: "aid" for android, "ifa" for ios. Without an id the
    // parameter is left out, not sent empty.
    event.platform = "ios";
    EXPECT_THAT(query(), testing::StartsWith("ifa=a-1&tracking_enabled=1&"));
    event.advertisingId.clear();
    EXPECT_THAT(query(), testing::StartsWith("tracking_enabled=1&"));
}

TEST_F(UnityEventManagerTest, ManySessionsAreNotSentAtOnce) {
    std::string sessions;
    for (int time = 101; time <= 125; time++)
        sessions += std::to_string(time) + "*";
    set("UnityEventsSaveKey_SessionTsLog", sessions);
    server_.answer({.status = 500});
    manager()->scanUnityEventLogSend();
    ASSERT_TRUE(waitForRequests(10));
    // Of the 25 stored times 101 to 125 the newest ten go first, 116 to 125. The list has to match
    // exactly, so an eleventh request would fail the test. The older ones follow once the server
    // accepts.
    EXPECT_THAT(sentTimes(), ElementsAre(116, 117, 118, 119, 120, 121, 122, 123, 124, 125));
    server_.answer({});
    ASSERT_TRUE(sendSessionsUntil([&] { return storedSessions().empty(); }));
}

TEST_F(UnityEventManagerTest, OthersSendTheirSessionOnce) {
    adsource::AdSourceData::getInstance()->saveMaxPrioritySource(
        {.fromType = adsource::FROM_S2S_API, .channel = "facebook"});
    server_.answer({.status = 500});
    manager()->SendSessionEventByAuto();
    ASSERT_TRUE(waitForRequests(1));
    // Even after status 500 nothing is stored, so a later scan has nothing to send again.
    EXPECT_EQ(settings_.values.count("UnityEventsSaveKey_SessionTsLog"), 0);
}

TEST_F(UnityEventManagerTest, TheRevenueOfOthersIsNotReported) {
    adsource::AdSourceData::getInstance()->saveMaxPrioritySource(
        {.fromType = adsource::FROM_S2S_API, .channel = "facebook"});
    manager()->scanUnityEventRevenue();
    manager()->UnityPurchaseEventCountEcpm(12.5f);
    engine_.step(2, 3);
    // The 12.5 is neither added to the sum nor turned into a record.
    EXPECT_EQ(settings_.values["UnityEventsSaveKey_AdRevenueEcmpCount"], MemorySettings::Value(0.0f));
    EXPECT_EQ(settings_.values.count("UnityEventsSaveKey_AdRevenueTsLog"), 0);
}

TEST_F(UnityEventManagerTest, ASessionWaitsForTheIdsOfTheInstall) {
    set("UnityEventsSaveKey_GameId", "");
    manager()->SendSessionEventByAuto();
    EXPECT_EQ(storedSessions(), std::string(start) + "*");
    manager()->SaveActData("c2", "u2", "g2");
    EXPECT_EQ(stored("UnityEventsSaveKey_CampaignId") + stored("UnityEventsSaveKey_GameRid") +
                  stored("UnityEventsSaveKey_GameId"),
              "c2u2g2");
    ASSERT_TRUE(sendSessionsUntil([] { return storedSessions().empty(); }));
    // This is the first request that the server has got, so nothing was sent while the game id was
    // empty. The stored session takes the ids that are known when it is sent, not those of the
    // time when it began.
    EXPECT_THAT(server_.requests()[0].query, HasSubstr("campaign_id=c2&game_id=g2&"));
    EXPECT_THAT(server_.requests()[0].query, HasSubstr("gamer_id=u2"));
}

TEST_F(UnityEventManagerTest, ASessionWithoutAdvertisingIdIsNotReported) {
    set("adsource_idfa_real", "");
    manager()->SendSessionEventByAuto();
    EXPECT_EQ(settings_.values.count("UnityEventsSaveKey_SessionTsLog"), 0);
}

TEST_F(UnityEventManagerTest, RevenueIsCollectedForFiveMinutes) {
    manager()->scanUnityEventRevenue();
    // The amounts are per thousand views: 12.5 + 7.5 = 20, and 20 / 1000 gives the 0.02 in the
    // query.
    manager()->UnityPurchaseEventCountEcpm(12.5f);
    manager()->UnityPurchaseEventCountEcpm(7.5f);
    ASSERT_TRUE(waitForRequests(1));
    EXPECT_EQ(server_.requests()[0].query,
              std::string(urlHead) + "event=ad_revenue&value=0.02&currency=USD&ts=" + start + urlEnd);
    ASSERT_TRUE(waitForAcceptance());
    EXPECT_EQ(settings_.values["UnityEventsSaveKey_AdRevenueOldTime"],
              MemorySettings::Value(std::stoi(start)));

    manager()->UnityPurchaseEventCountEcpm(0.0152f);
    // The steps at 299 seconds give the manager the chance to report too early. One more second
    // completes the 300, and 0.0152 / 1000 is then sent as 1.52e-05.
    engine_.clock().advance(299s);
    engine_.step(3, 3);
    EXPECT_EQ(storedRevenue(), "[]");
    engine_.clock().advance(1s);
    ASSERT_TRUE(waitForRequests(2));
    EXPECT_THAT(server_.requests()[1].query, HasSubstr("&value=1.52e-05&"));

    manager()->UnityPurchaseEventCountEcpm(1);
    // The last report now lies a day in the future. If the manager just waited for 300 seconds
    // after it, revenue would be held back for more than a day.
    engine_.clock().setWallTime(FakeClock::start - 24h);  // The player has set the clock back.
    ASSERT_TRUE(waitForRequests(3));
    EXPECT_THAT(server_.requests()[2].query, HasSubstr("&value=0.001&"));
    EXPECT_TRUE(waitForAcceptance());
}

// The clock may show the same second twice.
TEST_F(UnityEventManagerTest, RevenueDoesNotReplaceThatOfTheSameTime) {
    // A time that is taken moves on to the next free second, 501 and then 502. These fractions are
    // exact in binary, so the stored text has no rounding digits.
    for (const float revenue : {0.5f, 0.25f, 0.125f})
        manager()->setNewEventRecordAdRevenue(500, revenue);
    EXPECT_EQ(storedRevenue(), "[[500, 0.5], [501, 0.25], [502, 0.125]]");
}

TEST_F(UnityEventManagerTest, RevenueOfEarlierRunsIsSentAgain) {
    // Hours of play without a network, and some records that nobody can have written.
    std::string records = R"([7, ["x", 1], [5], {"a": 1}, null)";
    for (int time = 1000; time < 1200; time++)
        records += ", [" + std::to_string(time) + ", 0.019999999552965164]";
    set("UnityEventsSaveKey_AdRevenueTsLog", records + "]");
    // A record with time 0 is not taken. The next one is, and as 200 records are there already,
    // the one of time 1000 has to go.
    manager()->setNewEventRecordAdRevenue(0, 1);  // The clock is wrong.
    manager()->setNewEventRecordAdRevenue(1200, 1);
    EXPECT_THAT(storedRevenue(), testing::StartsWith("[[1001, ")) << "The oldest makes room for the newest.";
    manager()->scanUnityEventRevenue();
    engine_.step(1, 3);
    ASSERT_TRUE(waitForRequests(10));
    EXPECT_THAT(sentTimes(), ElementsAre(1191, 1192, 1193, 1194, 1195, 1196, 1197, 1198, 1199, 1200));
    ASSERT_TRUE(engine_.stepUntil([&] {
        engine_.step(1, 3);
        return storedRevenue() == "[]";
    }));
    // The records 1001 to 1200 were sent once each. The malformed entries caused no request.
    EXPECT_EQ(server_.requests().size(), 200);
}

TEST_F(UnityEventManagerTest, RevenueThatIsRefusedKeepsNoOtherWaiting) {
    const LogCapture log;
    set("UnityEventsSaveKey_AdRevenueTsLog", "[[1000, 1], [1001, 1], [1002, 1]]");
    server_.answerBy([](const HttpServer::Request& request) {
        const bool isBad = request.query.find("ts=1002") != std::string::npos;
        return HttpServer::Answer{.status = isBad ? 400 : 200, .body = "too old"};
    });
    manager()->scanUnityEventRevenue();
    // The record has to be missing from the list and the refusal has to be in the log, since both
    // come from another thread at a time of its own.
    ASSERT_TRUE(engine_.stepUntil([&] {
        engine_.clock().advance(1min);
        return storedRevenue() == "[[1002, 1]]" && log.text().find("status 400 too old") != std::string::npos;
    }));
    engine_.clock().advance(24h);
    engine_.step(2, 3);
    manager()->setNewEventRecordAdRevenue(1003, 1);
    ASSERT_TRUE(waitForRequests(4));
    // The refused record was sent once, although a day has passed. It stays stored, but this run
    // does not try it again.
    EXPECT_THAT(sentTimes(), ElementsAre(1000, 1001, 1002, 1003));
    EXPECT_TRUE(waitForAcceptance("[[1002, 1]]")) << "The next run sends it again.";
}

TEST_F(UnityEventManagerTest, AServiceThatIsDownIsLeftAlone) {
    const LogCapture log;
    set("UnityEventsSaveKey_AdRevenueTsLog", "[[1000, 1], [1001, 1]]");
    server_.answer({.status = 503});
    manager()->scanUnityEventRevenue();
    ASSERT_TRUE(waitForRequests(2));
    ASSERT_TRUE(engine_.stepUntil([&] { return log.text().find("status 503") != std::string::npos; }));
    // A hundred steps bring no further revenue request, so the third request that the server gets
    // is the session. Only when the clock moves on do requests four and five follow.
    engine_.step(100, 3);
    manager()->SendSessionEventByAuto();
    ASSERT_TRUE(waitForRequests(3));
    EXPECT_THAT(server_.requests()[2].query, HasSubstr("event=session")) << "The revenue waits.";
    ASSERT_TRUE(engine_.stepUntil([&] {
        engine_.clock().advance(1s);
        return server_.requests().size() >= 5;
    }));
}

TEST_F(UnityEventManagerTest, RevenueIsCollectedUntilItIsKnownWhoBroughtThePlayer) {
    adsource::AdSourceData::getInstance()->saveMaxPrioritySource(
        {.fromType = adsource::FROM_GOOGLE_REFERRER});
    manager()->scanUnityEventRevenue();
    // Twenty times 1 is 20, which gives 0.02. A report after each five minutes would have carried
    // only 0.005, so the value shows that nothing was split or sent before the source was known.
    for (int minute = 0; minute < 20; minute++) {
        manager()->UnityPurchaseEventCountEcpm(1);
        engine_.clock().advance(1min);
        engine_.step(1, 3);
    }
    adsource::AdSourceUtils::getInstance()->receiveAdSource(
        "s2s", {.fromType = adsource::FROM_S2S_API, .channel = "unityads"});
    ASSERT_TRUE(waitForRequests(1));
    EXPECT_THAT(server_.requests()[0].query, HasSubstr("&value=0.02&"));
    EXPECT_TRUE(waitForAcceptance());
}

}  // namespace
