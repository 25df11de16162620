/*
 * Checks which pieces drop into a level, how the colours are weighted to help the player, and when
 * items such as doughnuts and soap may or must appear. A test writes a level as text, and start
 * loads it into the shared controllers before it initialises the counters and the spawn rates.
 * prepareDrop then sets the moves left and lets the rates adapt, and favoured or drops shows the
 * outcome. Drops are random, so their shares are compared with a tolerance. Much of the state
 * lives in singletons and in game's global variables.
 */
#include <gmock/gmock.h>

#include <map>

#include "Classes/board/CtlMoveLimit.h"
#include "Classes/board/CtlWinCondition.h"
#include "Classes/board/level/CtlCandyNum.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/board/level/CtlSpawnRate.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/game.h"
#include "content/Script.h"
#include "content/levels/LevelText.h"
#include "content/levels/Tokens.h"
#include "tests/tools/FreshProgress.h"
#include "tests/tools/SteppedEngine.h"

using content::parseLevel;
using testing::DoubleNear;
using testing::ElementsAre;
using testing::Key;
using testing::Pair;

namespace {

class SpawnTest : public testing::Test {
protected:
    // The members are built before this body runs, so their constructors cannot overwrite these
    // values.
    SpawnTest() {
        game::_lvId = 1;
        game::_dropRateBalanceEnable = true;
        game::_banlance_drop_enable_lv = 1;
    }

    // The level data goes in first, because the init calls take no arguments and depend on the
    // level that is loaded.
    void start(const s_level_cfg& record) {
        CtlLevelData::getInstance()->setLevelData(record);
        CtlMoveLimit::getInstance()->init();
        CtlWinCondition::getInstance()->init();
        doughnuts.init();
        CtlCandyNumSoap::getInstance()->init();
        spawn.init();
    }

    /// Starts a level of one cell and 40 moves.
    void start(const std::string& text) {
        record_ = parseLevel("moves: 40; .; " + text);
        start(record_);
    }

    /// Prepares a drop with that many moves left.
    void prepareDrop(int movesLeft) {
        // The move limit is initialised from a shortened copy, and the real level is put back
        // before the drop logic runs. With 28 the game therefore looks like a level of 40 moves
        // with 28 left, not like a level of 28 moves. Goals and item counters are not started
        // again.
        s_level_cfg shortened = record_;
        shortened.moveLimit = movesLeft;
        CtlLevelData::getInstance()->setLevelData(shortened);
        CtlMoveLimit::getInstance()->init();
        CtlLevelData::getInstance()->setLevelData(record_);
        spawn.newDropLogic();
    }

    void countCandies(const std::string& tokens) {
        for (const std::string& token : content::splitWords(tokens))
            spawn.incNorColor(content::parsePiece(token).piece.color);
    }

    /// Returns the colours whose factor is not 1, as in "r 2.5".
    std::string favoured() const {
        std::ostringstream text;
        for (int index = CANDY_COLOR_RED; index <= CANDY_COLOR_PINK; index++) {
            const auto color = static_cast<CANDY_COLOR>(index);
            if (spawn.getColorRatio(color) != 1)
                text << content::pieceToken(CANDY_TYPE_NORMAL, color, 1) << " " << spawn.getColorRatio(color);
        }
        return text.str();
    }

    /// Returns the share of each token among many drops.
    std::map<std::string, double> drops() const {
        // A token that never drops is missing from the map, so ElementsAre also proves that
        // nothing else fell. The map sorts capitals before small letters, which is why Jr is
        // expected before b.
        constexpr int count = 5000;
        std::map<std::string, double> shares;
        for (int i = 0; i < count; i++) {
            const LevelPiece piece = spawn.drawDropCandy(board::cellAt(0, 0));
            shares[content::pieceToken(piece.type, piece.color, piece.data)] += 1.0 / count;
        }
        return shares;
    }

    // For a share of 0.5 among 5000 drops the standard deviation is about 0.007, so 0.03 leaves
    // room for more than four of them.
    static auto share(const char* token, double expected) { return Pair(token, DoubleNear(expected, 0.03)); }

    FreshProgress progress;
    SteppedEngine stage;
    CtlSpawnRate spawn;
    CtlCandyNum& doughnuts = *CtlCandyNumDoughnut::getInstance();

private:
    s_level_cfg record_;
};

TEST_F(SpawnTest, ADropDrawsARuleAndThenAnEntry) {
    // Rule 0 is drawn 3 times in 4. Within it red has 2 of 3 parts, which gives 0.5, and blue 1 of
    // 3, which gives 0.25. The 500 of M2 weighs only against entries of its own rule. Yellow has
    // weight 0 and never drops, yet it is among the initial colours.
    start("refill: 3 ?, 1 ?1; rule: 2 r, 0 y, 1 b; rule 1: 500 M2");
    EXPECT_THAT(drops(), ElementsAre(share("M2", 0.25), share("b", 0.25), share("r", 0.5)));
    EXPECT_THAT(spawn.getInitColorArray(),
                ElementsAre(CANDY_COLOR_RED, CANDY_COLOR_YELLOW, CANDY_COLOR_BLUE));
}

TEST_F(SpawnTest, TheFavouredColourOnlyWeighsMoreForPlainPiecesThatDrop) {
    start("goals: 9 red; rule: 2 r, 3 b, 2 Jr");
    prepareDrop(10);
    // Red is favoured by 2.5, so its weight is 2 * 2.5 = 5 beside 3 for blue and 2 for Jr, out of
    // 10. Jr keeps its weight although it is red.
    EXPECT_THAT(drops(), ElementsAre(share("Jr", 0.2), share("b", 0.3), share("r", 0.5)));

    int blue = 0;
    // The first filling ignores the factor: blue has 3 of 7 parts, or 3000 of 7000. With red
    // favoured it would be about 2100.
    for (int i = 0; i < 7000; i++)
        blue += spawn.drawInitCandy(0).color == CANDY_COLOR_BLUE ? 1 : 0;
    EXPECT_NEAR(blue, 3000, 200);
}

TEST_F(SpawnTest, HelpComesAsTheMovesRunOut) {
    game::_lvId = 2;
    PlayerData::getInstance()->updateBalanceDropRate(1.5f);
    // Yellow and blue ask for equally many and yellow comes first. The crates ask for more but
    // have no colour. The stages below share one level, so their order matters: 20 moves give 2
    // only because 5 came before.
    start("goals: 12 yellow, 30 crate, 12 blue, 3 red");
    // Moves that are won back do not end the stronger help.
    const std::pair<int, const char*> stages[] = {{40, ""},   {29, ""},    {28, "y 1.5"}, {6, "y 1.5"},
                                                  {5, "y 2"}, {20, "y 2"}, {30, ""}};
    for (const auto& [movesLeft, expected] : stages) {
        prepareDrop(movesLeft);
        EXPECT_EQ(favoured(), expected) << movesLeft;
    }

    // On level 1 the same goals give 2.5 and not the stored 1.5.
    game::_lvId = 1;
    prepareDrop(20);
    EXPECT_EQ(favoured(), "y 2.5");
}

TEST_F(SpawnTest, WithoutAColourGoalTheCommonestColourIsFavouredWhileItIsNotTooCommon) {
    // Two of six is a third and still favoured, while two of five is too common. When red and blue
    // are level, blue is chosen.
    const std::pair<const char*, const char*> boards[] = {
        {"", ""}, {"r r y b g p", "r 2.5"}, {"r r b b g y", "b 2.5"}, {"r r y b g", ""}, {"r r r y", ""},
    };
    for (const auto& [candies, expected] : boards) {
        start("goals: 5 crate");
        countCandies(candies);
        prepareDrop(20);
        EXPECT_EQ(favoured(), expected) << candies;
    }

    // A hit takes a piece off the count, but never below 0, and a silver one has no count.
    for (const CANDY_COLOR color : {CANDY_COLOR_RED, CANDY_COLOR_RED, CANDY_COLOR_BLUE, CANDY_COLOR_SILVER})
        spawn.decNorColor(color);
    spawn.incNorColor(CANDY_COLOR_SILVER);
    countCandies("b");
    prepareDrop(20);
    EXPECT_EQ(favoured(), "b 2.5");
}

TEST_F(SpawnTest, TwoColoursCanBeFavouredAndTheOnlyOneMadeRarer) {
    start("");
    countCandies("r r");
    EXPECT_FALSE(spawn.incRatioOfCurMaxTwoColor());
    EXPECT_TRUE(spawn.decRatioOfCurMaxColor());
    EXPECT_FLOAT_EQ(spawn.getColorRatio(CANDY_COLOR_RED), 0.3f);

    // These add to the two red ones: three red, two yellow and one each of the others. Red is now
    // 3 of 8 and is no longer made rarer, and its earlier 0.3 gives way to 2.
    countCandies("r y y b g p");
    EXPECT_FALSE(spawn.decRatioOfCurMaxColor());
    EXPECT_TRUE(spawn.incRatioOfCurMaxTwoColor());
    EXPECT_EQ(spawn.getColorRatio(CANDY_COLOR_RED), 2);
    EXPECT_EQ(spawn.getColorRatio(CANDY_COLOR_YELLOW), 2.5f);
    EXPECT_EQ(spawn.getColorRatio(CANDY_COLOR_BLUE), 1);
}

TEST_F(SpawnTest, ARuleWithAnItemAtItsLimitIsLeftOut) {
    start("goals: 9 doughnut; limit D: 1; refill: 2047 ?, 1 ?1; rule: y D; rule 1: g");
    // Rule 1 comes up about once in 2048 drops, so g may or may not be among them.
    EXPECT_THAT(drops(), testing::IsSupersetOf({share("D", 0.5), share("y", 0.5)}));
    doughnuts.createOneCandy();
    // The doughnut takes its whole rule out, yellow included, and only rule 1 is left.
    EXPECT_THAT(drops(), ElementsAre(Key("g")));
}

TEST_F(SpawnTest, RulesThatCanGiveNothingGiveTheFallbackPiece) {
    for (const char* const text : {"refill: none", "refill: 0 ?", "rule:", "rule: 0 r, 0 g",
                                   "rule: r D; limit D: 1", "rule: X13 X62 X27.9"}) {
        start(text);
        EXPECT_THAT(drops(), ElementsAre(Key("X0"))) << text;
    }

    // Here the spawn tile names a rule that the level text does not fill, and drawInitCandy gets a
    // number equal to the rule count.
    s_level_cfg record = parseLevel(".");
    record.spawnTiles[0].rule = 31;
    start(record);
    EXPECT_THAT(drops(), ElementsAre(Key("X0")));
    EXPECT_EQ(spawn.drawInitCandy(spawnRuleCount), LevelPiece());
}

TEST_F(SpawnTest, TheStoredRatesFollowThePlayersResults) {
    const struct {
        std::vector<float> results;
        bool lostThisLevel;
        float first;
        float second;
    } cases[] = {
        {{.6f, .6f, .6f, .6f, .6f, .6f, .6f, .6f, .6f}, false, 1, 1},
        {{.6f, .6f, .6f, .6f, .6f, .6f, .6f, .6f, .6f, .6f}, false, 0.5f, 0.7f},
        {{.6f, .6f, .6f, .3f, .3f, .3f, 1, 1, 0, 0}, false, 0.85f, 0.9f},
        {{.6f, .6f, .6f, .3f, .3f, .3f, 1, 0, 1, 0}, false, 1.5f, 1.3f},
        {{1, 1, 1, .6f, .6f, .6f, .6f, .6f, .6f, .6f}, false, 2.5f, 2},
        {{0, 0, 0, 0, 0, 0, 0, 0, 0, 0}, false, 1.1f, 1.1f},
        {{0, 0, 0, 0, 0, 0, 0, 0, 0, 1}, true, 2, 1.5f},
    };
    PlayerData* const player = PlayerData::getInstance();
    for (const auto& [results, lostThisLevel, first, second] : cases) {
        player->updateBalanceDropRate(1);
        player->updateBalanceDropRateSecond(1);
        player->setBalanceLastLv(game::_lvId, lostThisLevel ? 1 : 2);
        for (const float result : results)
            player->addOneLeftMoveRate(result);
        spawn.dropRateBalanceTwoColor();
        EXPECT_FLOAT_EQ(player->getBalanceDropRate(), first);
        EXPECT_FLOAT_EQ(player->getBalanceDropRateSecond(), second);
    }

    // This continues from the last case, with rates of 2 and 1.5, and leaves the second alone.
    spawn.dropRateBalance();
    EXPECT_FLOAT_EQ(player->getBalanceDropRate(), 2.5f) << "twice 2 is above the highest rate";
    EXPECT_FLOAT_EQ(player->getBalanceDropRateSecond(), 1.5f);
}

// ---- The counters of goal items

TEST_F(SpawnTest, ItemsAreLimitedOnTheBoardAndInAll) {
    // The two goals add up to three doughnuts, with at most two on the board. Collecting from an
    // empty board must not count below 0, or the two made next would not reach the limit.
    // addMoreCandy raises the total to four, so one more may come.
    start("goals: 1 doughnut, 2 doughnut; limit D: 1..2");
    doughnuts.collectCandy();
    doughnuts.createOneCandy();
    EXPECT_FALSE(doughnuts.isMaxCandyNum());
    doughnuts.createOneCandy();
    EXPECT_TRUE(doughnuts.isMaxCandyNum());
    doughnuts.collectCandy();
    EXPECT_FALSE(doughnuts.isMaxCandyNum());
    doughnuts.createOneCandy();
    doughnuts.collectCandy();
    doughnuts.collectCandy();
    EXPECT_TRUE(doughnuts.isMaxCandyNum()) << "all three have been made";
    doughnuts.addMoreCandy(1);
    EXPECT_FALSE(doughnuts.isMaxCandyNum());

    start("goals: 1 doughnut");
    doughnuts.createOneCandy();
    EXPECT_FALSE(doughnuts.isMaxCandyNum()) << "this level sets no limit";
}

TEST_F(SpawnTest, ItemsThatAreDealtAgainDoNotCount) {
    // The limit of 5 is out of reach, so only the goal of one can stop the doughnuts. Unlike
    // collecting, uncounting also lowers the number made.
    start("goals: 1 doughnut; limit D: 5");
    doughnuts.createOneCandy();
    doughnuts.createOneCandy();
    doughnuts.uncountCandy();
    EXPECT_TRUE(doughnuts.isMaxCandyNum()) << "the one that the goal asks for is still there";
    doughnuts.uncountCandy();
    EXPECT_FALSE(doughnuts.isMaxCandyNum());
    EXPECT_EQ(doughnuts.getCandyCurNum(), 0);
}

TEST_F(SpawnTest, SoapNeedsNoGoal) {
    start("limit SOAP: 0..1; limit D: 0..1");
    CtlCandyNum& soap = *CtlCandyNumSoap::getInstance();
    // Without a goal the number of doughnuts to make is 0 and already reached. Soap looks only at
    // how many are on the board.
    EXPECT_TRUE(doughnuts.isMaxCandyNum());
    EXPECT_FALSE(soap.isMaxCandyNum());
    soap.createOneCandy();
    EXPECT_TRUE(soap.isMaxCandyNum());
    soap.collectCandy();
    EXPECT_FALSE(soap.isMaxCandyNum());

    start("goals: 3 paper; limit SOAP: 1..2");
    soap.initNum(WIN_CANDY_PAPER, CtlLevelData::getInstance()->getCandyMes(ITEM_KIND_SOAP));
    EXPECT_EQ(soap.checkNeedCreateCandy(), -1) << "no goal makes it due either";
}

TEST_F(SpawnTest, AnItemIsDueBelowTheMinimumOrAfterTheInterval) {
    // The first is due because the board has fewer than 1. With an interval of 1 the next is due
    // after the second step, not the first. At the end the board is empty again, but the three
    // that the goal asks for have been made.
    start("goals: 3 doughnut; limit D: 1..3 every 1");
    EXPECT_EQ(doughnuts.checkNeedCreateCandy(), 1);
    doughnuts.createOneCandy();
    doughnuts.addCandyStep();
    EXPECT_EQ(doughnuts.checkNeedCreateCandy(), -1);
    doughnuts.addCandyStep();
    EXPECT_EQ(doughnuts.checkNeedCreateCandy(), 1);
    doughnuts.createOneCandy();
    EXPECT_EQ(doughnuts.checkNeedCreateCandy(), -1) << "the interval begins anew";
    doughnuts.createOneCandy();
    for (int i = 0; i < 3; i++)
        doughnuts.collectCandy();
    EXPECT_EQ(doughnuts.checkNeedCreateCandy(), -1) << "all have been made";
}

}  // namespace
