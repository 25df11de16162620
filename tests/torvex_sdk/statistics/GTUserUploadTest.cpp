/*
 * Sends a user's record and the records of props and purchases to a local server, and checks what
 * arrives and when. A change stores its data first and then asks for an upload; the answer, read
 * while the engine is stepped, decides whether the data is done or has to be sent again. Uploads
 * overlap and may arrive out of order, so the tests wait for numbers of requests or for the stored
 * count of accepted ones. The clock is moved by hand, which decides the day and the pause between
 * uploads.
 */
#include <limits>
#include <numeric>
#include <random>

#include <gmock/gmock.h>

#include "tests/tools/Payloads.h"
#include "tests/torvex_sdk/statistics/GTUserTest.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexUserData.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/statistics/TorvexLevelStatistics.h"
#include "torvex_sdk/TorvexClass/statistics/retained/RetainedRecord.h"

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::SizeIs;

namespace {

// Both parts matter: a status of 1 with another info is a refusal, as a test further down shows.
constexpr char accepted[] = R"({"status":1,"data":{"info":"ok"}})";

/// The actions of the statistics server, as its address names them.
constexpr int propRecords = 111;
constexpr int userRecord = 113;
constexpr int purchaseRecords = 114;

/// A player whose record is sent to the server, which accepts everything at first.
class GTUserUploadTest : public GTUserTest {
protected:
    GTUserUploadTest() {
        TorvexFile::getInstance()->setGTStatisticsUser(true);
        // Answers are compressed, so reading one takes the unpacking as well as the JSON.
        server.answer({.body = gzip(accepted)});
    }

    /// Returns what the server has received for an action, oldest first.
    std::vector<Json> received(int act) const {
        // The data follows the action in the query, scrambled. The start has to match as a whole,
        // which also keeps out the requests that settle() makes.
        const std::string start = "act=" + std::to_string(act) + "&data=";
        std::vector<Json> uploads;
        for (const HttpServer::Request& request : server.requests()) {
            if (request.path != "/statistics/www/wwwroot/gateway.php" || request.query.rfind(start, 0) != 0)
                continue;
            uploads.emplace_back();
            EXPECT_TRUE(parseJsonText(unscramble(request.query.substr(start.size())), &uploads.back()));
        }
        return uploads;
    }
    /// Waits for the uploads of an action, and returns the last one.
    Json waitFor(int act, size_t count) {
        // The count includes the uploads since the beginning of the test, not just new ones.
        EXPECT_TRUE(engine.stepUntil([&] { return received(act).size() >= count; }));
        return received(act).back();
    }

    /// Waits for the answer to another request. By then, what was sent before has arrived, too.
    void settle() {
        // The callback refers to this variable, so the function must not return before the answer
        // is there. Tests use it to show that something was not sent, for which there is nothing
        // else to wait.
        bool isAnswered = false;
        user->neworkIsOk([&](const std::string& /*answer*/) { isAnswered = true; });
        EXPECT_TRUE(engine.stepUntil([&] { return isAnswered; }));
    }

    /// Sends the record and waits until the server's answer has been read.
    void uploadRecord() {
        user->getTodayIndex();  // begins a new day if there is one
        // Read after the new day has begun, because that sets the count back to 0. A count from
        // yesterday might not be exceeded for a long time.
        const int count = getSendCount();
        user->onResume();
        EXPECT_TRUE(engine.stepUntil([&] { return getSendCount() > count; }));
    }
    int getSendCount() const {
        // Counts the uploads of today that the server has accepted. A request that is still under
        // way is not in it.
        return std::get<int>(settings.values.at("user_date_gt_today_send_to_server_count"));
    }
    /// Returns the days that the latest record had.
    std::vector<std::string> lastDays() const {
        const Json record = received(userRecord).back();
        std::vector<std::string> days;
        // The days come sorted as text, so "10" stands before "2".
        for (const auto& [day, text] : jsonObject(record, "days"))
            days.push_back(day);
        return days;
    }

    /// Servers refuse a request whose first line is longer than 8 KB.
    void expectShortRequests() const {
        for (const HttpServer::Request& request : server.requests())
            EXPECT_LT(("GET " + request.path + "?" + request.query + " HTTP/1.1\r\n").size(), 8192);
    }

    /// Returns the numbers of the records in an upload.
    static std::vector<int> indexesOf(const Json& upload) {
        std::vector<int> indexes;
        // Purchases arrive under the name "props", too, so this serves both kinds.
        for (const Json& record : jsonArray(upload, "props"))
            indexes.push_back(jsonInt(record, "ai"));
        return indexes;
    }
    void changeProp() { user->updatePropNum(1, 2, -1, 3, {}, 0, 0); }
};

TEST_F(GTUserUploadTest, SendsTheWholeRecord) {
    TorvexPlatform::setIntForKey("StatisticsFirstVersionCode", 9);
    TorvexFile::getInstance()->setDeviceId("device");
    // The first purchase fixes this level as fpl. The 8 set before the second purchase must not
    // change it.
    TorvexFile::getInstance()->setMaxLevel(6);
    user->setup(4);
    user->setMaxLv(9);
    user->customInt(1, 5);
    user->customInt(25, 6);
    user->dbgInfo("text");
    user->userGotGem(3);
    user->userCostGem(1);
    user->purchase(1, 2, 0.5F, 3, {{7, 2}}, 0, 0);
    TorvexFile::getInstance()->setMaxLevel(8);
    user->purchase(1, 2, 0.25F, 3, {{7, 1}, {8, 1}}, 0, 0);
    engine.clock().advance(90s);
    user->onPause();

    // On the first day changes are sent without a pause, so these calls make eight uploads.
    ASSERT_TRUE(engine.stepUntil([&] { return received(userRecord).size() == 8; }));
    std::vector<Json> uploads = received(userRecord);
    // The uploads may arrive in any order. Time has passed only before the pause, so the one with
    // minutes in it is the last.
    const auto last = std::find_if(uploads.begin(), uploads.end(),
                                   [](const Json& upload) { return jsonDouble(upload, "tm") > 0; });
    ASSERT_NE(last, uploads.end());
    EXPECT_EQ(last->erase("dcl"), 1) << "has the figures of all ads";
    // ci25 is the one custom number that is not 0 here, although position 1 was set, too.
    for (int position = 1; position <= 24; position++)
        EXPECT_EQ(jsonInt(*last, "ci" + std::to_string(position)), 0);
    for (int position = 1; position <= 24; position++)
        EXPECT_EQ(last->erase("ci" + std::to_string(position)), 1);
    // Some members are worked out from the calls above: gc is 3 - 1 = 2 gems, tp is 0.5 + 0.25,
    // pps has 2 + 1 of prop 7, tm is 90 seconds as 1.5 minutes, and llt lies 90 seconds after flt.
    EXPECT_EQ(*last,
              Json({{"channel", ""},     {"ci25", 6},
                    {"cnt", ""},         {"days", {{"0", "1,90,1,0,0,0,0,0,0.750,2,1,N,N,-1*0"}}},
                    {"dbg", "text"},     {"device", "Test Phone"},
                    {"di", "device"},    {"flt", 1700049600},
                    {"fpl", 6},          {"fst", 9},
                    {"gc", 2},           {"lg", TorvexUserData::getInstance()->getCurrentLanguageCode()},
                    {"llt", 1700049690}, {"lst", 12},
                    {"lv", 9},           {"md", 0},
                    {"osVersion", "13"}, {"pck", "com.brisvale.test"},
                    {"pps", "7:3|8:1"},  {"ruid", TorvexFile::getInstance()->getRandomUUID()},
                    {"sc", ""},          {"screen", "1080x2400"},
                    {"tas", 0},          {"tcg", 1},
                    {"tm", 1.5},         {"tp", 0.75},
                    {"tpc", 2},          {"tuc", 1},
                    {"up", 4},           {"v", 203}}));
}

TEST_F(GTUserUploadTest, APastDayIsSentUntilThreeLaterDaysHaveReportedIt) {
    user->setup(1);
    uploadRecord();
    // One hour after noon, so that steps of twelve hours give uploads at 1:00 and 13:00 of each
    // day.
    engine.clock().setWallTime(FakeClock::start + 1h);
    // There are two uploads on each day. The first one counts.
    const std::vector<std::vector<std::string>> expected = {
        {"0", "1"},           {"0", "1"},      {"0", "1", "2"},      {"0", "1", "2"},
        {"0", "1", "2", "3"}, {"1", "2", "3"}, {"1", "2", "3", "4"}, {"2", "3", "4"}};
    for (const std::vector<std::string>& days : expected) {
        engine.clock().advance(12h);
        uploadRecord();
        EXPECT_EQ(lastDays(), days);
    }
}

// Someone plays for months without a network. The server would refuse the address of a longer upload.
TEST_F(GTUserUploadTest, ManyDaysAreSentInParts) {
    user->setup(1);
    // Without sampling nothing is sent, so the days pile up as they would without a network.
    TorvexFile::getInstance()->setGTStatisticsUser(false);
    for (int day = 0; day < 50; day++) {
        user->userGotGem(1);
        engine.clock().advance(24h);
    }
    TorvexFile::getInstance()->setGTStatisticsUser(true);
    std::set<std::string> days;
    for (int day = 50; day < 60; day++) {
        uploadRecord();
        // An upload has at most 21 days, and today must be among them however many older ones
        // still wait. Ten uploads on ten days are enough to bring all 60.
        EXPECT_THAT(lastDays(), SizeIs(testing::Le(21)));
        EXPECT_THAT(lastDays(), testing::Contains(std::to_string(day)));
        EXPECT_EQ(jsonInt(received(userRecord).back(), "md"), day);
        for (const std::string& sent : lastDays())
            days.insert(sent);
        engine.clock().advance(24h);
    }
    EXPECT_THAT(days, SizeIs(60));
}

TEST_F(GTUserUploadTest, AnEagerPlayersDaysAreSentInPartsThatFitIntoRequests) {
    // The generator keeps its default seed, so every run has the same data.
    std::minstd_rand random;
    // Writes 14 days with 150 levels each directly into the record, which is much more than one
    // request can hold.
    const auto record = engine::create<gtuser2::GTDataUser>();
    for (int day = 0; day < 14; day++) {
        record->days[day] = gtuser2::GTDataDay::create();
        record->days[day]->loginGame();
        for (int level = 0; level < 150; level++)
            record->days[day]->levels.push_back({level, 1, static_cast<int>(random() % 300)});
    }
    record->save();
    engine.clock().advance(14 * 24h);
    user->setup(1);

    std::set<std::string> days;
    // 15 days wait, with today. Neither upload can take all of them, but together they must, and
    // the second may go out 120 seconds after the first.
    for (int upload = 0; upload < 2; upload++) {
        uploadRecord();
        for (const std::string& day : lastDays())
            days.insert(day);
        EXPECT_THAT(lastDays(), SizeIs(testing::Lt(15)));
        engine.clock().advance(120s);
    }
    EXPECT_THAT(days, SizeIs(15));
    expectShortRequests();
}

TEST_F(GTUserUploadTest, TheSeventhUploadOfADayHasOnlyThatDay) {
    user->setup(1);
    engine.clock().advance(24h);
    for (int upload = 1; upload <= 7; upload++) {
        uploadRecord();
        // Day 0 accompanies day 1 six times. After that the past day is left out for the rest of
        // the day.
        EXPECT_THAT(lastDays(), SizeIs(upload <= 6 ? 2 : 1)) << upload;
        engine.clock().advance(120s);
    }
}

TEST_F(GTUserUploadTest, AfterTheFirstDayTwoMinutesPassBetweenUploads) {
    user->setup(1);
    uploadRecord();
    // Must not lead to a request, or there would be more than three uploads below.
    user->onResume();  // Nothing has changed.
    engine.clock().advance(1s);
    uploadRecord();
    engine.clock().advance(24h);
    uploadRecord();
    // Shortly before the two minutes are over, a change is kept back. One second later it may go.
    engine.clock().advance(119s);
    user->userGotGem(1);
    settle();
    EXPECT_THAT(received(userRecord), SizeIs(3));
    engine.clock().advance(1s);
    uploadRecord();
    // The last upload now lies in the future. The pause must not be measured from there, or
    // nothing would be sent until the clock has caught up.
    engine.clock().setWallTime(FakeClock::start + 24h);  // The player has set the clock back.
    uploadRecord();
}

TEST_F(GTUserUploadTest, FromTheFourthDayFiveMinutesPassBetweenUploads) {
    TorvexFile::getInstance()->setFirstLaunchSec(FakeClock::start.count());
    user->setup(1);
    // After 72 hours the longer pause applies: 299 seconds are too few and 300 are enough.
    engine.clock().advance(72h);
    uploadRecord();
    engine.clock().advance(299s);
    user->userGotGem(1);
    settle();
    EXPECT_THAT(received(userRecord), SizeIs(1));
    engine.clock().advance(1s);
    uploadRecord();
}

TEST_F(GTUserUploadTest, TheNumberOfUploadsSurvivesARestart) {
    user->setup(1);
    engine.clock().advance(24h);
    uploadRecord();
    // As if six uploads had been accepted before the restart. The next one is then the seventh and
    // has today alone.
    settings.values["user_date_gt_today_send_to_server_count"] = 6;
    user->setup(1);
    uploadRecord();
    EXPECT_THAT(lastDays(), ElementsAre("1"));
}

TEST_F(GTUserUploadTest, TheRecordFollowsTheLevelStatistics) {
    user->setup(1);
    TorvexLevelStatistics* const levels = TorvexLevelStatistics::getInstance();
    levels->levelStart_statistics(1, 4);
    levels->levelReplay_statistics(1, 4, 0, 100, "", {});
    levels->levelStart_statistics(1, 4);
    levels->levelFinish_statistics(1, 4, 9, 100, 1, 0, 100, "", {});
    engine.clock().advance(1s);
    user->onPause();
    // The calls to the level statistics reach the user's record: level 4 was first replayed and
    // then won.
    EXPECT_EQ(stored("0"), "1,1,1,2,1,0,1,0,0.000,0,0,4*3*0|4*1*0,N,-1*0");
    ASSERT_TRUE(engine.stepUntil([&] {
        const std::vector<Json> records = received(userRecord);
        // Winning level 4 makes 5 the level that is reported.
        return std::any_of(records.begin(), records.end(),
                           [](const Json& record) { return jsonInt(record, "lv") == 5; });
    }));
}

TEST_F(GTUserUploadTest, AnAnswerAfterMidnightDoesNotCountForTheNewDay) {
    user->setup(1);
    // The request leaves on day 0. The engine is not stepped before midnight, so its answer is
    // read on day 1.
    user->onResume();
    engine.clock().advance(12h);
    EXPECT_EQ(user->getTodayIndex(), 1);
    // An answer lets the record be saved.
    const std::string before = storedText();
    user->setCustomIntAndNoAtOnceSendToServer(3, 1);
    ASSERT_TRUE(engine.stepUntil([&] { return storedText() != before; }));
    // The accepted upload belongs to yesterday, so today's count must still be 0.
    EXPECT_EQ(getSendCount(), 0);
}

TEST_F(GTUserUploadTest, APlayerWhoIsNotSampledSendsNothing) {
    TorvexFile::getInstance()->setGTStatisticsUser(false);
    // A day that cannot be reached by chance. The 0 at the end shows that the returns were looked
    // at although the player is not sampled.
    RetainedRecord::setSendDay(std::numeric_limits<int>::max());
    user->setup(1);
    user->userGotGem(5);
    user->userCostGem(2);
    user->purchase(1, 2, 1.9999F, 3, {{7, 2}}, 0, 0);
    changeProp();
    std::string answer;
    user->neworkIsOk([&](const std::string& text) { answer = text; });
    ASSERT_TRUE(engine.stepUntil([&] { return !answer.empty(); }));
    EXPECT_EQ(answer, accepted);
    const std::vector<HttpServer::Request> requests = server.requests();
    // The question whether the network works is the single request, so none of the changes above
    // was sent.
    ASSERT_THAT(requests, SizeIs(1));
    EXPECT_EQ(requests[0].query, "act=115&data=");
    EXPECT_FALSE(settings.values.contains("user_data_gt_unsendList_prop_202"));

    // The totals are kept in any case.
    EXPECT_EQ(std::get<int>(settings.values.at("gtu2128919_r_1")), 1);
    EXPECT_EQ(std::get<int>(settings.values.at("gtu2128919_r_2")), 1);
    // The price is cut to three decimals and not rounded, or 1.9999 would have become 2.
    EXPECT_EQ(std::get<float>(settings.values.at("gtu2128919_r_3")), 1.999F);
    EXPECT_EQ(std::get<int>(settings.values.at("gtu2128919_r_4")), 1);
    EXPECT_EQ(std::get<int>(settings.values.at("gtu2128919_r_5")), 2);
    EXPECT_EQ(std::get<int>(settings.values.at("gtu2128919_r_6")), 5);

    // And each change is an occasion to ask where the player comes from, and to report the returns.
    EXPECT_THAT(java.callsOf("callGoogleReferrerApi"), SizeIs(1));
    EXPECT_EQ(RetainedRecord::getSendDay(), 0);
}

TEST_F(GTUserUploadTest, APurchaseIsSentWithItsProps) {
    TorvexFile::getInstance()->setDeviceId("device");
    TorvexFile::getInstance()->setMaxLevel(8);
    user->setup(1);
    engine.clock().advance(119s);
    // Each prop of the purchase gets a record of its own, in the order of the props' numbers, so
    // prop 6 comes first.
    user->purchase(1, 2, 0.5F, 3, {{7, 20}, {6, 10}}, 4, 5);

    const Json props = waitFor(propRecords, 1);
    Json record = {{"ai", 1},           {"cdi", 0},
                   {"ci1", 4},          {"ci2", 5},
                   {"cml", 8},          {"deviceId", "device"},
                   {"flt", 1700049600}, {"gais", Json::array()},
                   {"lsl", 3},          {"lth", 1},
                   {"pc", 10},          {"pid", 6},
                   {"pltid", 1},        {"pt", 1700049719},
                   {"ptm", 0},          {"randomUUID", TorvexFile::getInstance()->getRandomUUID()}};
    EXPECT_EQ(jsonString(props, "pck"), "com.brisvale.test");
    ASSERT_THAT(jsonArray(props, "props"), SizeIs(2));
    EXPECT_EQ(jsonAt(jsonAt(props, "props"), 0), record);
    EXPECT_THAT(indexesOf(props), ElementsAre(1, 2));

    record.erase("pc");
    // The purchase refers to its two prop records by their numbers in gais. Its own number is 1
    // again, as purchases are counted separately, and the 119 seconds played are 1 whole minute.
    record.update({{"gais", {1, 2}}, {"pid", 2}, {"pm", 0.5}, {"ptm", 1}});
    EXPECT_EQ(waitFor(purchaseRecords, 1), Json({{"pck", "com.brisvale.test"}, {"props", {record}}}));
    EXPECT_EQ(std::get<float>(settings.values.at("AdWorthEventDataUtils_Purchase_increase_value")), 0.5F);
}

TEST_F(GTUserUploadTest, ManyWaitingRecordsAreSentInParts) {
    std::minstd_rand random;
    Json waiting = Json::array();
    for (int index = 1; index <= 400; index++)
        waiting.push_back(
            {{"ai", index}, {"pt", random()}, {"ci1", random()}, {"gais", {random(), random()}}});
    settings.values["user_data_gt_unsendList_prop_202"] = compactJsonText(waiting);
    // Continues the numbering after the waiting records, so that new ones begin at 401.
    settings.values["user_data_gt_autIndex_prop_202"] = 400;
    user->setup(1);
    std::vector<int> sent = indexesOf(waitFor(propRecords, 1));
    // The first upload draws on the 400 waiting records, and each further change adds one. After n
    // uploads the total to reach is therefore 400 + n - 1.
    for (size_t upload = 2; sent.size() < 400 + upload - 2; upload++) {
        changeProp();
        const std::vector<int> indexes = indexesOf(waitFor(propRecords, upload));
        ASSERT_FALSE(indexes.empty());
        sent.insert(sent.end(), indexes.begin(), indexes.end());
    }
    std::vector<int> all(sent.size());
    std::iota(all.begin(), all.end(), 1);
    // Compares the order as well: older records go first, and none is sent twice or left out.
    EXPECT_EQ(sent, all) << "each of them once";
    expectShortRequests();
    EXPECT_TRUE(engine.stepUntil([&] {
        return std::get<std::string>(settings.values.at("user_data_gt_unsendList_prop_202")).empty();
    }));
}

TEST_F(GTUserUploadTest, TheLatestThousandRecordsWait) {
    const std::string key = "user_data_gt_unsendList_prop_202";
    Json waiting = Json::array();
    for (int index = 1; index <= 1000; index++)
        waiting.push_back({{"ai", index}});
    settings.values[key] = compactJsonText(waiting);
    settings.values["user_data_gt_autIndex_prop_202"] = 1000;
    user->setup(1);
    // The list is full with 1000 records, so number 1001 pushes out number 1, the oldest.
    changeProp();
    parseJsonText(std::get<std::string>(settings.values.at(key)), &waiting);
    ASSERT_THAT(waiting, SizeIs(1000));
    EXPECT_EQ(jsonInt(waiting.front(), "ai"), 2);
    EXPECT_EQ(jsonInt(waiting.back(), "ai"), 1001);
}

TEST_F(GTUserUploadTest, TheNextStartSendsAPurchaseThatIsStillWaiting) {
    settings.values["user_data_gt_unsendList_purchase_203"] = std::string(R"([{"ai":8,"pid":2}])");
    // The setup alone must send the purchase; no other call follows. Nothing waits on the side of
    // the props, so no request is made for them.
    user->setup(1);
    EXPECT_THAT(indexesOf(waitFor(purchaseRecords, 1)), ElementsAre(8));
    EXPECT_THAT(received(propRecords), SizeIs(0));
}

TEST_F(GTUserUploadTest, AServerThatFailsIsLeftAloneForAWhile) {
    server.answer({.status = 500});
    user->setup(1);
    user->onResume();
    // The log is the sign that the failure has been noticed, and from then on the pause counts.
    ASSERT_TRUE(engine.stepUntil([this] { return log.text().find("has failed") != std::string::npos; }));
    // On the first day the gem would be sent at once. After a failure it has to wait for five
    // seconds, of which four have passed.
    engine.clock().advance(4s);
    user->userGotGem(1);
    settle();
    EXPECT_THAT(received(userRecord), SizeIs(1));

    server.answer({.body = gzip(accepted)});
    engine.clock().advance(1s);
    uploadRecord();
    // The gem from the time of the pause is not lost; the next upload brings it.
    EXPECT_EQ(jsonInt(received(userRecord).back(), "gc"), 1);
}

TEST_F(GTUserUploadTest, ARecordWaitsUntilTheServerHasAcceptedIt) {
    user->setup(1);
    // Three ways to refuse: a status of 0, a text that cannot be read, and a status of 1 without
    // the right info.
    for (const char* refusal : {"{\"status\":0}", "[", R"({"status":1,"data":{"info":"timeout"}})"}) {
        server.answer({.body = gzip(refusal)});
        changeProp();
    }
    // The engine has not been stepped since the changes, so this is what would remain if the app
    // ended now.
    EXPECT_THAT(std::get<std::string>(settings.values.at("user_data_gt_unsendList_prop_202")),
                testing::HasSubstr("\"ai\":3"))
        << "must be stored before it is sent";
    waitFor(propRecords, 3);
    for (const Json& upload : received(propRecords))
        EXPECT_THAT(indexesOf(upload), SizeIs(1)) << "The others are on their way.";

    // Once the refusals have been read, the next change takes the three records along.
    server.answer({.body = gzip(accepted)});
    size_t count = 3;
    // Adds a record to cause an upload, and returns the numbers of the records that went with it.
    const auto waitingRecords = [&] {
        changeProp();
        return indexesOf(waitFor(propRecords, ++count));
    };
    std::set<int> sentAgain;
    // The refusals are read at different moments, so it may take several uploads until 1, 2 and 3
    // have gone out again.
    ASSERT_TRUE(engine.stepUntil([&] {
        for (const int index : waitingRecords())
            sentAgain.insert(index);
        return sentAgain.count(1) + sentAgain.count(2) + sentAgain.count(3) == 3;
    }));
    // Accepted records leave the stored list, which is an empty text in the end.
    EXPECT_TRUE(engine.stepUntil([&] {
        return std::get<std::string>(settings.values.at("user_data_gt_unsendList_prop_202")).empty();
    }));
}

}  // namespace
