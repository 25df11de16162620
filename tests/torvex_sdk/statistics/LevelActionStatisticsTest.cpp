#include "torvex_sdk/TorvexClass/statistics/tables/LevelActionStatistics.h"

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <sqlite3.h>

#include <chrono>

#include "tests/tools/FakeClock.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/MemorySettings.h"
#include "torvex_sdk/TorvexClass/statistics/GameTimeDataMonitor.h"
#include "torvex_sdk/TorvexClass/statistics/tables/LevelActionTable.h"

using std::chrono::seconds;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr const char* keptKey = "LevelActionStatistics_Temp_LevelAction_Data";
constexpr int secondsPerDay = 86400;

class LevelActionStatisticsTest : public testing::Test {
protected:
    static constexpr int noon = FakeClock::start.count();

    static LevelActionStatistics* levels() { return LevelActionStatistics::getInstance(); }

    /// Plays an attempt and lets a further second pass.
    void play(int level, int duration, LEVEL_STATE end) {
        levels()->levelActionHandle(1, level, LEVEL_STATE_START);
        clock_.advance(seconds(duration));
        levels()->levelActionHandle(1, level, end);
        clock_.advance(seconds(1));
    }

    /// Returns all rows as "start type_level state playTime", where the start counts from noon.
    static std::vector<std::string> rows() {
        std::vector<std::string> texts;
        for (const LevelAction& row : readLevelActions("ORDER BY start_time", {})) {
            texts.push_back(fmt::format("{} {}_{} {} {}", row.startTime - noon, row.levelType, row.levelId,
                                        row.endState, row.playTime));
            EXPECT_EQ(row.endTime, row.endState == LEVEL_STATE_START ? 0 : row.startTime + row.playTime);
        }
        return texts;
    }

    std::string kept() const { return std::get<std::string>(settings_.values.at(keptKey)); }

    /// Makes the database refuse every change, as with a full disk.
    static void setReadOnly(bool on) {
        database()->insertData(on ? "PRAGMA query_only = ON" : "PRAGMA query_only = OFF");
    }
    static SQLiteManager* database() { return SQLiteManager::getInstance(); }

    const FakeDevice device_;
    MemorySettings settings_;
    FakeJavaSide java_;
    FakeClock clock_;
};

TEST_F(LevelActionStatisticsTest, AnAttemptHasOneRowFromItsStart) {
    levels()->levelActionHandle(2, 7, LEVEL_STATE_START);
    EXPECT_THAT(rows(), ElementsAre("0 2_7 1 0"));
    clock_.advance(seconds(90));
    levels()->levelActionHandle(3, 8, LEVEL_STATE_FINISH);
    EXPECT_THAT(rows(), ElementsAre("0 2_7 2 90"));

    // Neither an end without a start nor the launch, which counts as level 0, leaves a trace.
    levels()->levelActionHandle(2, 7, LEVEL_STATE_QUIT);
    levels()->levelActionHandle(2, 0, LEVEL_STATE_START);
    levels()->onPause();
    EXPECT_THAT(rows(), ElementsAre("0 2_7 2 90"));
    EXPECT_FALSE(settings_.values.contains(keptKey));
}

TEST_F(LevelActionStatisticsTest, AnAttemptIsNeverShorterThanNothing) {
    play(7, 90, LEVEL_STATE_FINISH);
    levels()->levelActionHandle(1, 7, LEVEL_STATE_START);
    clock_.setWallTime(FakeClock::start - std::chrono::hours(24));
    levels()->levelActionHandle(1, 7, LEVEL_STATE_FINISH);
    EXPECT_EQ(levels()->getTotalLevelPlayTime(7, 7), 90) << "The player has set the clock back.";
}

TEST_F(LevelActionStatisticsTest, CountsAttempts) {
    EXPECT_EQ(levels()->getTotalLevelPlayTime(), 0);
    play(1, 30, LEVEL_STATE_FINISH);
    play(2, 20, LEVEL_STATE_FAIL);
    clock_.advance(seconds(secondsPerDay / 2));
    play(2, 40, LEVEL_STATE_FINISH);
    play(2, 50, LEVEL_STATE_FINISH);
    play(3, 60, LEVEL_STATE_QUIT);
    play(4, 70, LEVEL_STATE_REPLAY);

    EXPECT_EQ(levels()->getTotalLevelPlayTime(), 270);
    EXPECT_EQ(levels()->getTotalLevelPlayTime(2, 3), 170);
    EXPECT_EQ(levels()->getLevelCountInDay(), 2);
    EXPECT_EQ(levels()->getLevelFinishedDays(), 2);
    EXPECT_EQ(levels()->getTotalLevelOpenNum(noon, noon + secondsPerDay), 6);
    EXPECT_EQ(levels()->getTotalLevelOpenNum(noon, noon), 1);
    EXPECT_EQ(levels()->getTotalLevelFinishNum(noon, noon + secondsPerDay), 3);
    EXPECT_EQ(levels()->getTotalLevelFinishDistinctNum(0, noon + secondsPerDay), 2);

    const std::vector<LevelAction> last = levels()->getLastLevelAction(2);
    ASSERT_EQ(last.size(), 2);
    EXPECT_EQ(last[0].levelId, 4);
    EXPECT_EQ(last[1].levelId, 3);
    EXPECT_EQ(levels()->getLastLevelAction(-1).size(), 5) << "all but the attempt of 20 seconds";

    levels()->testRecreateTable();
    EXPECT_THAT(rows(), IsEmpty());
    play(5, 30, LEVEL_STATE_FINISH);
    EXPECT_EQ(rows().size(), 1);
}

TEST_F(LevelActionStatisticsTest, CountsTheLevelsOfASession) {
    play(1, 30, LEVEL_STATE_FINISH);
    GameTimeDataMonitor* const monitor = GameTimeDataMonitor::getInstance();  // begins a session
    play(2, 30, LEVEL_STATE_FAIL);
    play(3, 30, LEVEL_STATE_QUIT);
    EXPECT_EQ(levels()->getSessionLevelCount(), 1);

    clock_.setWallTime(FakeClock::start - seconds(secondsPerDay));
    monitor->onApplicationPause();
    clock_.advance(std::chrono::hours(2));
    monitor->onApplicationResume();
    EXPECT_EQ(levels()->getSessionLevelCount(), 0) << "The clock was set back before this session.";
}

TEST_F(LevelActionStatisticsTest, WhatTheDatabaseRefusesIsStoredByTheNextRun) {
    levels();
    setReadOnly(true);
    play(5, 10, LEVEL_STATE_FINISH);
    levels()->levelActionHandle(1, 6, LEVEL_STATE_START);
    clock_.advance(seconds(5));
    levels()->onPause();

    // While the disk is full, nothing is lost.
    const std::string all = kept();
    recoverLevelActions();
    EXPECT_EQ(kept(), all);
    database()->_closeDB();
    recoverLevelActions();
    EXPECT_EQ(kept(), all);

    database()->initDefaultDB();
    recoverLevelActions();
    EXPECT_THAT(rows(), ElementsAre("0 1_5 2 10", "11 1_6 1 0"));
    EXPECT_EQ(kept(), "[]");
}

TEST_F(LevelActionStatisticsTest, AKilledAttemptKeepsTheRowOfItsStart) {
    levels()->levelActionHandle(1, 5, LEVEL_STATE_START);
    clock_.advance(seconds(60));
    levels()->onPause();
    EXPECT_EQ(kept(), fmt::format(R"([{{"end_state":0,"end_time":{},"level_id":5,"level_type":1,)"
                                  R"("play_time":60,"start_time":{}}}])",
                                  noon + 60, noon));
    recoverLevelActions();
    EXPECT_THAT(rows(), ElementsAre("0 1_5 1 0"));
    EXPECT_EQ(kept(), "[]");
}

TEST_F(LevelActionStatisticsTest, UnderstandsListsOfOlderVersionsAndRubbish) {
    settings_.values[keptKey] = fmt::format(
        R"([{{"start_time":{},"end_time":{},"end_state":2,"play_time":30,"level_id":"2_15"}},7,{{"a":[]}}])",
        noon, noon + 30);
    levels();
    EXPECT_THAT(rows(), ElementsAre("0 2_15 2 30"));
    EXPECT_EQ(kept(), "[]");

    for (const char* rubbish : {"", "{}", "[[[", "\xff"}) {
        settings_.values[keptKey] = std::string(rubbish);
        recoverLevelActions();
        levels()->levelActionHandle(1, 6, LEVEL_STATE_START);
        levels()->onPause();
        EXPECT_THAT(kept(), testing::HasSubstr(R"("level_id":6)"));
    }
}

TEST_F(LevelActionStatisticsTest, TheListOfADatabaseThatTakesNothingStaysShort) {
    levels();
    setReadOnly(true);
    for (int level = 1; level <= 100; level++)
        play(level, 1, LEVEL_STATE_FINISH);
    EXPECT_LT(kept().size(), 10'000);
    EXPECT_THAT(kept(), testing::HasSubstr(R"("level_id":99)")) << "The oldest go first.";
    EXPECT_THAT(kept(), testing::HasSubstr(R"("level_id":100)"));
}

TEST_F(LevelActionStatisticsTest, TheStartWaitsOnlyOnceForAnotherWriter) {
    levels();
    setReadOnly(true);
    for (int level = 1; level <= 20; level++)
        play(level, 1, LEVEL_STATE_FINISH);
    setReadOnly(false);
    const std::string all = kept();

    sqlite3* other = nullptr;
    ASSERT_EQ(sqlite3_open(device_.path("device/database.db").c_str(), &other), 0);
    ASSERT_EQ(sqlite3_exec(other, "BEGIN IMMEDIATE", nullptr, nullptr, nullptr), 0);
    const auto begin = std::chrono::steady_clock::now();
    recoverLevelActions();
    EXPECT_LT(std::chrono::steady_clock::now() - begin, seconds(2));
    EXPECT_EQ(kept(), all);
    sqlite3_close(other);

    recoverLevelActions();
    EXPECT_EQ(rows().size(), 20);
}

TEST_F(LevelActionStatisticsTest, ADamagedTableCostsOnlyStatistics) {
    for (int level = 1; level <= 300; level++)
        play(level, 1, LEVEL_STATE_FINISH);
    database()->_closeDB();
    std::string content = device_.read("device/database.db");
    constexpr size_t schemaSize = 4096;
    std::fill(content.begin() + schemaSize, content.end(), 'x');
    device_.write("device/database.db", content);
    database()->initDefaultDB();

    prepareLevelActionTable();
    recoverLevelActions();
    EXPECT_EQ(levels()->getLevelFinishedDays(), 0);
    EXPECT_THAT(levels()->getLastLevelAction(5), IsEmpty());
    play(301, 1, LEVEL_STATE_FINISH);
    EXPECT_EQ(rows().size(), 1) << "Counting begins anew.";
}

// ---- Tables of earlier versions

class OldLevelActionTableTest : public LevelActionStatisticsTest {
protected:
    OldLevelActionTableTest() {
        database()->insertData(
            "CREATE TABLE level_action (start_time INTEGER PRIMARY KEY, end_time INTEGER, level_id TEXT, "
            "end_state INTEGER, play_time INTEGER)");
        database()->insertData("CREATE INDEX level_action_end_state ON level_action(end_state)");
        for (int i = 0; i < 12; i++) {
            database()->executeWithValues("INSERT INTO level_action VALUES (?, ?, ?, ?, 5)",
                                          {int64_t{noon + i}, int64_t{noon + i + 5},
                                           i == 11 ? "15" : fmt::format("2_{}", i), int64_t{i != 10}});
        }
        database()->insertData("UPDATE level_action SET end_state = 3 WHERE end_state = 1");
    }
};

TEST_F(OldLevelActionTableTest, TheLastRowsAreKept) {
    levels();
    EXPECT_THAT(rows(), ElementsAre("1 2_1 3 5", "2 2_2 3 5", "3 2_3 3 5", "4 2_4 3 5", "5 2_5 3 5",
                                    "6 2_6 3 5", "7 2_7 3 5", "8 2_8 3 5", "9 2_9 3 5", "11 0_15 3 5"));
    EXPECT_TRUE(database()->indexIsExist("level_action_end_state"));
}

TEST_F(OldLevelActionTableTest, AnInterruptedUpgradeIsFinished) {
    // The first one ends before it has filled the new table, the second one before it has renamed that.
    database()->insertData("CREATE TABLE level_actionNew (start_time INTEGER)");
    levels();
    const std::vector<std::string> upgraded = rows();
    EXPECT_EQ(upgraded.size(), 10);
    database()->alterTableName("level_action", "level_actionNew");
    prepareLevelActionTable();
    EXPECT_EQ(rows(), upgraded);
    EXPECT_FALSE(database()->tableIsExist("level_actionNew"));
}

TEST_F(OldLevelActionTableTest, AFullDiskPutsTheUpgradeOff) {
    setReadOnly(true);
    levels()->levelActionHandle(1, 20, LEVEL_STATE_START);
    EXPECT_THAT(rows(), IsEmpty());
    setReadOnly(false);
    prepareLevelActionTable();
    recoverLevelActions();
    EXPECT_EQ(rows().size(), 11);
}

}  // namespace
