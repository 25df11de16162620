// The crate, the doughnut, the windmill, the bag and the hat, and the two pieces that make goal items.

#include "tests/Classes/board/PieceTest.h"

namespace {

using GoalPiecesTest = PieceTest;

TEST_F(GoalPiecesTest, EachTakesItsHitsAndCountsOnlyForTheLast) {
    const struct {
        std::string token;
        std::string goal;
        int hits;
    } cases[] = {
        {"C", "crate", 1},         {"C5", "crate", 5},   {"C3g", "colour-crate", 3},
        {"Cs", "silver-crate", 1}, {"D", "doughnut", 1}, {"Wb", "windmill", 1},
        {"W", "windmill", 1},      {"BAG1", "bag", 1},   {"BAG3g", "bag", 3},
    };
    for (const auto& [token, goal, hits] : cases) {
        SCOPED_TRACE(token);
        startStill("goals: 2 " + goal + "; b / " + token);
        // Read now, because the piece is gone after the last hit.
        const WIN_CANDY kind = at(0, 1)->getGoalKind();
        for (int hit = 0; hit < hits; hit++) {
            EXPECT_EQ(remaining(kind), 2);
            // A tap on the piece itself must not count as a hit. If it did, the piece would go too
            // early and the blast would take the b that falls into its place.
            play(0, 1);
            blast(0, 1);
        }
        EXPECT_EQ(remaining(kind), 1);
        EXPECT_EQ(still(), ". / b");
    }
}

TEST_F(GoalPiecesTest, AColouredCrateShowsItsColourOnEveryLayer) {
    startStill("C2b");
    // The last number is the layers left and falls from 2 to 1 with the hit, while the rest of the
    // name stays.
    EXPECT_EQ(animationAt(0, 0), "box_3_2");
    blast(0, 0);
    wait(1);
    EXPECT_EQ(animationAt(0, 0), "box_3_1");
}

TEST_F(GoalPiecesTest, AnEffectGivesBackTheCellsOfThoseThatStayAndOfThoseThatGo) {
    startStill("hat: *; b y b y b y b y b / = C C2 D Wr BAG BAG1 H1 MAKER");
    play(0, 1);
    // Where the piece goes, the one above falls in, as in columns 0, 1, 3, 4 and 6. C2 and BAG
    // lose a layer and stay, H1 turns into the bomb of the hat list, and MAKER remains.
    EXPECT_EQ(still(), ". . b . . y . y b / b y C y b BAG1 b * MAKER");
}

TEST_F(GoalPiecesTest, AGroupTakesOneLayerOfWhatItSurrounds) {
    startStill("r C3 r H r / r r r r r");
    game::_lvId = 1;
    play(0, 0);
    // Three reds touch the crate and three touch the hat, yet each loses a single layer. The hat
    // then falls a row, while the crate stays where it is.
    EXPECT_EQ(still(), ". C2 . . . / . . . H2 .");
}

TEST_F(GoalPiecesTest, ItemsDropInUpToTheirLimitAndNoMoreThanTheGoalNeeds) {
    for (const auto& [token, goal] : {std::pair{"D", "doughnut"}, {"W", "windmill"}, {"BAG", "bag"}}) {
        const std::string name = token;
        // A bag is dropped with one layer, so that one blast finishes it like the other two.
        start("flags: drop; rule: o; rule 1: " + name + (name == "BAG" ? "1" : "") +
              "; refill 0,0: 1 ?, 250 ?1; limit " + name + ": 2; goals: 3 " + goal +
              ", 9 red; ? / ? / ? / ?" + spareRows);
        settle();
        const CANDY_TYPE type = at(0, 3)->getType();
        // The limit allows 2 on the board. After the first blast 2 are still needed, so another
        // drops in; after the second only 1 is needed, and the remaining one covers it.
        for (const int expected : {2, 2, 1}) {
            EXPECT_EQ(count(type), expected) << pieces();
            blast(0, 3);
        }
    }
}

// ---- The windmill

TEST_F(GoalPiecesTest, AWindmillTurnsThroughTheColoursOfTheFirstRule) {
    // With y and p, a windmill of another colour moves onto one of the two and then alternates,
    // and g from rule 1 never shows. A single colour leaves nothing to change to, a rule without
    // colours changes nothing, and a W without a colour stays as it is.
    const struct {
        const char* level;
        const char* turns[2];
    } cases[] = {
        {"rule: y, p; rule 1: g; Wy Wb Wo W", {"Wp Wp Wy W", "Wy Wy Wp W"}},
        {"rule: b; Wb Wr", {"Wb Wb", "Wb Wb"}},
        {"rule: D, Cs; Wr", {"Wr", "Wr"}},
    };
    for (const auto& [text, turns] : cases) {
        startStill(std::string(text) + " / _ / r r g g");
        for (int move = 0; move < 2; move++) {
            // Clears the red pair in the first move and the green pair, at column 2, in the
            // second.
            play(2 * move, 2);
            EXPECT_THAT(pieces(), testing::StartsWith(std::string(turns[move]) + " /"));
        }
    }
}

TEST_F(GoalPiecesTest, AWindmillKeepsItsColourInALevelWithoutRules) {
    s_level_cfg record = content::parseLevel(std::string("refill: none; Wr _ b b") + spareRows);
    // The rules are removed from the parsed record, so the level opens with an empty list that the
    // windmill has to cope with.
    record.rules.clear();
    level.open(record);
    level.skipIntro();
    play(2, 0);
    EXPECT_EQ(still(), "Wr _ . .");
}

// ---- The bag and the hat

TEST_F(GoalPiecesTest, ABagNeedsItsColourOnlyForTheFirstHitAndCanWinWithTheLastMove) {
    startStill("moves: 3; goals: 1 bag; _ _ b / _ _ b / g g BAGg y y");
    // The blues are cleared right above the bag but have the wrong colour, so BAGg stays whole.
    // The greens then take its first layer and its colour, after which yellow is enough for the
    // third and last move.
    play(2, 0);
    play(0, 2);
    EXPECT_EQ(still(), "_ _ . / _ _ . / . . BAG1 y y");
    play(3, 2);
    EXPECT_TRUE(isWon());
}

TEST_F(GoalPiecesTest, AHatOpensIntoAPieceOfTheLevelsListOrElseIntoAStripedOne) {
    // A bomb drops the colour it is listed with and a rainbow keeps it. An empty list and one with
    // only a chest both lead to the striped piece.
    const struct {
        std::vector<LevelPiece> list;
        const char* piece;
    } cases[] = {
        {{{CANDY_TYPE_BOMB, CANDY_COLOR_YELLOW}}, "*"},
        {{{CANDY_TYPE_RAINBOW, CANDY_COLOR_BLUE}}, "@b"},
        {{}, "="},
        {{{CANDY_TYPE_CHEST}}, "="},
    };
    for (const auto& [list, piece] : cases) {
        s_level_cfg record =
            content::parseLevel(std::string("refill: none; goals: 2 hat; b / H") + spareRows);
        record.hat = list;
        level.open(record);
        level.skipIntro();
        // The hat has three layers, and the goal must stay at 2 until the last is off.
        for (int layer = 0; layer < 3; layer++) {
            EXPECT_EQ(remaining(WIN_CANDY_HAT), 2);
            blast(0, 1);
            wait(0.1f);
        }
        EXPECT_EQ(still(), std::string("b / ") + piece);
        EXPECT_EQ(remaining(WIN_CANDY_HAT), 1);
    }
}

TEST_F(GoalPiecesTest, AClockFromAHatIsShortAndSkipsItsFirstMove) {
    startStill("hat: Tb; H1 r r g g");
    blast(0, 0);
    const int first = at(0, 0)->getData();
    EXPECT_THAT(first, testing::AllOf(testing::Ge(2), testing::Le(5)));
    // The blast did not use up a move, so this is the first one after the clock appeared, and the
    // clock must not count it.
    play(1, 0);
    EXPECT_EQ(at(0, 0)->getData(), first);
    play(3, 0);
    EXPECT_EQ(at(0, 0)->getData(), first - 1);
}

// ---- The makers

TEST_F(GoalPiecesTest, AMakerThrowsADoughnutForEachFewHitsUntilTheGoalIsCovered) {
    startStill("goals: 2 doughnut; MAKER b y b y");
    // Every second hit throws one, until the two on the board cover the goal of 2. Further hits
    // throw nothing.
    for (const int doughnuts : {0, 1, 1, 2, 2, 2}) {
        blast(0, 0);
        EXPECT_EQ(count(CANDY_TYPE_DOUGHNUT), doughnuts);
    }
    EXPECT_EQ(GameCandy::_count, 7);
    // Throwing does not count for the goal. The doughnuts still have to be collected.
    EXPECT_EQ(remaining(WIN_CANDY_DOUGHNUT), 2);
}

TEST_F(GoalPiecesTest, ATreeGrowsWithOneHitAndThrowsTwoMushroomsWithTheNext) {
    startStill("goals: 4 mushroom; TREE b y b y b y");
    // The tap before each blast adds nothing: hits two and four throw two mushrooms each, and then
    // the goal of 4 is covered.
    for (const int mushrooms : {0, 2, 2, 4, 4, 4}) {
        play(0, 0);
        blast(0, 0);
        wait(0.2f);
        settle();
        EXPECT_EQ(count(CANDY_TYPE_EGG), mushrooms);
    }
    EXPECT_EQ(GameCandy::_count, 9);
}

TEST_F(GoalPiecesTest, ATreeWaitsForThreePlainPiecesWithoutHoldingUpTheBoard) {
    start("rule: o; refill 2,0: ?; goals: 4 mushroom; TREE _ C / = _ . / _ _ . / _ _ .");
    blast(0, 0);
    blast(0, 0);
    // The tree is ready, but the board has only a striped piece and a crate, so there is nothing
    // to turn into mushrooms yet.
    wait(1);
    EXPECT_EQ(count(CANDY_TYPE_EGG), 0);
    // Removing the crate frees the spawn cell, and the column of four fills with plain pieces for
    // the tree to use.
    blast(2, 0);
    wait(1);
    settle();
    EXPECT_EQ(count(CANDY_TYPE_EGG), 2);
}

TEST_F(GoalPiecesTest, MakersCloseForGoodAfterAMoveThatFindsTheirGoalCovered) {
    startStill("goals: 1 doughnut, 1 mushroom; MAKER2 TREE _ D SHROOM _ r r / _ / b y b y");
    // This move ends with a doughnut and a mushroom on the board, which cover both goals and close
    // the makers.
    play(6, 0);
    // Taking the pieces away by hand opens the goals again without counting anything. The cells
    // must be marked empty as well.
    at(3, 0)->removeSelf();
    at(4, 0)->removeSelf();
    for (const int column : {3, 4})
        map().setState(board::cellAt(column, 0), GRID_STATE_EMPTY);
    // Enough hits for an open tree to throw, and there are plain pieces in the bottom row to
    // replace, so an unchanged board shows that the makers stay closed.
    for (const int column : {0, 1, 1})
        blast(column, 0);
    play(1, 0);
    wait(1);
    EXPECT_EQ(still(), "MAKER2 TREE _ . . _ . . / _ / b y b y");
}

}  // namespace
