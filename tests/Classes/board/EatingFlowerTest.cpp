/*
 * Checks how flowers spread: after a move one of them turns a plain, free piece beside it into
 * another flower, which raises the goal. A large flower takes what it can of one side instead. A
 * hit on a flower cancels the eating for the move that made the hit, so the tests mix moves,
 * blasts and quick taps and compare the layout afterwards.
 */
#include <algorithm>

#include "tests/Classes/board/BoardTest.h"

namespace {

class EatingFlowerTest : public BoardTest {
protected:
    int flowers() const {
        const std::string layout = pieces();
        // A large flower is written FF and would count twice.
        return static_cast<int>(std::count(layout.begin(), layout.end(), 'F'));
    }
};

TEST_F(EatingFlowerTest, SpreadsByOneCellInEachMoveAndRaisesItsGoal) {
    start("refill: none; goals: 1 flower; F y b _ r r _ g g / _ / p p");
    play(4, 0);
    EXPECT_EQ(pieces().substr(0, 5), "F F b");
    EXPECT_EQ(remaining(WIN_CANDY_ICE_EAT), 2);

    play(7, 0);
    EXPECT_EQ(pieces().substr(0, 5), "F F F");
    EXPECT_EQ(remaining(WIN_CANDY_ICE_EAT), 3);
}

TEST_F(EatingFlowerTest, OnlyOneOfSeveralEats) {
    start("refill: none; y F b F y F b _ =");
    passMove();
    EXPECT_EQ(flowers(), 4);
}

TEST_F(EatingFlowerTest, EatsNothingButPlainPiecesThatAreFree) {
    // Of the three flowers one has nothing to eat and one is locked.
    start(
        "refill: none; _ * / D F y _ F b / _ Tr / _ / F g; "
        "tiles:; . / . . l . l");
    // The flower at (1, 1) is shut in by a bomb, D, a clock and a locked y. The one at (4, 1) is
    // locked itself, so only the g at (1, 4) can be eaten.
    passMove();
    passMove();
    EXPECT_EQ(pieces(), "_ * / D F y _ F b / _ Tr / _ / F F");
}

TEST_F(EatingFlowerTest, AMoveThatKillsOneGoesWithoutEating) {
    start("refill: none; goals: 2 flower; r r F _ F y _ =");
    play(0, 0);
    EXPECT_EQ(pieces(), ". . . _ F y _ =");
    EXPECT_EQ(remaining(WIN_CANDY_ICE_EAT), 1);

    passMove();
    EXPECT_EQ(pieces(), ". . . _ F F _ =");
}

TEST_F(EatingFlowerTest, AQuickTapThatKillsOneEndsTheMealsOfItsOwnMoveOnly) {
    start("refill: none; goals: 9 flower; F y b _ = _ _ _ o / _ _ _ _ _ _ _ _ p / g g F _ _ _ _ _ p");
    // The purple pair is the first move, and the greens of the second kill a flower. The first
    // move's meal still takes the y at (1, 0); the second has none, so b stays.
    tap(8, 1);
    tap(0, 2);
    EXPECT_EQ(remaining(WIN_CANDY_ICE_EAT), 9) << "one was killed, and one eats for the first move";
    settle();
    EXPECT_EQ(pieces(), "F F b _ = _ _ _ . / _ _ _ _ _ _ _ _ . / . . . _ _ _ _ _ o");
}

TEST_F(EatingFlowerTest, AQuickTapBesideAFlowerHitsItBeforeItCanEat) {
    start("refill: none; F y _ = _ o / g g _ _ _ p / _ _ _ _ _ p");
    tap(5, 1);
    tap(0, 1);
    settle();
    // Had the flower eaten first, one would be left.
    EXPECT_EQ(flowers(), 0);
}

TEST_F(EatingFlowerTest, AHitDoesNotKeepTheNextLevelsFlowersFromEating) {
    start("refill: none; F _ =");
    blast(0, 0);
    start("refill: none; F y _ =");
    passMove();
    EXPECT_EQ(pieces(), "F F _ =");
}

TEST_F(EatingFlowerTest, TheLargeOneEatsWhatItCanOfOneSideForOneMoreOnTheGoal) {
    const std::pair<std::string, std::string> cases[] = {
        {"y b _ = / FF + / + +", "F F _ = / FF + / + +"},
        {"FF + _ = / + + / y b", "FF + _ = / + + / F F"},
        {"FF + y / + + b / _ / =", "FF + F / + + F / _ / ="},
        {"* FF + / y + +", "* FF + / F + +"},
    };
    for (const auto& [before, after] : cases) {
        start("refill: none; goals: 1 flower; " + before);
        passMove();
        EXPECT_EQ(pieces(), after);
        // The goal rises by one whether one or two cells are eaten; in the last case the bomb is
        // spared.
        EXPECT_EQ(remaining(WIN_CANDY_ICE_EAT), 2) << before;
    }
}

TEST_F(EatingFlowerTest, TheLargeOneStopsEatingAfterThreeHitsAndDiesOfTheFifth) {
    start("refill: none; goals: 2 big-flower; FF + y _ = / + +");
    for (int hits = 1; hits <= 3; hits++) {
        blast(hits % 2, 0);
        passMove();
    }
    // No blast belongs to this move, so it shows that three hits have ended the eating for good
    // and not just for their own moves.
    passMove();
    blast(1, 1);
    EXPECT_EQ(pieces(), "FF + y _ = / + +");
    EXPECT_EQ(remaining(WIN_CANDY_ICE_EAT_BIG), 2);

    blast(0, 1);
    EXPECT_EQ(pieces(), ". . y _ = / . .");
    EXPECT_EQ(remaining(WIN_CANDY_ICE_EAT_BIG), 1);
}

TEST_F(EatingFlowerTest, TheMoveThatKillsTheLargeOneGoesWithoutEatingToo) {
    start("refill: none; FF + _ F y _ = / + +");
    // Each of the five moves has a hit in it, so the small flower never gets its y.
    for (int hits = 1; hits <= 5; hits++) {
        blast(0, 0);
        passMove();
    }
    EXPECT_EQ(pieces(), ". . _ F y _ = / . .");
}

}  // namespace
