// The hive, the candle, the large plant, the leaf, the jar and the mushroom.

#include <gmock/gmock.h>

#include "Classes/board/level/CtlCandyNum.h"
#include "Classes/pieces/controllers/CtlCandyEgg.h"
#include "Classes/pieces/types/items/GameCandyUfo.h"
#include "tests/Classes/board/BoardTest.h"
#include "tests/tools/LogCapture.h"

using testing::ContainsRegex;
using testing::Not;

namespace {

using CollectiblesTest = BoardTest;

TEST_F(CollectiblesTest, AClearBesideThemHitsThoseThatTakeItsColor) {
    struct Case {
        std::string piece;
        std::string goal;
        std::string after;
        int collected;
    };
    // The r or b after a piece is the colour that it takes, and the clear beside it is red. A
    // piece with several steps counts only with its last: SHROOM2r becomes SHROOMr and CANDLE is
    // merely lit, both for 0. A hive stays and still counts.
    const Case cases[] = {
        {"HIVEr", "bee", "HIVEr", 1},
        {"HIVEb", "bee", "HIVEb", 0},
        {"HIVE", "bee", "HIVE", 1},
        {"Jr", "jar", ".", 1},
        {"Jb", "jar", "Jb", 0},
        {"SHROOM", "mushroom", ".", 1},
        {"SHROOM2r", "mushroom", "SHROOMr", 0},
        {"SHROOMb", "mushroom", "SHROOMb", 0},
        {"CANDLE", "candle", "CANDLE1", 0},
        {"CANDLE1", "candle", ".", 1},
        {"L", "leaf", ".", 1},
        {"L2", "leaf", "L", 0},
    };
    for (const Case& c : cases) {
        start("refill: none; goals: 2 " + c.goal + "; r r " + c.piece + " _ =");
        play(0, 0);
        EXPECT_EQ(pieces(), ". . " + c.after + " _ =") << c.piece;
        EXPECT_EQ(CtlWinCondition::getInstance()->getConditionNumArray()[0], 2 - c.collected) << c.piece;
    }
}

TEST_F(CollectiblesTest, AStripedPieceHitsEachOnceAndLeavesNoCellHeld) {
    start("refill: none; = HIVEb CANDLE CANDLE1 L L2 Jb SHROOM SHROOM2 / _ / r r");
    play(0, 0);
    // The stripe asks for no colour, so Jb goes too. Each piece loses just one step: L2 is left as
    // L, SHROOM2 as SHROOM, and the unlit candle is lit.
    EXPECT_TRUE(pieces().starts_with(". HIVEb CANDLE1 . . L . . SHROOM /")) << pieces();
}

// A hot update can bring any data word.
TEST_F(CollectiblesTest, EachTakesItsHitsAndHasALookForEveryOne) {
    // A piece that outlasts six hits counts as one that never goes; the largest finite number in
    // the table is 5.
    constexpr int never = 6;
    struct Case {
        std::string layout;
        int hits;
    };
    const Case cases[] = {
        {"CANDLE3", 3},         {"CANDLE0", never}, {"L3", 2},          {"L0", 1},
        {"SHROOM3", 3},         {"SHROOM0", never}, {"GHOST0", 1},      {"WISP3", 4},
        {"X35.0", never},       {"K9", never},      {"LL0 + / + +", 1}, {"LL5 + / + +", 5},
        {"KK9 + / + +", never},
    };
    for (const auto& [layout, hits] : cases) {
        // Capturing starts before the level is built, so that a look missing from the outset is
        // found as well as one missing after a hit.
        const LogCapture log;
        start("refill: none; " + layout + " / _ / =");
        int taken = 0;
        for (; at(0, 0) && taken < never; taken++) {
            tap(0, 0);
            blast(0, 0);
        }
        EXPECT_EQ(taken, hits) << layout;
        EXPECT_THAT(log.text(), Not(ContainsRegex("\\.skel|\\.lumora|animation"))) << layout;
    }
}

TEST_F(CollectiblesTest, TwoEffectsThatHitAHiveOneAfterTheOtherSendABeeEach) {
    start("refill: none; goals: 9 bee; @r @r / _ / _ / _ / _ / _ / _ / _ / * / HIVE");
    play(0, 0);
    // The pair of colour bombs hits the hive and also sets off the bomb above it, which hits it
    // once more: 9 - 2.
    EXPECT_EQ(remaining(WIN_CANDY_TOAST), 7);
}

TEST_F(CollectiblesTest, HivesCloseAfterTheMoveThatMeetsTheirGoal) {
    start("refill: none; goals: 2 bee, 9 red; HIVEr HIVEb _ =");
    blast(0, 0);
    passMove();
    blast(1, 0);
    EXPECT_EQ(remaining(WIN_CANDY_TOAST), 0);

    passMove();
    map().beat(board::cellAt(0, 0), false, true);
    EXPECT_EQ(stateAt(0, 0), GRID_STATE_NORMAL);
}

TEST_F(CollectiblesTest, ACandleBurnsThroughTheNextMoveEachTimeItIsLit) {
    start("refill: none; CANDLE _ =");
    // Once lit, the candle outlasts one passMove() and goes out with the second. The repeated
    // round shows that the count starts afresh.
    for (int round = 0; round < 2; round++) {
        blast(0, 0);
        passMove();
        EXPECT_EQ(pieces(), "CANDLE1 _ =");
        passMove();
        EXPECT_EQ(pieces(), "CANDLE _ =");
    }
    // Put out before its time, it burns as long when it is lit again.
    blast(0, 0);
    passMove();
    // If the move already burnt still counted, the candle lit again would be out after the next
    // passMove().
    static_cast<GameCandyUfo*>(at(0, 0))->poweroff();
    EXPECT_EQ(pieces(), "CANDLE _ =");
    blast(0, 0);
    passMove();
    EXPECT_EQ(pieces(), "CANDLE1 _ =");
}

TEST_F(CollectiblesTest, AClearAlongTheLargePlantPeelsOneLayer) {
    start("refill: none; goals: 2 big-leaf; r LL2 + g _ = / r + + g");
    // The two reds touch the plant in both of its rows, yet take one layer between them. The goal
    // falls only when the last layer goes.
    play(0, 0);
    EXPECT_EQ(pieces(), ". LL + g _ = / . + + g");
    EXPECT_EQ(stateAt(1, 1), GRID_STATE_NORMAL);
    EXPECT_EQ(stateAt(2, 0), GRID_STATE_PART);
    EXPECT_EQ(remaining(WIN_CANDY_FLOWER_BIG), 2);

    play(3, 0);
    EXPECT_EQ(pieces(), ". . . . _ = / . . . .");
    EXPECT_EQ(remaining(WIN_CANDY_FLOWER_BIG), 1);
}

TEST_F(CollectiblesTest, TheLargePlantLeavesALockedCellCovered) {
    start("refill: none; LL + _ = / + +; tiles:; . l");
    blast(0, 1);
    // The plant has left its cells, but the lock keeps (1, 0) from becoming empty.
    EXPECT_EQ(stateAt(1, 0), GRID_STATE_COVERED);
    EXPECT_EQ(stateAt(0, 0), GRID_STATE_EMPTY);
}

TEST_F(CollectiblesTest, ItemsThatAreDealtAgainAreCountedOnce) {
    const std::pair<std::string, const CtlCandyNum*> cases[] = {
        {"GHOST", CtlCandyNumPiggy::getInstance()},
        {"CANDLE", CtlCandyNumUfo::getInstance()},
        {"SOAP", CtlCandyNumSoap::getInstance()},
        {"SHROOM", CtlCandyNumEgg::getInstance()},
    };
    for (const auto& [item, counter] : cases) {
        // No deal gives this board a move.
        start("refill: none; goals: 5 ghost, 5 candle, 5 mushroom; limit " + item + ": 3; rule: " + item +
              "; ? ?");
        EXPECT_EQ(pieces(), item + " " + item);
        // Two pieces lie on the board; if the discarded deals stayed counted, the number would be
        // higher.
        EXPECT_EQ(counter->getCandyCurNum(), 2) << item;
        passMove();
    }
    // SHROOM has to stay last in the table, since these checks use the board of the last round.
    // The blast must lower both counters.
    EXPECT_EQ(CtlCandyEgg::getInstance()->getCurEggNum(), 2);

    blast(0, 0);
    EXPECT_EQ(CtlCandyNumEgg::getInstance()->getCandyCurNum(), 1);
    EXPECT_EQ(CtlCandyEgg::getInstance()->getCurEggNum(), 1);
}

}  // namespace
