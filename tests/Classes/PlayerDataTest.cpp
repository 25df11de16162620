/*
 * Checks that the player's progress is stored in the settings, read back and kept within its
 * limits. A restart is played by making another PlayerData over the same settings, so a value that
 * the new object knows must have been stored by the old one. Tests for damaged data write straight
 * into the settings before they make the player, and the ones that depend on the day use the clock
 * of the fixture.
 */
#include "Classes/game/PlayerData.h"

#include <set>

#include "Classes/game/game.h"
#include "engine/events/EventListener.h"
#include "tests/engine/EngineTest.h"
#include "tests/tools/FreshProgress.h"

namespace {

using namespace std::chrono_literals;

class PlayerDataTest : public engine::EngineTest {
protected:
    FreshProgress progress;
};

TEST_F(PlayerDataTest, FreshPlayer) {
    const PlayerData player;
    EXPECT_TRUE(player.getSoundEnabled());
    EXPECT_TRUE(player.getMusicEnabled());
    EXPECT_EQ(player.getMaxLevel(), 1);
    EXPECT_EQ(player.getLife(), 5);
    EXPECT_EQ(player.getBalanceDropRate(), 1);
    EXPECT_FALSE(player.getBoostGuideShowed(17));
}

// The first player is gone before the second one reads, and no general save is called, so each
// change has to store itself.
TEST_F(PlayerDataTest, ChangesOutliveARestart) {
    {
        PlayerData player;
        player.setMusicEnabled(false);
        player.setLife(2);
        player.updateMaxLevel();
        player.setMaxLevelOpened(true);
        player.setBoostGuideShowed(3);
        player.setLvEggShow(12);
        player.setBalanceLastLv(7, 2);
        player.setPlayerSkillRecord(31);
        player.updateBalanceDropRate(0.5f);
        player.updateBalanceDropRateSecond(0.75f);
        player.updateTotalSuccessTimes();
        for (int i = 0; i < 2; i++)
            player.updateTotalGameTimes();
        player.addPlayerSkillScore(3);
        player.updatePowerFruitNum(4);
        *player.getLifeCD() = {.start = clock.wallMilliseconds(), .stop = 1};
        // The lines above write through a pointer into the player, which stores nothing yet; this
        // call does.
        player.setLifeCD();
    }
    PlayerData player;
    EXPECT_FALSE(player.getMusicEnabled());
    EXPECT_TRUE(player.getSoundEnabled());
    EXPECT_EQ(player.getLife(), 2);
    EXPECT_EQ(player.getMaxLevel(), 2);
    EXPECT_TRUE(player.getMaxLevelOpened());
    EXPECT_TRUE(player.getBoostGuideShowed(3));
    EXPECT_FALSE(player.getBoostGuideShowed(4));
    EXPECT_TRUE(player.getLvEggShow(12));
    EXPECT_FALSE(player.getLvEggShow(1));
    int level = 0, result = 0;
    player.getBalanceLastLv(&level, &result);
    EXPECT_EQ(level, 7);
    EXPECT_EQ(result, 2);
    EXPECT_TRUE(player.isPlayerSkillRecord(31));
    EXPECT_FALSE(player.isPlayerSkillRecord(30));
    EXPECT_EQ(player.getBalanceDropRate(), 0.5f);
    EXPECT_EQ(player.getBalanceDropRateSecond(), 0.75f);
    EXPECT_EQ(player.getTotalSuccessTimes(), 1);
    EXPECT_EQ(player.getTotalGameTimes(), 2);
    EXPECT_EQ(player.getPlayerSkillScore(), 3);
    EXPECT_EQ(player.getPowerFruitNum(), 4);
    EXPECT_EQ(player.getLifeCD()->start, clock.wallMilliseconds()) << "more than 32 bits";
    EXPECT_EQ(player.getLifeCD()->stop, 1);
}

TEST_F(PlayerDataTest, LevelRecordIsStoredOnFirstSightAndWhenSaved) {
    const std::string key = "STORAGE_KEY_GAME_LEVEL1";
    PlayerData player;
    // The first request for a level without a record also writes one. The pointer leads to this
    // player's own copy, so changes through it reach the settings only with saveLevelMes().
    PlayLvMes* level = player.getLevelMes(1);
    EXPECT_TRUE(level->open);
    EXPECT_EQ(std::get<std::string>(progress.settings.values[key]),
              R"({"complete": false, "failCounter": 0, "id": 1, "open": true, "score": 0, "star": 0})");

    level->score = 12300;
    level->complete = true;
    level->failCounter = 3;
    EXPECT_EQ(PlayerData().getLevelMes(1)->score, 0) << "not saved yet";
    player.saveLevelMes(1);
    PlayerData restarted;
    EXPECT_EQ(restarted.getLevelMes(1)->score, 12300);
    EXPECT_TRUE(restarted.getLevelMes(1)->complete);
    EXPECT_EQ(restarted.getLevelMes(1)->failCounter, 3);
}

TEST_F(PlayerDataTest, DamagedLevelRecordsReadAsFarAsTheyGo) {
    for (const char* text : {"", "{", "[1]", "null", R"({"star": "2", "score": true, "complete": 1})"}) {
        progress.settings.values["STORAGE_KEY_GAME_LEVEL9"] = std::string(text);
        // Copies the record, because the temporary player is gone at the end of this statement.
        // Broken text and values of the wrong type both leave the defaults.
        const PlayLvMes level = *PlayerData().getLevelMes(9);
        EXPECT_EQ(level.id, 9) << text;
        EXPECT_EQ(level.star, 0) << text;
        EXPECT_EQ(level.score, 0) << text;
        EXPECT_FALSE(level.complete) << text;
    }
    progress.settings.values["STORAGE_KEY_GAME_LEVEL9"] = std::string(R"({"id": 4, "star": 2})");
    EXPECT_EQ(PlayerData().getLevelMes(9)->star, 2);
    // The id is that of the level asked for, not the 4 in the stored text.
    EXPECT_EQ(PlayerData().getLevelMes(9)->id, 9);
}

TEST_F(PlayerDataTest, LevelsUpToTheHighestAreOpen) {
    progress.settings.values["STORAGE_KEY_MAXLEVEL"] = 3;
    PlayerData player;
    EXPECT_TRUE(player.getLevelMes(3)->open);
    EXPECT_FALSE(player.getLevelMes(4)->open);
    player.setMaxLevelOpened(true);
    // Level 4 already has a record that says closed, from the check above, so raising the highest
    // level must open that one too.
    player.updateMaxLevel();
    EXPECT_FALSE(player.getMaxLevelOpened()) << "nobody has played the new one";
    EXPECT_TRUE(player.getLevelMes(4)->open);
}

TEST_F(PlayerDataTest, TheLastLevelUnlocksOneMoreHoweverOftenItIsWon) {
    progress.settings.values["STORAGE_KEY_MAXLEVEL"] = 1630;
    PlayerData player;
    for (int win = 0; win < 3; win++)
        player.updateMaxLevel();
    EXPECT_EQ(player.getMaxLevel(), 1630);
    // The stored number goes one past the last level and stops there, while getMaxLevel() stays at
    // 1630. Three wins must not make it 1633.
    EXPECT_EQ(std::get<int>(progress.settings.values["STORAGE_KEY_MAXLEVEL"]), 1631);
}

TEST_F(PlayerDataTest, DamagedNumbersStayInTheirRange) {
    // Each number is outside its range, except the date, which is today as a count of days of
    // 86400000 milliseconds. With that date the ad index isn't moved on, so the 4 comes from
    // limiting 99 alone.
    progress.settings.values = {
        {"STORAGE_KEY_MAXLEVEL", 1700},
        {"STORAGE_KEY_BALANCE_LEFTMOVE_LEN", 1000000},
        {"STORAGE_KEY_FBADS_IDX", 99},
        {"STORAGE_KEY_FBADS_DATE", static_cast<int>(clock.wallMilliseconds() / 86400000)}};
    PlayerData player;
    EXPECT_EQ(player.getMaxLevel(), 1630);
    EXPECT_EQ(player.getBalanceLastMoveRateLen(), 10);
    // The list counts as full with ten entries, so the new rate takes the last place. A length of
    // -5 counts as empty below, and the rate goes to place 0.
    player.addOneLeftMoveRate(0.5f);
    EXPECT_EQ(player.getLeftMoveRate()[9], 0.5f);
    EXPECT_EQ(player.getFBADSindex(), 4);

    progress.settings.values = {{"STORAGE_KEY_BALANCE_LEFTMOVE_LEN", -5}};
    PlayerData below;
    below.addOneLeftMoveRate(0.5f);
    EXPECT_EQ(below.getLeftMoveRate()[0], 0.5f);
}

TEST_F(PlayerDataTest, OnlyTheLastTenMoveRatesStay) {
    PlayerData player;
    for (int i = 1; i <= 12; i++)
        player.addOneLeftMoveRate(static_cast<float>(i));
    const PlayerData restarted;
    // Of the rates 1 to 12 the first two have dropped out, so place 0 holds 3 and place 9 holds
    // 12.
    ASSERT_EQ(restarted.getBalanceLastMoveRateLen(), 10);
    for (int i = 0; i < 10; i++)
        EXPECT_EQ(restarted.getLeftMoveRate()[i], static_cast<float>(i + 3));
}

// The number of lives stops at 0 and 5: 4 + 3 gives 5. One event is sent even if nothing changes,
// as when playing without lives. Only taking exactly one life that is there marks the newest level
// as opened.
TEST_F(PlayerDataTest, LivesStayBetweenNoneAndFullAndTellEachChange) {
    struct Case {
        const char* what;
        void (*change)(PlayerData&);
        int before, after;
        bool opensNewest;
    };
    const Case cases[] = {
        {"win three", [](PlayerData& p) { p.addLife(3); }, 4, 5, false},
        {"win one", [](PlayerData& p) { p.addLife(1); }, 1, 2, false},
        {"fill up", [](PlayerData& p) { p.addLifeToFull(); }, 0, 5, false},
        {"play", [](PlayerData& p) { p.reduceLife(1); }, 3, 2, true},
        {"lose two", [](PlayerData& p) { p.reduceLife(2); }, 3, 1, false},
        {"play without lives", [](PlayerData& p) { p.reduceLife(1); }, 0, 0, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        progress.settings.values = {{"STORAGE_KEY_LIFE", c.before}};
        PlayerData player;
        int events = 0, stored = -1;
        // Declared after the counters that the listener refers to, so it is destroyed before them.
        engine::Trackable owner;
        director->getEventDispatcher()->addCustomEventListener(
            EVENT_LIFE_CHANGE, &owner, [&](engine::EventCustom*) {
                events++;
                // Reads the settings during the event, which shows that the new number is stored
                // before listeners hear of it.
                stored = std::get<int>(progress.settings.values["STORAGE_KEY_LIFE"]);
            });
        c.change(player);
        EXPECT_EQ(player.getLife(), c.after);
        EXPECT_EQ(stored, c.after) << "the event comes after the store";
        EXPECT_EQ(events, 1);
        EXPECT_EQ(player.getMaxLevelOpened(), c.opensNewest);
    }
}

// The first day gives 2, and after 4 the index starts again at 1. Asking twice on the same day
// must not move it.
TEST_F(PlayerDataTest, AdIndexMovesOnceADay) {
    PlayerData player;
    std::vector<int> indexes;
    for (int day = 0; day < 5; day++) {
        indexes.push_back(player.getFBADSindex());
        EXPECT_EQ(player.getFBADSindex(), indexes.back());
        clock.advance(24h);
    }
    EXPECT_EQ(indexes, (std::vector{2, 3, 4, 1, 2}));
}

TEST_F(PlayerDataTest, LevelSetIsDrawnOnce) {
    std::set<int> drawn;
    for (int i = 0; i < 300; i++) {
        // Forgets the last draw, so that each round draws anew. The second new player in a round
        // must then find the stored type instead of drawing its own.
        progress.settings.values.clear();
        const int type = PlayerData().getLevelTypeAndroid();
        EXPECT_EQ(PlayerData().getLevelTypeAndroid(), type);
        game::_levelType = type;
        EXPECT_EQ(PlayerData().getUserGroup(), type);
        drawn.insert(type);
    }
    // With 300 rounds it is practically certain that each of the five types turns up; 4 must not
    // be among them.
    EXPECT_EQ(drawn, (std::set{1, 2, 3, 5, 6}));
}

TEST_F(PlayerDataTest, TenSkillRecordsAreAll) {
    PlayerData player;
    // Numbers outside 1 to 31 count as recorded, and setting them must not add to the ten that are
    // needed.
    for (const int outside : {-1, 0, 32}) {
        player.setPlayerSkillRecord(outside);
        EXPECT_TRUE(player.isPlayerSkillRecord(outside));
    }
    for (int record = 1; record <= 10; record++) {
        EXPECT_FALSE(player.isAllPlayerSkillRecord());
        player.setPlayerSkillRecord(record);
    }
    EXPECT_TRUE(player.isAllPlayerSkillRecord());
}

// Reading skips leading spaces, takes a sign and stops at the first character that is not a digit;
// without digits the result is 0. The long numbers need 64 bits.
TEST(PlayerDataTextTest, NumbersOutOfTexts) {
    const std::pair<const char*, int64_t> cases[] = {
        {"1700049600123", 1700049600123}, {"  -12x", -12}, {"+5", 5}, {"", 0}, {"x", 0}};
    for (const auto& [text, number] : cases)
        EXPECT_EQ(convertStringToLong(text), number) << text;
    EXPECT_EQ(convertLongToString(-1700049600123), "-1700049600123");
}

}  // namespace
