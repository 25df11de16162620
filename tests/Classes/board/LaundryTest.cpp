// The washer and the soap.

#include "Classes/board/tiles/CtlTilePaper.h"
#include "tests/Classes/board/BoardTest.h"

namespace {

class LaundryTest : public BoardTest {
protected:
    static int papers() { return CtlTilePaper::getInstance()->getCurPaperNum(); }
};

TEST_F(LaundryTest, TheWasherLaysOneSheetForAHitWithoutRaisingTheGoal) {
    // Only the striped piece's cell can take paper.
    start("refill: none; goals: 9 paper; WASHER HIVEr y b LL + = / _ _ _ _ + +; tiles:; . . l p");
    // The second effect finds no free cell and must change nothing. The goal stays at 9 because a
    // washer's sheets, unlike those of the soap, are not added to it.
    for (int hits = 0; hits < 2; hits++) {
        blast(0, 0);
        EXPECT_EQ(tiles(), ". . l p . . p / _ _ _ _ . .");
    }
    EXPECT_EQ(remaining(WIN_CANDY_PAPER), 9);
}

TEST_F(LaundryTest, TwoEffectsThatHitTheWasherOneAfterTheOtherLayASheetEach) {
    // The row's effect hits the washer and also sets off the piece beside it, whose own effect
    // hits the washer a second time.
    start("refill: none; goals: 9 paper; = b b * WASHER b b");
    play(0, 0);
    EXPECT_EQ(papers(), 2);
}

TEST_F(LaundryTest, AClearBesideThemHitsTheWasherAndNotTheSoap) {
    start("refill: none; goals: 9 paper; WASHER r r SOAP _ =; tiles:; . . . . . .");
    play(1, 0);
    EXPECT_EQ(pieces(), "WASHER . . SOAP _ =");
    EXPECT_EQ(papers(), 1);
}

TEST_F(LaundryTest, WashersThatAreHitTogetherLayNoMoreThanTheGoalNeeds) {
    // Both washers are hit by the same group, and the second has to take the first one's sheet
    // into account.
    start("refill: none; goals: 1 paper; WASHER r r WASHER _ =");
    play(1, 0);
    EXPECT_EQ(papers(), 1);
}

TEST_F(LaundryTest, TheWasherClosesForGoodOnceThereIsPaperEnough) {
    start("refill: none; goals: 1 paper; WASHER y _ =; tiles:; . p");
    passMove();
    // The sheet on the board already met the goal of 1. Raising the goal to 3 afterwards must not
    // open the washer again.
    CtlWinCondition::getInstance()->updateGoalNum(WIN_CANDY_PAPER, 3);
    blast(0, 0);
    EXPECT_EQ(papers(), 1);
}

TEST_F(LaundryTest, SoapLaysPaperAroundItselfAndRaisesTheGoal) {
    // Nine cells are in reach. The locked one, the one with paper and the one with the hive get
    // nothing, so six sheets are added and the goal becomes 1 + 6 = 7.
    start("refill: none; goals: 1 paper, 2 soap; C C HIVEr C / C SOAP C C / C C C =; tiles:; l / p");
    blast(1, 1);
    EXPECT_EQ(tiles(), "l p . . / p p p . / p p p .");
    EXPECT_EQ(remaining(WIN_CANDY_PAPER), 7);
    EXPECT_EQ(remaining(WIN_CANDY_SOAP), 1);
}

TEST_F(LaundryTest, TheLastSoapWinsUnlessItsPaperIsAGoal) {
    start("refill: none; goals: 1 soap; = SOAP / _ / r r");
    play(0, 0);
    EXPECT_TRUE(isWon());

    start("refill: none; goals: 1 soap, 1 paper; y _ SOAP _ =; tiles:; p");
    // Clearing this cell brings the paper goal to 0. The soap then lays a sheet on its own cell,
    // which raises it to 1 again and prevents the win.
    blast(0, 0);
    blast(2, 0);
    EXPECT_EQ(remaining(WIN_CANDY_PAPER), 1);
    EXPECT_FALSE(isWon());
}

TEST_F(LaundryTest, SoapHoldsUpTheWinOnlyWherePaperIsAGoal) {
    start("refill: none; goals: 1 lock; SOAP _ r r y; tiles:; . . . . l");
    play(2, 0);
    EXPECT_TRUE(isWon());

    // The goal reaches 0 here, but the soap could still lay paper, so the level must go on. With
    // the lock goal above, the same soap does not matter.
    start("refill: none; goals: 1 paper; SOAP _ r r y; tiles:; . . . p .");
    play(2, 0);
    EXPECT_EQ(remaining(WIN_CANDY_PAPER), 0);
    EXPECT_FALSE(isWon());
}

TEST_F(LaundryTest, ThePaperThatSoapLaysCanBeTheOnlyGoal) {
    start("rule: r; goals: 0 paper; = SOAP");
    play(0, 0);
    // The soap lays paper on both cells, which turns the goal of 0 into 2. The next group clears
    // the two sheets and wins.
    EXPECT_EQ(remaining(WIN_CANDY_PAPER), 2);
    play(0, 0);
    EXPECT_TRUE(isWon());

    // The soap is not reached with the only move. A paper goal of 0 that no sheet has raised must
    // not count as a win.
    start("refill: none; goals: 0 paper; moves: 1; SOAP _ r r b b");
    play(2, 0);
    wait(2);
    EXPECT_TRUE(PlayedLevel::hasEnded());
    EXPECT_FALSE(isWon()) << "No paper was laid.";
}

TEST_F(LaundryTest, AWasherOfAnUnknownKindLaysNothingAndDoesNotHoldUpTheWin) {
    start("refill: none; goals: 2 paper; X35.7 r r y _ =; tiles:; . p");
    blast(0, 0);
    EXPECT_EQ(papers(), 1);

    // Clearing the only sheet wins although the unknown washer is still on the board.
    start("refill: none; goals: 1 paper; X35.7 r r y _ =; tiles:; . p");
    play(1, 0);
    EXPECT_TRUE(isWon());
}

}  // namespace
