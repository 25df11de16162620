/*
 * Follows the clock pieces, which start at 8, lose one with each move unless they are locked, and
 * pay what is left as extra moves when they are cleared. The pay takes up to bonusSeconds to
 * arrive, so the tests read moves() around that wait, and check that a loss is held back
 * meanwhile. countDown() ages the clocks without using up moves.
 */
#include "Classes/DarvCore/QCoreLayer.h"
#include "Classes/UI/board/IG_TileMap.h"
#include "Classes/UI/dialogs/LyGameLose.h"
#include "Classes/board/CtlGameLose.h"
#include "Classes/board/level/CtlCandyNum.h"
#include "Classes/pieces/GameCandyFactory.h"
#include "Classes/pieces/controllers/CtlCandyClock.h"
#include "Classes/pieces/controllers/CtlCandyFilbert.h"
#include "engine/label/Label.h"
#include "tests/Classes/board/PieceTest.h"
#include "tests/tools/FindNodes.h"

namespace {

class ClockTest : public PieceTest {
protected:
    /// A clock's moves reach the counter in this time.
    static constexpr float bonusSeconds = 1.2f;

    /// Stands for that many moves elsewhere on the board.
    static void countDown(int moves) {
        for (int move = 0; move < moves; move++)
            CtlCandyClock::getInstance()->candyClockRun();
    }
};

TEST_F(ClockTest, ItsTapIsFreeAndItsMovesCountWhenTheyArrive) {
    startStill("Tr Tr r b b");
    // The pair of blues costs one move and takes both clocks from 8 to 7. Clearing them is free,
    // so moves() stays at 19 until 7 + 7 arrive and make 33.
    play(3, 0);
    EXPECT_EQ(at(0, 0)->getData(), 7);
    play(2, 0);
    EXPECT_EQ(moves(), 19);
    wait(bonusSeconds);
    EXPECT_EQ(moves(), 33);
    play(0, 2);
    EXPECT_EQ(moves(), 32);
}

TEST_F(ClockTest, ItRunsOutWithoutPayingUnlessItIsLocked) {
    start("refill: none; b _ Tg / Tr _ _ y y / _ / p p; tiles:; . . l");
    // Seven steps bring the red clock from 8 to 1, and the play is its eighth. It goes without
    // pay, and b falls into its cell.
    countDown(7);
    play(3, 1);
    wait(bonusSeconds);
    EXPECT_EQ(still(), ". _ Tg / b _ _ . .");
    EXPECT_EQ(at(2, 0)->getData(), 8);
    EXPECT_EQ(moves(), 19);
}

// The swap booster moves a copy.
TEST_F(ClockTest, ACopyShowsTheMovesOfTheClockThatItStandsFor) {
    startStill("Tr");
    const GameCandy* const copy = GameCandyFactory::creatCandy(board::cellAt(0, 0), CANDY_TYPE_CLOCK,
                                                               CANDY_COLOR_RED, 3, CANDY_FAKE_COPY, false);
    const auto* const face = static_cast<QCoreLayer*>(copy->getChildren().front());
    EXPECT_EQ(face->getLabel("_lbCloNum")->getString(), "+3");
}

TEST_F(ClockTest, ATapBeforeTheBoardRestsDoesNotCountDownTheClockThatItClears) {
    startStill("g _ Tr r / b / b");
    countDown(7);
    tap(0, 1);
    tap(2, 0);
    settle();
    wait(bonusSeconds);
    // The clock stands at 1 when it is tapped, so the sum is 20 - 1 + 1. Had the first tap counted
    // it down, it would have had nothing to pay.
    EXPECT_EQ(moves(), 20);
}

TEST_F(ClockTest, TheLevelIsNotLostWhileMovesAreOnTheirWay) {
    startStill("moves: 1; = b Tr");
    play(0, 0);
    wait(bonusSeconds);
    EXPECT_EQ(moves(), 8);
    EXPECT_TRUE(canInput());

    // The free tap is followed by the last move.
    startStill("moves: 1; Tr r b b");
    tap(0, 0);
    play(2, 0);
    EXPECT_EQ(moves(), 0);
    wait(bonusSeconds);
    EXPECT_EQ(moves(), 8);
    EXPECT_TRUE(canInput());
}

TEST_F(ClockTest, MovesThatFlyWhenTheLevelIsLeftDoNotHoldUpTheNextLoss) {
    startStill("moves: 1; = b Tr");
    play(0, 0);
    // The loss is held back here, with 8 moves in flight. The next level must not inherit that:
    // its own last move has to lose at once.
    EXPECT_TRUE(canInput());
    startStill("moves: 1; = b r");
    play(0, 0);
    EXPECT_FALSE(canInput());
}

TEST_F(ClockTest, InATimeLevelItGivesNoMovesAndDoesNotHoldUpTheLoss) {
    startStill("flags: time; moves: 1; = b Tr");
    play(0, 0);
    EXPECT_FALSE(canInput());
    wait(bonusSeconds);
    EXPECT_EQ(moves(), 0);
}

TEST_F(ClockTest, AColourBombThatReplacesItPaysItsMoves) {
    startStill("@r * _ _ _ _ Tr");
    play(0, 0);
    wait(bonusSeconds);
    // This is 20 - 1 + 8: the red clock pays in full although it is turned into a bomb.
    EXPECT_EQ(moves(), 27);
}

TEST_F(ClockTest, InALossByClocksThoseThatHaveRunOutRingBeforeTheDialogOpens) {
    startStill("Tr b");
    // A copy with 0 takes the place of the blue piece, so that a clock that has run out lies
    // beside one that still has moves.
    at(1, 0)->removeFromParent();
    game::_IG_TileMap->createCandyWithFake(board::cellAt(1, 0), CANDY_TYPE_CLOCK, CANDY_COLOR_BLUE, 0,
                                           CANDY_FAKE_COPY);
    CtlGameLose::getInstance()->setGameLose(LoseKind::Clocks);
    wait(1);
    EXPECT_NE(timelineOf(at(0, 0)->getChildren().front()), "end");
    EXPECT_EQ(timelineOf(at(1, 0)->getChildren().front()), "end");
    wait(1);
    EXPECT_FALSE(findNode<LyGameLose>(stage.scene().get()));
    wait(1);
    EXPECT_TRUE(findNode<LyGameLose>(stage.scene().get()));
}

// No deal of this board has a move, so it is dealt as often as is allowed.
TEST_F(ClockTest, PiecesThatWereDealtInVainNeitherPayNorCount) {
    level.open(
        content::parseLevel("refill: none; goals: 3 doughnut, 2 animal; limit D: 2; limit A: 2; "
                            "rule: Tr; rule 1: D; rule 2: A; ? ?1 ?2"));
    wait(bonusSeconds);
    EXPECT_EQ(moves(), 20);
    EXPECT_EQ(GameCandy::_count, 3);
    // The limit is 2, so if discarded deals stayed counted, the second one would already reach it.
    EXPECT_EQ(CtlCandyNumDoughnut::getInstance()->getCandyCurNum(), 1);
    EXPECT_FALSE(CtlCandyNumDoughnut::getInstance()->isMaxCandyNum());
    EXPECT_FALSE(CtlCandyFilbert::getInstance()->isMaxFilbertNum());
    countDown(1);
    EXPECT_EQ(at(0, 0)->getData(), 7);
}

}  // namespace
