/*
 * Runs the event log against an HTTP server on this machine, with a fake phone, a fake clock and
 * frames that run when a test steps the engine. A record gets a number, waits in memory and leaves
 * in an upload once a token is there. A pause or a failed upload also writes it to the store,
 * where it stays until an upload has been accepted or rejected for good. Tests set the server's
 * answers, record events and then wait with upload(n), whose number counts the upload requests
 * since the test began. What needs a killed process or a fresh configuration happens in a child
 * process.
 */
#include "torvex_sdk/TorvexClass/eventlog/EventLog.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <thread>

#include "engine/base/Md5.h"
#include "engine/schedule/TaskPool.h"
#include "kvstore/Store.h"
#include "services/TokenKey.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/HttpServer.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/SteppedEngine.h"
#include "tests/tools/TestAssets.h"
#include "tests/torvex_sdk/analytics/FullEventLogDisk.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/eventlog/OrvEventLogger.h"
#include "torvex_sdk/TorvexClass/eventlog/OrvEventStorage.h"
#include "torvex_sdk/TorvexClass/eventlog/OrvLogTokenHandle.h"
#include "torvex_sdk/TorvexClass/net/RetryPause.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

using namespace std::chrono_literals;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

namespace orvlog {
namespace {

/// An event of this type is uploaded at once.
constexpr auto immediate = orvAnalytics::ANA_kUpdateCountry;

/// Breaks Base64 into lines, as many tools do.
std::string inLines(std::string text) {
    // The step is 65 because the inserted line break takes one place itself. A text of 130 letters
    // gets breaks at 64 and 129, which makes lines of 64, 64 and 2 letters. A text of exactly 64
    // gets just the final break.
    for (size_t end = 64; end < text.size(); end += 65)
        text.insert(end, "\n");
    return text + "\n";
}

/// An app that was started before, whose event log is on. The token service and the logging service are on
/// this machine.
class EventLogTest : public testing::Test {
protected:
    // The list of analytics events starts out empty, so the log's own events, such as
    // "OGL_SendToServer_Start", stay out of the uploads. Tests can then compare an upload with
    // exactly the names they recorded.
    EventLogTest() {
        settings.values["ana20201231_k1reg"] = true;
        configure("type = logging_all");
        listEvents({});
        answer(200, key.encrypt(tokenReply));
    }

    /// Writes "app.txt" with these additional lines for the event log.
    void configure(const std::string& lines) {
        // The additional lines come last, so they can replace a value from above.
        // WithoutItsServicesItIsOffAndTellsWhy empties project_id and token_url in this way.
        assets.write("app.txt",
                     "version = 3\n[OrvGoolgLog]\nproject_id = candy\nupload_url = " + server.url("/log") +
                         "\ntoken_url = " + server.url("/token") +
                         "\ntoken_letters = xyz\ntoken_key = <<<END\n" + key.pem() + "END\n" + lines + "\n");
    }

    /// Activates only these analytics events.
    void listEvents(const std::vector<std::string>& names) {
        Json activated = Json::object();
        for (const std::string& name : names)
            activated[name] = true;
        // "none" is no base property, so this choice adds none of them to an event. Leaving
        // "base_properties" out would have the opposite effect and add the whole set.
        assets.write("sdk_event.json",
                     compactJsonText(Json{{"activated", activated}, {"base_properties", {"none"}}}));
    }

    /// Sets how the two services answer from now on.
    void answer(int uploadStatus, const std::string& tokenBody) {
        // The lambda copies the status and the body, since the server calls it long after this
        // method has returned. A path other than logPath gets the token reply, with the status
        // left at its default.
        server.answerBy([=](const HttpServer::Request& request) {
            return request.path == logPath ? HttpServer::Answer{.status = uploadStatus}
                                           : HttpServer::Answer{.body = tokenBody};
        });
    }
    void answerUploads(int status) { answer(status, key.encrypt(tokenReply)); }
    void holdAnswersWhile(const std::atomic<bool>& isHeld) {
        // The flag is captured by reference, so a test can hold and release answers repeatedly,
        // but must release them before its local flag goes away. Token requests are held too and
        // then get an empty body, which is why tests call start() first.
        server.answerBy([&isHeld](const HttpServer::Request&) {
            while (isHeld)
                std::this_thread::yield();
            return HttpServer::Answer{};
        });
    }

    /// Starts the event log and waits until it could upload something.
    void start() {
        EXPECT_TRUE(orvlog::isLoggingOpen());
        EXPECT_TRUE(engine.stepUntil([] { return !OrvLogTokenHandle::getToken().empty(); }));
        // The first token starts an upload by itself. Waiting for its end keeps it from mixing
        // with the uploads that the test is about to count.
        EXPECT_TRUE(engine.stepUntil([] { return !OrvEventLogger::isFlushing; }));
    }

    static void record(const std::string& name,
                       orvAnalytics::ANA_LOG_EVENT_TYPE type = orvAnalytics::ANA_kLevelStart) {
        // With its default type a record just waits in the queue. It takes the type "immediate", a
        // full queue, the timer, a pause or a resume to send it.
        orvlog::sendFirebaseEvent(name, type, {});
    }

    static void returnToGame() {
        // After a failure, requests are held back for a while. The pauses have to end before
        // onResume(), or the resume could pass without an upload.
        RetryPause::endAll();
        orvlog::onResume();
    }

    std::vector<HttpServer::Request> requestsTo(const std::string& path) const {
        std::vector<HttpServer::Request> found = server.requests();
        std::erase_if(found, [&](const HttpServer::Request& request) { return request.path != path; });
        return found;
    }

    /// Waits for the end of the upload with this number, counted from 1, and returns the names of its events.
    std::vector<std::string> upload(size_t number) {
        // A request is listed when it arrives, before its answer has been handled. The second wait
        // lets the log finish with the answer, so that the store and the queue can be checked
        // afterwards. Failed uploads count as well: after one 503, the repetition is upload(2).
        EXPECT_TRUE(engine.stepUntil([&] { return requestsTo(logPath).size() >= number; }));
        EXPECT_TRUE(engine.stepUntil([] { return !OrvEventLogger::isFlushing; }));
        Json body;
        parseJsonText(requestsTo(logPath).at(number - 1).body, &body);
        std::vector<std::string> names;
        for (const Json& entry : jsonArray(body, "entries"))
            names.push_back(jsonString(jsonAt(entry, "jsonPayload"), "event_name"));
        return names;
    }

    static std::vector<std::string> storedLines() {
        // A stored line is the record's number, a bar and its JSON text, as in "2|{}".
        return OrvEventStorage::store()->getStrings("OrvGoogleLogEventsV2");
    }
    [[nodiscard]] bool waitForStored(size_t count) {
        return engine.stepUntil([&] { return storedLines().size() == count; });
    }

    // The configured upload_url ends with "/log". The log itself appends the rest.
    static constexpr const char* logPath = "/log/v2/entries:write";

    const TokenKey key;
    /// Too long for one block of the key.
    const std::string token = std::string(150, 't');
    /// Due for renewal 40 minutes after the test's start, and valid for an hour.
    const std::string tokenReply =
        R"({"access_token":")" + token +
        R"(","timestamp_get":1700049600.5,"expires_in":3600,"timestamp_expire":1700052000})";
    HttpServer server;
    FakeDevice device;
    TestAssets assets;
    FakeJavaSide java;
    MemorySettings settings;
    LogCapture log;
    // Members are destroyed in reverse order. As the last one, the engine goes first, while the
    // server, the settings and the fakes still exist.
    SteppedEngine engine;
};

TEST_F(EventLogTest, ARecordTravelsToTheLoggingService) {
    listEvents({"OGL_SendToServer_Start"});
    // Property values arrive as text: 3.0 becomes "3", while 0.5 and 4e9, which is too big for 32
    // bits, get six decimals. True becomes "1" and a list becomes empty. The names are sorted
    // after event_name and orv_idx.
    orvlog::sendFirebaseEvent(
        "level", orvAnalytics::ANA_kLevelStart,
        {{"text", "ä\"|"}, {"half", 0.5}, {"big", 4e9}, {"whole", 3.0}, {"yes", true}, {"list", {1}}});
    // "timestamp" and "insertId" are expected twice in the body, once in the payload and once
    // beside it in the entry.
    orvlog::sendEvent("own", {{"timestamp", "now"}, {"insertId", "7"}});
    upload(1);

    const std::string user = TorvexFile::getInstance()->getRandomUUID();
    // The configured token_letters "xyz" are split up: x goes before the user, y before the
    // seconds and z to the end. The request carries the MD5 of this text.
    const std::string proof = "x" + user + "y1700049600z";
    const HttpServer::Request question = requestsTo("/token").at(0);
    EXPECT_EQ(question.method, "POST");
    EXPECT_EQ(question.header("Content-Type"), "text/plain");
    EXPECT_EQ(question.body, R"({"timestamp":"1700049600","user_id":")" + user + R"(","validation":")" +
                                 engine::md5(proof.data(), proof.size()) + R"("})");

    // From here on this variable hides the method upload(), so the wait for the upload has to come
    // earlier.
    const HttpServer::Request upload = requestsTo(logPath).at(0);
    EXPECT_EQ(upload.method, "POST");
    EXPECT_EQ(upload.header("Authorization"), "Bearer " + token);
    EXPECT_EQ(upload.header("Content-Type"), "application/json");
    // The third entry is recorded by the upload as it starts, and its orvctm_size of 3 includes
    // itself.
    EXPECT_EQ(
        upload.body,
        R"({"resource":{"type":"generic_node","labels":{"project_id":"candy"}},"entries":[)"
        R"({"jsonPayload":{"event_name":"level","orv_idx":"1","big":"4000000000.000000","half":"0.500000",)"
        R"("list":"","text":"ä\"|","whole":"3","yes":"1"}},)"
        R"({"jsonPayload":{"event_name":"own","insertId":"7","timestamp":"now",)"
        R"("local_time":"2023-11-15 12:00:00","orv_idx":"2","time":"1700049600","user_id":")" +
            user +
            R"(","ver":"12","pkg_n":"com.brisvale.test","group":"0","plt":"Android"},"timestamp":"now","insertId":"7"},)"
            R"({"jsonPayload":{"event_name":"OGL_SendToServer_Start","orv_idx":"3",)"
            R"("orvctm_event_name":"ANA_kce_OGL_SendToServer_Start","orvctm_firstver":"12","orvctm_idx":"1",)"
            R"("orvctm_size":"3"}}],"logName":"projects/candy/logs/events"})");
}

TEST_F(EventLogTest, AFailedUploadIsRepeatedAndARejectedOneIsNot) {
    start();
    answerUploads(503);
    record("a", immediate);
    // The upload is under way as soon as "a" is recorded, but its records are gathered later. So
    // "b" still travels with it.
    record("b");
    EXPECT_THAT(upload(1), ElementsAre("a", "b"));
    ASSERT_TRUE(waitForStored(2));

    // Status 503 kept "a" and "b" for a repetition. Status 400 settles the records of its upload,
    // so "a", "b" and "c" are gone afterwards and the third upload has "d" alone.
    answerUploads(400);
    returnToGame();
    record("c", immediate);
    EXPECT_THAT(upload(2), ElementsAre("a", "b", "c"));
    // A repeated record keeps the number that it was given at first.
    EXPECT_THAT(requestsTo(logPath)[1].body, HasSubstr(R"({"event_name":"a","orv_idx":"1"})"));

    answerUploads(200);
    returnToGame();
    record("d", immediate);
    EXPECT_THAT(upload(3), ElementsAre("d"));
    EXPECT_TRUE(waitForStored(0));
}

TEST_F(EventLogTest, AStoredRecordSurvivesAKillDuringItsUpload) {
    server.answerBy([this](const HttpServer::Request& request) {
        if (request.path != logPath)
            return HttpServer::Answer{.body = key.encrypt(tokenReply)};
        // The child process can't see the requests that the parent's server has received. A file
        // is visible to both, so it tells the child when to die.
        assets.write("upload has begun", "");
        return HttpServer::Answer{.delay = HttpServer::forever};
    });
    const auto dieDuringAnUpload = [this] {
        // Without a network the pause can just store the two records, so the kill meets an upload
        // that was read from the store.
        java.answer("isNetworkAvailable", false);
        record("a");
        record("b");
        orvlog::onPause();
        EXPECT_TRUE(waitForStored(2));
        java.answer("isNetworkAvailable", true);
        orvlog::onResume();
        EXPECT_TRUE(
            engine.stepUntil([this] { return std::filesystem::exists(assets.path("upload has begun")); }));
        std::raise(SIGKILL);
    };
    EXPECT_EXIT(dieDuringAnUpload(), testing::KilledBySignal(SIGKILL), "");

    answerUploads(200);
    // This is the first record of the parent process, which plays the next run of the app. The
    // child's request reached the same server and was number 1, hence upload(2) below.
    record("c");
    EXPECT_THAT(upload(2), ElementsAre("a", "b", "c"));
    EXPECT_TRUE(waitForStored(0));
    // The attempt that was killed counts too, since the number was stored before the answer came.
    EXPECT_EQ(OrvEventStorage::store()->getInt32("orv_google_send_count"), 2);
}

TEST_F(EventLogTest, WhatIsUploadedInTheBackgroundIsNotSentAgain) {
    start();
    std::atomic<bool> isHeld = true;
    holdAnswersWhile(isHeld);
    record("a");
    orvlog::onPause();
    // There is no waiting here: with a network, onPause() has to store the record before it
    // returns.
    EXPECT_THAT(storedLines(), SizeIs(1));
    isHeld = false;
    // No frame runs until the player returns, and the process may be killed before that.
    const auto end = std::chrono::steady_clock::now() + 1min;
    // stepUntil() would run frames and hide a removal that depends on them. This loop leaves the
    // work to the background threads.
    while (!storedLines().empty() && std::chrono::steady_clock::now() < end)
        std::this_thread::yield();
    EXPECT_THAT(storedLines(), IsEmpty());
}

TEST_F(EventLogTest, ARecordDuringAnUploadIsNotLost) {
    start();
    std::atomic<bool> isHeld = true;
    holdAnswersWhile(isHeld);
    record("a", immediate);
    ASSERT_TRUE(engine.stepUntil([&] { return requestsTo(logPath).size() == 1; }));
    // The first request has already been sent with "a" alone, so "b" has to wait for the next one.
    record("b");
    isHeld = false;
    EXPECT_THAT(upload(1), ElementsAre("a"));

    isHeld = true;
    record("c", immediate);
    ASSERT_TRUE(engine.stepUntil([&] { return requestsTo(logPath).size() == 2; }));
    record("d");
    orvlog::onPause();
    EXPECT_TRUE(waitForStored(3)) << "The process may be killed before the answer.";
    isHeld = false;
    EXPECT_THAT(upload(2), ElementsAre("b", "c"));
    // Of the three stored records, "b" and "c" were in the accepted upload. Just "d" remains.
    EXPECT_TRUE(waitForStored(1));
}

TEST_F(EventLogTest, APauseStoresEverythingBeforeItUploads) {
    start();
    java.answer("isNetworkAvailable", false);
    record("a");
    orvlog::onPause();
    // Without a network the pause stores in the background, so this has to be waited for. The
    // second pause below has a network and is checked at once.
    ASSERT_TRUE(waitForStored(1));

    java.answer("isNetworkAvailable", true);
    answerUploads(500);
    record("b");
    orvlog::onPause();
    EXPECT_THAT(storedLines(), SizeIs(2));
    EXPECT_THAT(upload(1), ElementsAre("a", "b"));

    // The failed upload stores its records once more, which leaves no copies.
    ASSERT_TRUE(engine.stepUntil([] { return !OrvEventLogger::isFlushing; }));
    answerUploads(200);
    returnToGame();
    EXPECT_THAT(upload(2), ElementsAre("a", "b"));
    EXPECT_TRUE(waitForStored(0));
}

TEST_F(EventLogTest, ARecordThatAPauseStoresWhileItLeavesTheMemoryIsSentInTheSameRun) {
    start();
    java.answer("isNetworkAvailable", false);
    record("a");
    orvlog::onPause();
    // Stepping the engine would let the record leave the memory. Spinning without a frame keeps it
    // both in memory and in the store for the second pause.
    while (storedLines().empty())
        std::this_thread::yield();

    // Until the next frame the record is still in memory, too.
    java.answer("isNetworkAvailable", true);
    answerUploads(503);
    orvlog::onPause();
    EXPECT_THAT(upload(1), ElementsAre("a"));
    answerUploads(200);
    returnToGame();
    // Having been sent from both places at once must not make the record count as settled. After
    // the 503 it is due again, without a restart.
    EXPECT_THAT(upload(2), ElementsAre("a"));
}

TEST_F(EventLogTest, AFullDiskLosesNoRecord) {
    start();
    java.answer("isNetworkAvailable", false);
    {
        const FullEventLogDisk disk;
        record("a");
        orvlog::onPause();
        bool isTried = false;
        // A failed attempt to store leaves no trace to wait for. This empty task is queued after
        // it, so once its callback has run, the attempt is over.
        engine::TaskPool::getInstance()->enqueue(
            engine::TaskPool::Queue::Other, [] {}, [&] { isTried = true; });
        ASSERT_TRUE(engine.stepUntil([&] { return isTried; }));
        EXPECT_THAT(storedLines(), IsEmpty());
    }
    java.answer("isNetworkAvailable", true);
    orvlog::onResume();
    EXPECT_THAT(upload(1), ElementsAre("a"));
}

TEST_F(EventLogTest, ANewRecordNeverHasTheNumberOfAStoredOne) {
    // The store must be initialized by hand, because the test uses it before the first record has
    // started the log.
    kv::initialize(device.writablePath());
    OrvEventStorage::store()->setStrings("OrvGoogleLogEventsV2", {R"(2|{"event_name":"a"})"});
    // A count of 1 would give "b" the number 2, which the stored "a" already has. Records are told
    // apart by number, so one of the two would be lost.
    OrvEventStorage::store()->setUInt32("orv_google_log_count", 1);
    record("b");
    EXPECT_THAT(upload(1), ElementsAre("a", "b"));
}

TEST_F(EventLogTest, ALongQueueAnImportantEventAndTheTimerStartAnUpload) {
    start();
    // Nineteen records stay in the queue over ten frames. The twentieth starts the upload.
    for (int i = 0; i < 19; i++)
        record("one of many");
    engine.step(10);
    EXPECT_THAT(requestsTo(logPath), IsEmpty());
    record("one of many");
    EXPECT_THAT(upload(1), SizeIs(20));

    size_t uploads = 1;
    for (const auto type :
         {orvAnalytics::ANA_kRegistUser, orvAnalytics::ANA_kUpdateCountry, orvAnalytics::ANA_kUpdateUser}) {
        record("important", type);
        EXPECT_TRUE(OrvEventLogger::isFlushing);
        EXPECT_THAT(upload(++uploads), ElementsAre("important"));
    }

    // One ordinary record is neither important nor a long queue, so it is left to the timer.
    record("later");
    engine.step(1, 60);
    EXPECT_THAT(upload(++uploads), ElementsAre("later"));
}

TEST_F(EventLogTest, TheTokenIsRenewedInTime) {
    start();
    const std::string renewed =
        R"({"access_token":"new","timestamp_get":1700052100,"expires_in":3600,"timestamp_expire":1700054500})";
    answer(200, key.encrypt(renewed));
    // Renewal is due 2400 seconds after the start, as 1700052000 - 1700049600 = 2400. One second
    // earlier the log must not ask again.
    engine.clock().advance(2399s);
    record("a");
    engine.step(10);
    EXPECT_THAT(requestsTo("/token"), SizeIs(1));

    engine.clock().advance(1s);
    EXPECT_EQ(OrvLogTokenHandle::getToken(), token) << "the old one is good until the new one is there";
    EXPECT_TRUE(engine.stepUntil([] { return OrvLogTokenHandle::getToken() == "new"; }));
    EXPECT_THAT(requestsTo("/token"), SizeIs(2));
    EXPECT_THAT(requestsTo(logPath), IsEmpty()) << "only a first token starts an upload";

    // The new token ends at 1700052100 + 3600 = 1700055700. The clock now shows 1700049600 + 2400
    // + 3701 = 1700055701, one second later.
    engine.clock().advance(3701s);
    EXPECT_EQ(OrvLogTokenHandle::getToken(), "");
}

TEST_F(EventLogTest, ARefusedTokenIsReplaced) {
    start();
    answerUploads(401);
    // start() has used the first token request. The 401 makes the log drop that token, although it
    // is not yet due for renewal, and ask a second time.
    record("a", immediate);
    upload(1);
    EXPECT_TRUE(engine.stepUntil([this] { return requestsTo("/token").size() == 2; }));
}

TEST_F(EventLogTest, AWrongClockDoesNotStopTheUploads) {
    // Every token seems to have expired a day ago.
    engine.clock().setWallTime(FakeClock::start + 24h);
    start();
    record("ahead", immediate);
    EXPECT_THAT(upload(1), ElementsAre("ahead"));

    // While the network is off, reading the expired token cannot ask for another one. The clock
    // can then jump back to a time before the token arrived.
    java.answer("isNetworkAvailable", false);
    engine.clock().setWallTime(FakeClock::start + 48h);
    EXPECT_EQ(OrvLogTokenHandle::getToken(), "");
    java.answer("isNetworkAvailable", true);
    engine.clock().setWallTime(FakeClock::start);
    record("right", immediate);
    EXPECT_THAT(upload(2), ElementsAre("right"));
}

TEST_F(EventLogTest, AReplyWithoutATokenIsAskedForAgain) {
    std::string damaged = key.encrypt(tokenReply);
    // Turning round 90 letters within the Base64 text keeps its length, its alphabet and its
    // ending. It can still be decoded, but not decrypted to the reply.
    std::reverse(damaged.end() - 100, damaged.end() - 10);
    std::string endless = tokenReply;
    // The token grows from 150 to 16,150 letters, which is too long to be accepted.
    endless.insert(endless.find(token), 16'000, 't');
    for (const std::string& body :
         {std::string(), std::string("no Base64"), key.encrypt("no JSON"),
          key.encrypt(R"({"access_token":"t","expires_in":1e99})"), damaged, key.encrypt(endless)}) {
        answer(200, body);
        const size_t asked = requestsTo("/token").size();
        RetryPause::endAll();
        EXPECT_TRUE(engine.stepUntil([&] {
            record("a");
            EXPECT_EQ(OrvLogTokenHandle::getToken(), "");
            engine.clock().advance(1s);
            // Two more requests are needed, because the second shows that the log asked again
            // after receiving this body. With 4 requests before, the wait ends at 6.
            return requestsTo("/token").size() > asked + 1;
        }));
    }
    // Many bad replies have come by now, but the log tells of them once.
    EXPECT_THAT(log.lines(), Contains(HasSubstr(server.url("/token") + "\" (status 200)")).Times(1));
    answer(200, inLines(key.encrypt(tokenReply)));
    EXPECT_TRUE(engine.stepUntil([this] {
        engine.clock().advance(1min);
        return !OrvLogTokenHandle::getToken().empty();
    }));
}

TEST_F(EventLogTest, ServicesThatFailAreLeftAloneAndNothingIsLost) {
    start();
    answerUploads(403);
    for (int minute = 0; minute < 60; minute++) {
        record("a");
        engine.clock().advance(1min);
        engine.step(1, 60);
        ASSERT_TRUE(engine.stepUntil([] { return !OrvEventLogger::isFlushing; }));
    }
    // With a timer that fires each minute, an hour without pauses would bring about 60 uploads.
    EXPECT_LE(requestsTo(logPath).size(), 10);
    EXPECT_THAT(log.lines(), Contains(HasSubstr(server.url(logPath) + "\" (status 403)")).Times(1));

    // Until then the phone's analytics must not get what the log still has.
    orvAnalytics::OrvGoogleAnalytics::getInstance()->onOrvANACustomEvent("custom", EventProperties());
    EXPECT_THAT(java.callsOf("SendGoogleAnalyticsEventLog"), IsEmpty());

    answerUploads(200);
    const size_t uploads = requestsTo(logPath).size();
    returnToGame();
    // The 60 records named "a" and the custom event add up to 61.
    EXPECT_THAT(upload(uploads + 1), AllOf(SizeIs(61), Contains("custom")));
}

TEST_F(EventLogTest, ATokenServiceThatFailsIsAskedAgainBeforeTheStorageIsFull) {
    server.answerBy([](const HttpServer::Request&) { return HttpServer::Answer{.status = 503}; });
    record("a");
    EXPECT_TRUE(engine.stepUntil([this] { return !log.lines().empty(); }));
    // Together with the first, this makes 200 records, half of the 400 that the storage keeps.
    // Record 201 makes the log ask again, although the clock has not moved.
    for (int i = 0; i < 199; i++)
        record("a");
    engine.step(10);
    EXPECT_THAT(requestsTo("/token"), SizeIs(1));
    record("a");
    EXPECT_TRUE(engine.stepUntil([this] { return requestsTo("/token").size() == 2; }));
}

TEST_F(EventLogTest, WithoutItsServicesItIsOffAndTellsWhy) {
    configure("type = logging_all\nproject_id =\ntoken_url =");
    EXPECT_FALSE(orvlog::isLoggingOpen());
    EXPECT_THAT(log.lines(), Contains(HasSubstr("project_id")));
    EXPECT_THAT(log.lines(), Contains(HasSubstr("token_url")));
}

TEST_F(EventLogTest, TheConfigurationSwitchesItOn) {
    const struct {
        const char* lines;
        // It is also the exit code of the child process, which is how the result gets back to the
        // test.
        int isOpen;
    } cases[] = {
        {"type = logging_all", 1},  {"type = logging_all\nisOpen = false", 0},
        {"type = firebase_all", 0}, {"type = firebase_all\nisOpen = true", 1},
        {"type = something", 0},    {"", 0},
    };
    // Without a request, the forked processes start no thread, which the thread sanitizer would not survive.
    java.answer("isNetworkAvailable", false);
    for (const auto& [lines, isOpen] : cases) {
        SCOPED_TRACE(lines);
        configure(lines);
        // A process reads its configuration only once.
        EXPECT_EXIT(std::_Exit(orvlog::isLoggingOpen()), testing::ExitedWithCode(isOpen), "");
    }
}

TEST_F(EventLogTest, AFilteredLogHasOnlyTwoTypes) {
    configure("type = logging_all\nFilterOrNot = true");
    start();
    record("level");
    // This type starts an upload at once in an unfiltered log. Here it is not even recorded.
    record("user", orvAnalytics::ANA_kUpdateUser);
    record("ads", orvAnalytics::ANA_kOrvGeneralEvent_5Mins_Ad_Shows);
    EXPECT_THAT(upload(1), ElementsAre("ads"));
}

TEST_F(EventLogTest, TheStorageKeepsTheNewestRecords) {
    start();
    // The storage is never destroyed, so tasks that still run in the background after the test
    // cannot outlive it.
    static OrvEventStorage& storage = *new OrvEventStorage;
    // Half of them are stored in the background while the others are stored at once, and none gets lost.
    for (uint32_t number = 1; number <= 400; number += 2) {
        storage.persist({{number, "{}"}});
        OrvEventList paused{{number + 1, "{}"}};
        storage.onPausePersistAndRead(paused);
    }
    ASSERT_TRUE(waitForStored(400));
    // The two ways of storing run side by side, so the first line need not be number 1. The test
    // asks for it instead.
    const std::string oldest = storedLines().front();
    storage.persist({{401, "{}"}});
    ASSERT_TRUE(engine.stepUntil([] { return storedLines().back() == "401|{}"; }));
    EXPECT_THAT(storedLines(), SizeIs(400));
    EXPECT_THAT(storedLines(), Not(Contains(oldest)));
}

}  // namespace
}  // namespace orvlog
