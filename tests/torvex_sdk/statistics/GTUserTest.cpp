/*
 * Plays the life of a user through GTUser and checks the record that a next start of the app would
 * load. Most calls change the record in memory and store it in the settings, from where the
 * fixture's stored() reads it anew; some numbers wait for the next frame. Each day has a text of
 * its own, chosen by the local date, beside totals for the whole life. The later tests cut off
 * writes, limit their size or damage the stored text to see what a restart recovers.
 */
#include "tests/torvex_sdk/statistics/GTUserTest.h"

#include <gmock/gmock.h>

#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthStatistic.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/statistics/tables/LocalEventLogDB.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTDataUser.h"

using namespace std::chrono_literals;
using testing::Pair;

namespace {

TEST_F(GTUserTest, TheFirstStartCountsAUse) {
    user->setup(3);
    // The day's text begins with the mark that the app was used, the seconds played, the uses and
    // the started levels. Then come four counts of how levels ended, money, purchases and spent
    // gems, and three lists, where N is an empty one. The last list has an entry for each use with
    // the level started before it, or -1 if there was none.
    EXPECT_EQ(stored("0"), "1,0,1,0,0,0,0,0,0.000,0,0,N,N,-1*0");
    EXPECT_EQ(stored("firstLoginTime"), FakeClock::start.count());
    EXPECT_EQ(user->getUserTotalUseCount(), 1);
    EXPECT_EQ(user->getUserTotalUseDays(), 1);
    EXPECT_EQ(user->getUserGroup(), 3);
    EXPECT_EQ(db::LocalEventLogDB::getInstance()->countGTLogin(FakeClock::start.count()), 1);
}

TEST_F(GTUserTest, OnlyALongBreakBeginsAnotherUse) {
    user->setup(1);
    user->onPause();
    // A break of exactly 120 seconds still belongs to the same use, and one second more begins
    // another.
    engine.clock().advance(120s);
    user->onResume();
    EXPECT_EQ(user->getUserTotalUseCount(), 1);
    user->onPause();
    engine.clock().advance(121s);
    user->onResume();
    EXPECT_EQ(user->getUserTotalUseCount(), 2);
    EXPECT_EQ(user->getSomeDayUseCount(0), 2);
}

TEST_F(GTUserTest, TimeOutsideOfTheGameIsNotPlayed) {
    user->setup(1);
    // 30 + 5 seconds are played. The 50 between pause and resume are left out, because onResume
    // starts the measuring anew.
    engine.clock().advance(30s);
    user->onPause();
    engine.clock().advance(50s);
    user->onResume();
    engine.clock().advance(5s);
    user->onPause();
    EXPECT_EQ(user->getTodayGameTime(), 35);

    user->onResume();
    // This moves the wall clock alone. Playing time must not depend on it, or changing the phone's
    // time would add five hours.
    engine.clock().setWallTime(FakeClock::start + 5h);
    user->onPause();
    EXPECT_EQ(user->getTodayGameTime(), 35) << "The clock was only set.";

    // Nobody plays for a whole day.
    engine.clock().advance(24h);
    user->onPause();
    EXPECT_EQ(user->getTotalGameTime(), 35);
    // One second less than a day is still accepted. There was no onResume since the last pause, so
    // the time runs from that pause, which has also thrown away the full day before it.
    engine.clock().advance(24h - 1s);
    user->onPause();
    EXPECT_EQ(user->getTotalGameTime(), 35 + 86399);
}

TEST_F(GTUserTest, StoresWhatHappensOnADay) {
    // An earlier run of the app has started level 11 last, so the entry for this use becomes 11*0
    // instead of -1*0.
    settings.values["user_data_gt_last_startLevel_201"] = 11;
    user->setup(1);
    engine.clock().advance(100s);
    user->addStartLevel(12);
    engine.clock().advance(50s);
    user->onPause();
    // The time of a level has its own clock, which has to be paused beside the user's.
    LevelClock::pauseAll();
    engine.clock().advance(30s);
    LevelClock::resumeAll();
    user->onResume();
    engine.clock().advance(45s);
    user->addWinLevel(12, 7, {{"score", 900}});
    engine.clock().advance(105s);
    user->hasDisplayPlacement("P", false);
    user->hasDisplayPlacement("P", false);
    user->clickPlacement("P");
    user->purchase(0, 5, 0.99F, 12, {}, 0, 0);
    // The day has 100 + 50 + 45 + 105 = 300 seconds, and the level 50 + 45 = 95, both without the
    // 30 of the break. In the entry of P the third number counts the shows and the fourth the
    // clicks.
    EXPECT_EQ(stored("0"), "1,300,1,1,1,0,0,0,0.990,1,0,12*1*95,P*0*0*2*1*0,11*0");

    const auto events = java.callsOf("SendGoogleAnalyticsEventLog");
    ASSERT_FALSE(events.empty());
    // The analytics event has the same 95 seconds as the stored level, with the caller's "score"
    // put among the SDK's own members.
    EXPECT_EQ(std::get<std::string>(events.back().arguments[1]),
              R"({"end_type":1,"level_id":12,"level_time":95,"moves":7,"score":900})");
}

TEST_F(GTUserTest, TellsHowLevelsHaveEnded) {
    user->setup(1);
    user->addStartLevel(1);
    user->addFailLevel(1, {});
    user->addStartLevel(1);
    engine.clock().advance(20s);
    user->addReplayLevel(1, {});
    user->addStartLevel(2);
    user->addQuitLevel(2, {});
    user->addStartLevel(3);
    user->addWinLevel(2, 0, {});  // not the level that was started
    // The middle number of a level tells how it ended: 1 won, 2 failed, 3 replayed, 4 quit, and 0
    // not yet. Winning level 2 at the end raises the day's count of wins, but level 3 is the one
    // in play and stays at 0.
    EXPECT_EQ(stored("0"), "1,20,1,4,1,1,1,1,0.000,0,0,1*2*0|1*3*20|2*4*0|3*0*0,N,-1*0");

    // The level was left unfinished when the app ended, and that is what the next use begins with.
    user->setup(1);
    EXPECT_EQ(stored("0"), "1,20,2,4,1,1,1,1,0.000,0,0,1*2*0|1*3*20|2*4*0|3*0*0,N,-1*0|3*0");
}

TEST_F(GTUserTest, EachLocalDayHasARecordOfItsOwn) {
    user->setup(1);
    user->userCostGem(1);
    // The tests start at noon, so twelve hours later it is midnight and the second day begins.
    engine.clock().advance(12h);
    user->userCostGem(2);
    EXPECT_EQ(user->getTodayIndex(), 1);
    EXPECT_EQ(stored("0"), "1,0,1,0,0,0,0,0,0.000,0,1,N,N,-1*0");
    // The twelve hours were still unbooked when the day changed, so they go to the new day as
    // 43200 seconds.
    EXPECT_EQ(stored("1"), "1,43200,0,0,0,0,0,0,0.000,0,2,N,N,N");

    // A player may turn the clock back, and an earlier day goes on.
    engine.clock().setWallTime(FakeClock::start);
    user->userCostGem(4);
    EXPECT_EQ(stored("0"), "1,0,1,0,0,0,0,0,0.000,0,5,N,N,-1*0");
    // The 43200 seconds of day 1 are still stored, but a day after today is answered with 0.
    EXPECT_EQ(user->getSomeDayGameTime(1), 0) << "is in the future";
}

TEST_F(GTUserTest, NothingIsCountedOutsideOfTheRecordsTwoYears) {
    user->setup(1);
    // The days are numbered from 0 to 729, so this is the last one with a place in the record.
    engine.clock().advance(729 * 24h);
    user->userGotGem(1);
    EXPECT_EQ(user->getTodayIndex(), 729);
    const std::string last = storedText();

    engine.clock().advance(24h);
    // None of these calls may change the stored text, which includes the totals and not just the
    // days.
    user->userGotGem(1);
    user->addStartLevel(1);
    user->shouldDisplayPlacement("P");
    user->setCustomInt(3, 1);
    user->purchase(0, 5, 1, 1, {{1, 1}}, 0, 0);
    EXPECT_EQ(user->getTodayIndex(), -1);
    EXPECT_EQ(storedText(), last);

    // 13 hours before noon is 23:00 on the eve of the first day, which would be day -1.
    engine.clock().setWallTime(FakeClock::start - 13h);
    user->userGotGem(1);
    EXPECT_EQ(user->getTodayIndex(), -1);
    EXPECT_EQ(storedText(), last);
}

TEST_F(GTUserTest, CountsTheAdsOfEachPlacement) {
    user->setup(1);
    // The characters that separate entries in the day's text are removed from a placement's name,
    // so this one is counted as "ab". Left in, they would break the text apart when it is read.
    user->shouldDisplayPlacement("a,*|b");
    user->hasDisplayPlacement("ab", true);
    user->torvexDisplayPlacement("ab");
    user->cancelDisplayPlacement("other");
    java.answer("isNetworkAvailable", false);
    user->shouldDisplayPlacement("ab");
    user->cancelDisplayPlacement("ab");
    EXPECT_EQ(stored("0"), "1,0,1,0,0,0,0,0,0.000,0,0,N,ab*2*1*1*0*2|other*0*0*0*0*0,-1*0");
    EXPECT_EQ(TorvexFile::getInstance()->gASSN(), 2);

    engine.clock().advance(24h);
    java.answer("isNetworkAvailable", true);
    user->shouldDisplayPlacement("ab");
    user->shouldDisplayPlacement("other");
    user->shouldDisplayPlacement("third");
    // The 4 is three requests of "ab" over both days and one of "other". "third" was not asked
    // for, and an unknown name adds nothing.
    EXPECT_THAT(user->getInterShouldShowCount({"ab", "other", "unknown"}), Pair(4, 3));
}

TEST_F(GTUserTest, GemsAreSpentAndGot) {
    user->setup(1);
    user->userGotGem(10);
    // A negative change counts as spending and a positive one as getting: 10 - 3 + 5 = 12 are
    // left, 3 were spent and 15 got.
    user->userAlterGem(-3);
    user->userAlterGem(5);
    user->userAlterGem(0);
    EXPECT_EQ(stored("gemCount"), 12);
    EXPECT_EQ(user->getUserTotalCostGems(), 3);
    EXPECT_EQ(user->getUserTotalGotGems(), 15);
}

TEST_F(GTUserTest, TheGameHas25NumbersOfItsOwn) {
    user->setup(1);
    for (const int position : {-1, 0, 1, 2, 3, 20, 25, 26})
        user->setCustomInt(position, 100 + position);
    user->customInt(1, 7);
    user->customInt(26, 7);
    user->setCustomInt4(40);
    user->customInt4add(2);
    std::vector<int> numbers;
    for (const int position : {-1, 0, 1, 2, 3, 4, 20, 25, 26})
        numbers.push_back(user->getCustomInt(position));
    // Positions outside of 1 to 25 are ignored and read as 0. Position 2 also reads as 0 after
    // setCustomInt, while the 7 set by customInt replaces what position 1 had. Position 4 has 40 +
    // 2.
    EXPECT_THAT(numbers, testing::ElementsAre(0, 0, 7, 0, 103, 42, 120, 125, 0));
    EXPECT_EQ(stored("customInt25"), 125);
}

TEST_F(GTUserTest, NumbersThatChangeOftenAreStoredOnceInTheNextFrame) {
    user->setup(1);
    const std::string before = storedText();
    user->setCustomInt3(1);
    user->setCustomInt4(2);
    user->setCustomIntAndNoAtOnceSendToServer(5, 3);
    EXPECT_EQ(storedText(), before);
    // With a single write allowed, the three numbers can survive only if they are stored together.
    settings.writesUntilKilled = 1;
    engine.step(2);
    EXPECT_EQ(stored("customInt3"), 1);
    EXPECT_EQ(stored("customInt4"), 2);
    EXPECT_EQ(stored("customInt5"), 3);
}

TEST_F(GTUserTest, TheSecondSetOfNumbersTakesAnyKey) {
    user->setup(1);
    // A single update keeps a value of 0. In the map below, the entry with 0 is left out and just
    // 2:5 is stored.
    user->updateCustomIntDic(-5, 0);
    user->updateCustomIntDic({{1, 0}, {2, 5}});
    EXPECT_THAT(jsonString(stored("customInts")), testing::StartsWith("-5:0|2:5|18:"));
}

TEST_F(GTUserTest, TheSecondSetHasTheFiguresOfAllAds) {
    // Registers an ad and books its shows at 1.5 dollars. Every ad has a different number of
    // shows, so that a figure below betrays which ads went into it.
    const auto show = [](const char* adKey, ad::AdShowType showType, const char* network, int shows) {
        ad::AdWorthStatistic::getInstance()->insertValueToMap(
            {adKey, showType, ad::AdType_Unknown, network, /*priority=*/1});
        for (int i = 0; i < shows; i++)
            ad::AdWorthDataUtils::getInstance()->addUserTotalAdWorthForAdType(adKey, 1.5F);
    };
    show("a", ad::AdShowType::banner, "admob", 1);
    show("b", ad::AdShowType::interstitial, "admob", 2);
    show("c", ad::AdShowType::video, "admob", 3);
    show("d", ad::AdShowType::interstitial, "facebook", 4);
    show("e", ad::AdShowType::video, "facebook", 5);
    show("f", ad::AdShowType::interstitial, "torvex", 6);
    user->setup(1);
    // The keys come in pairs of a count and a worth in thousandths of a dollar. For example, 36
    // has the 2 + 4 + 6 = 12 interstitials and 37 their 12 * 1500 = 18000, while 40 and 41 have
    // all 21 shows and 31500.
    EXPECT_EQ(
        stored("customInts"),
        "18:6|19:9000|20:2|21:3|22:4|23:5|24:4|25:6000|26:5|27:7500|28:1|29:1500|30:2|31:3000|32:3|"
        "33:4500|34:1|35:1500|36:12|37:18000|38:8|39:12000|40:21|41:31500|"
        "11101:1|11201:2|11301:3|12201:6|12301:5|21101:1500|21201:3000|21301:4500|22201:9000|22301:7500");
}

TEST_F(GTUserTest, ADebugTextHasNoSingleQuotes) {
    user->setup(1);
    user->dbgInfo("old");
    // dbgInfo replaces the old text and appendDbgInfo adds to it.
    user->dbgInfo("it's");
    user->appendDbgInfo(" 'new'");
    EXPECT_EQ(stored("dbg"), "its new");
}

TEST_F(GTUserTest, ADeviceInTheBlacklistIsNoLongerSampled) {
    TorvexFile::getInstance()->setDeviceId("a tester's phone");
    TorvexFile::getInstance()->setGTStatisticsUser(true);
    user->setup(1);
    user->addStatisticsBlacklist("a tester's phone");
    // The list is consulted at the next setup, which also ends the sampling.
    EXPECT_FALSE(user->isInStatisticsBlacklist());
    user->setup(1);
    EXPECT_TRUE(user->isInStatisticsBlacklist());
    EXPECT_EQ(TorvexFile::getInstance()->getGTStatisticsUserState(), 0);
}

TEST_F(GTUserTest, ReportsTheUsesEachMinuteOnTheFirstDay) {
    // The fixture switches this report off in app.txt, so the file is replaced before the setup
    // reads it.
    device.write("package/app.txt", "version = 3\n");
    // The first day after the installation ends 61 seconds after the start of the test. The report
    // at 60 seconds still falls into it.
    java.answer("getInstallTime", static_cast<double>(FakeClock::start.count()) - 86400 + 61);
    user->setup(1);
    EXPECT_EQ(user->getCustomInt(22), 0);
    engine.clock().advance(60s);
    engine.step(1, 60);
    EXPECT_EQ(user->getCustomInt(22), 1);

    // Set back to 0, so that a report after the end of the first day would show.
    user->setCustomInt(22, 0);
    engine.clock().advance(1s);
    engine.step(1, 60);
    engine.step(1, 60);
    EXPECT_EQ(user->getCustomInt(22), 0);
}

TEST_F(GTUserTest, TheRecordSurvivesARestart) {
    user->setup(1);
    user->addStartLevel(2);
    user->purchase(0, 5, 2.5F, 2, {{3, 10}, {1, 1}}, 0, 0);
    user->customInt(2, -4);
    user->updateCustomIntDic(7, 8);
    user->dbgInfo("\"quoted\" \xE7\xB3\x96");
    user->clickPlacement("\"P\"");
    // Props are stored in the order of their numbers, not in that of the purchase.
    EXPECT_EQ(stored("props"), "1:1|3:10");
    EXPECT_EQ(stored("customInt2"), -4);
    EXPECT_EQ(stored("dbg"), "\"quoted\" \xE7\xB3\x96");
    EXPECT_EQ(stored("0"), "1,0,1,1,0,0,0,0,2.500,1,0,2*0*0,\"P\"*0*0*0*1*0,-1*0");

    const std::string text = storedText();
    user->onPause();
    // Stored text, loaded record and text written again must agree, quotation marks and bytes
    // outside of ASCII included.
    EXPECT_EQ(std::get<std::string>(settings.values.at(recordKey)), text);
}

TEST_F(GTUserTest, TheRecordIsConsistentWheneverTheProcessIsKilled) {
    user->setup(1);
    const auto atStart = settings.values;
    int spent = 0;
    // Repeats the same play with one more write allowed in each round, so the process dies once at
    // every possible point. It ends when all three gems have survived; the limit of 1000 stops a
    // loop that makes no progress.
    for (int writes = 0; spent < 3; writes++) {
        ASSERT_LT(writes, 1000);
        settings.values = atStart;
        // The last round has moved the clock to the next day, so it must go back together with the
        // settings.
        engine.clock().setWallTime(FakeClock::start);
        user->setup(1);
        // Set after the setup, so that the writes of the start do not use up the allowance.
        settings.writesUntilKilled = writes;
        user->userCostGem(1);
        engine.clock().advance(12h);
        user->userCostGem(1);
        user->onPause();
        user->userCostGem(1);
        settings.writesUntilKilled = MemorySettings::neverKilled;

        const auto record = engine::create<gtuser2::GTDataUser>();
        int onAllDays = 0;
        for (const auto& day : record->days)
            onAllDays += day ? day->costGems : 0;
        // The days and the total must come from the same moment, and one more write must never
        // bring back an older state.
        EXPECT_EQ(onAllDays, record->totalCostGem) << writes;
        EXPECT_GE(record->totalCostGem, spent) << writes;
        spent = record->totalCostGem;
    }
}

TEST_F(GTUserTest, AfterACrashTheNextStartMayBeKilledToo) {
    user->setup(1);
    user->userCostGem(3);
    const auto afterCrash = settings.values;
    engine.clock().advance(24h);
    int writes = 0;
    // The start on the second day is killed after 0, 1, 2 and more writes, until one round has an
    // allowance left over. The three gems of day 0 must be there each time.
    do {
        settings.values = afterCrash;
        settings.writesUntilKilled = writes;
        user->setup(1);
        EXPECT_EQ(stored("0"), "1,0,1,0,0,0,0,0,0.000,0,3,N,N,-1*0") << writes;
        writes++;
    } while (settings.writesUntilKilled <= 0);
}

TEST_F(GTUserTest, DaysSurviveADiskThatHasNoRoomForTheWholeRecord) {
    constexpr int daysWithRoom = 9;
    for (int day = 0; day < daysWithRoom; day++) {
        user->setup(1);
        engine.clock().advance(24h);
    }
    // From here on the record with another day is longer than the settings accept, so it can no
    // longer be stored as a whole.
    settings.longestText = std::get<std::string>(settings.values.at(recordKey)).size();
    for (const int gems : {3, 4, 5}) {
        user->setup(1);
        user->userCostGem(gems);
        engine.clock().advance(24h);
        user->userCostGem(gems);
        user->onPause();
    }
    EXPECT_EQ(stored("totalCostGem"), 24);
    // Each round spends on two days, and the second is the first of the next round: 3, then 3 + 4,
    // 4 + 5, and 5, which is 24 in total. The setup between the rounds makes sure that the numbers
    // come from storage.
    const std::string costs[] = {"3", "7", "9", "5"};
    for (int i = 0; i < 4; i++) {
        const std::string day = jsonString(stored(std::to_string(daysWithRoom + i)));
        EXPECT_THAT(day, testing::HasSubstr(",0.000,0," + costs[i] + ",N")) << day;
    }
}

TEST_F(GTUserTest, DaysThatAnEarlierVersionHasSentAreDone) {
    // Writes the counts straight into a stored record, as a user that is set up would have done it
    // by its own rules.
    const auto storeCounts = [] {
        const auto record = engine::create<gtuser2::GTDataUser>();
        record->submitCounts = {1, 2, 1};
        record->save();
    };
    storeCounts();
    engine.clock().advance(48h);
    user->setup(1);
    // Day 0 goes from 1 to 3, which means done. Day 2 also has 1 but is today, so it stays open.
    EXPECT_THAT(jsonString(stored("submit")), testing::StartsWith("3,2,1,0,"));

    // From then on, 1 has another meaning.
    storeCounts();
    user->setup(1);
    // The change must happen once. At a second setup the same 1 is an honest count and may not be
    // raised again.
    EXPECT_THAT(jsonString(stored("submit")), testing::StartsWith("1,2,1,0,"));
}

TEST_F(GTUserTest, StoresTheRecordInOneForm) {
    user->setup(1);
    std::string zeros = "0";
    for (int day = 1; day < 730; day++)
        zeros += ",0";
    std::string numbers;
    // Members are sorted as text, which puts 10 before 2.
    for (const int position :
         {1, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 2, 20, 21, 22, 23, 24, 25, 3, 4, 5, 6, 7, 8, 9})
        numbers += R"("customInt)" + std::to_string(position) + R"(":0,)";
    // A whole day is too long to count as played, so the second day has 0 seconds. It also has 0
    // uses, because no break has begun another one.
    engine.clock().advance(24h);
    user->setCustomInt(3, 0);
    user->onPause();
    EXPECT_EQ(std::get<std::string>(settings.values.at(recordKey)),
              R"({"0":"1,0,1,0,0,0,0,0,0.000,0,0,N,N,-1*0","1":"1,0,0,0,0,0,0,0,0.000,0,0,N,N,N",)" +
                  numbers + R"("customInts":)" + compactJsonText(stored("customInts")) +
                  R"(,"dbg":"","deviceId":"","firstLoginTime":1700049600,"firstPayLv":0,"gemCount":0,)" +
                  R"("props":"","randomUUID":")" + TorvexFile::getInstance()->getRandomUUID() +
                  R"(","submit":")" + zeros +
                  R"(","totalAdShow":0,"totalCostGem":0,"totalMin":0,"totalPay":0,"totalPayCount":0,)" +
                  R"("totalUseCount":1})");
}

TEST_F(GTUserTest, ADamagedRecordIsReplaced) {
    // Nothing, a cut text, two other kinds of JSON and bytes that are not UTF-8: in each case the
    // setup begins a fresh record.
    for (const char* text : {"", "{\"0\":", "[]", "7", "\xFF"}) {
        settings.values[recordKey] = std::string(text);
        user->setup(1);
        EXPECT_EQ(user->getTodayIndex(), 0) << text;
        EXPECT_EQ(user->getUserTotalUseCount(), 1) << text;
    }
}

TEST_F(GTUserTest, TheRestOfADamagedRecordIsKept) {
    settings.values[recordKey] = std::string(R"({"firstLoginTime":1700049600,"0":7,"1":"1,2","submit":"1,1",
        "props":"3:5|3:7|4||x:y","totalPay":"much","gemCount":9e99,"totalUseCount":4,"dbg":[]})");
    user->setup(1);
    EXPECT_EQ(stored("0"), "1,0,1,0,0,0,0,0,0.000,0,0,N,N,-1*0");
    EXPECT_EQ(jsonString(stored("1")), "");
    // The first of two entries for prop 3 stands, "4" and the empty one are dropped, and "x:y" is
    // read as 0:0.
    EXPECT_EQ(stored("props"), "0:0|3:5");
    // The stored 4 was readable, so this start makes it 5, while the unreadable sum becomes 0.
    EXPECT_EQ(user->getUserTotalUseCount(), 5);
    EXPECT_EQ(user->getUserTotalPaySum(), 0);
}

TEST_F(GTUserTest, BeforeTheSetupNothingIsLost) {
    settings.values[recordKey] = std::string("{}");
    // The record has not been loaded yet. Saving now would replace the stored one with an empty
    // one.
    user->onPause();
    user->setMaxLv(3);
    user->shouldDisplayPlacement("P");
    EXPECT_EQ(user->getTodayIndex(), -1);
    EXPECT_EQ(std::get<std::string>(settings.values.at(recordKey)), "{}");
    EXPECT_EQ(settings.values.size(), 1);
}

TEST_F(GTUserTest, TellsOnWhichDaysLevelsWerePlayed) {
    user->setup(1);
    user->addStartLevel(1);
    // A started level is not enough; it must have ended in some way.
    EXPECT_FALSE(user->isOneDayUserLoginAndPlay(0));
    user->addQuitLevel(1, {});
    EXPECT_TRUE(user->isOneDayUserLoginAndPlay(0));
    // Before the first day, in the future, and past the last place in the record.
    for (const int day : {-1, 1, 730})
        EXPECT_FALSE(user->isOneDayUserLoginAndPlay(day)) << day;
}

}  // namespace
