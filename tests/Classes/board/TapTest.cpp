/*
 * Checks what a touch on the board does: which pieces form a group, what the group leaves behind
 * and hits, and which touches are not taken. The tests open a level from a text, tap a cell and
 * compare the board's text afterwards, some also the moves, score and goals. A tap is handled in a
 * later frame, so several tests put a second tap or a new level in between. One test calls
 * CtlCandyMerge directly to follow the steps of a combination.
 */
#include <cstring>

#include "Classes/UI/board/IG_TileMap.h"
#include "Classes/board/CtlCandyMerge.h"
#include "tests/Classes/board/BoardTest.h"

namespace {

using TapTest = BoardTest;

TEST_F(TapTest, AGroupReachesAcrossEdgesButNotAcrossCornersOrSpecialPieces) {
    start("refill: none; goals: 9 red; g g y r / r y r = / r r y r");
    // Three r are joined by their edges. The r at column 2 of the middle row touches them only at
    // a corner and stays.
    play(0, 1);
    EXPECT_EQ(pieces(), ". . y r / . g r = / g y y r");
    EXPECT_EQ(remaining(WIN_CANDY_RED), 6);
    EXPECT_EQ(moves(), 19);
    EXPECT_EQ(score(), (30 * 3 + 20) * 3);
}

TEST_F(TapTest, APieceOnItsOwnOnlyShakes) {
    for (const char* const layout : {"r b / g g", "> ~ / g g"}) {
        start(layout);
        tap(0, 0);
        stage.step(4);
        EXPECT_NE(at(0, 0)->getRotation(), 0);
        settle();
        EXPECT_EQ(pieces(), layout);
        EXPECT_EQ(moves(), 20);
    }
}

TEST_F(TapTest, ALargeGroupLeavesASpecialPieceInTheTappedCell) {
    const std::pair<int, const char*> cases[] = {{4, "."}, {5, "="}, {6, "|"}, {7, "*"}, {8, "*"}, {9, "@r"}};
    for (const auto& [size, special] : cases) {
        std::string row;
        for (int i = 0; i < size; i++)
            row += "r ";
        start("refill: none; " + row + "/ _ / g g");
        play(1, 0);
        // Column 0 is empty and the special piece stands in the tapped column 1. A row of four
        // leaves that empty as well.
        EXPECT_EQ(pieces().substr(0, 3 + std::strlen(special)), std::string(". ") + special + " ") << size;
    }
}

TEST_F(TapTest, TheFirstLevelMakesNoSpecialPieces) {
    game::_levelType = 5;
    start("level: 1; refill: none; g g / _ / _ / r r r r r");
    // Five pieces would leave a striped one in a later level.
    play(3, 3);
    EXPECT_EQ(pieces(), "g g / _ / _ / . . . . .");
}

TEST_F(TapTest, ACombinationCanBePreparedForAnotherCellOfItsGroup) {
    start("refill: none; g = = b / y y g b / b b y y");
    CtlCandyMerge* const merge = CtlCandyMerge::getInstance();
    merge->startCheckMerge(board::cellAt(1, 0));
    merge->setMergeStatus(MergeStatus::None);
    // A cell outside the board has no piece. The g at column 0 has one but does not belong to the
    // combination, so there is nothing to carry out in either case.
    for (const auto& [column, row, hasPiece] : {std::tuple(5, 0, false), {0, 0, true}}) {
        EXPECT_EQ(merge->processSpeMerge(board::cellAt(column, row)), hasPiece);
        EXPECT_FALSE(merge->speDoWork());
    }
    EXPECT_TRUE(merge->processSpeMerge(board::cellAt(2, 0)));
    merge->startCheckMerge(board::cellAt(1, 0));
    merge->setMergeStatus(MergeStatus::None);
    EXPECT_FALSE(merge->speDoWork()) << "another tap has discarded it";

    EXPECT_TRUE(merge->processSpeMerge(board::cellAt(2, 0)));
    EXPECT_TRUE(merge->speDoWork());
    // Carrying out the combination uses it up, so a second call finds nothing.
    EXPECT_FALSE(merge->speDoWork());
    wait(3);
    settle();
    // The cleared row and column cross at column 2, the cell it was prepared for, not at the one
    // first tapped.
    EXPECT_EQ(pieces(), ". . . . / y y . b / b b . y");
}

TEST_F(TapTest, NothingFallsOntoTheNewSpecialPiece) {
    start("rule: o; y b y b y / r r r r r");
    play(2, 1);
    // The y above the new piece keeps its place, while the other columns drop by a row and are
    // refilled with o.
    EXPECT_EQ(pieces(), "o o y o o / y b = b y");
}

TEST_F(TapTest, AGroupHitsThePiecesBesideIt) {
    start("refill: none; goals: 5 doughnut; D r r D D / _ / g g");
    play(1, 0);
    EXPECT_EQ(pieces(), ". . . . D / _ / g g");
    EXPECT_EQ(remaining(WIN_CANDY_DOUGHNUT), 3);
    // The r pair scores 160 and each of the two doughnuts beside it 100. The last doughnut touches
    // only another doughnut and is not hit.
    EXPECT_EQ(score(), 160 + 2 * 100);
}

TEST_F(TapTest, TheCellUnderTheEndOfATouchCounts) {
    start("refill: none; r r b b g g");
    stage.touch(SteppedEngine::TouchPhase::Began, level.getWorldPoint({0, 0}));
    stage.touch(SteppedEngine::TouchPhase::Ended, level.getWorldPoint({2, 0}));
    settle();
    EXPECT_EQ(pieces(), "r r . . g g");
}

TEST_F(TapTest, TwoTapsInOneFrameMakeOneMove) {
    start("refill: none; r r b b g g");
    stage.tap(level.getWorldPoint({0, 0}));
    play(2, 0);
    EXPECT_EQ(pieces(), ". . b b g g");
    EXPECT_EQ(moves(), 19);
}

TEST_F(TapTest, NoTapIsTakenBeforeTheGoalTipHasEnded) {
    level.open(content::parseLevel("refill: none; r r g g"));
    play(0, 0);
    EXPECT_EQ(pieces(), "r r g g");
}

TEST_F(TapTest, ATapThatIsPendingWhenTheLevelIsLeftDoesNotReachTheNext) {
    start("refill: none; r r g g");
    stage.tap(level.getWorldPoint({0, 0}));
    start("refill: none; b b g g");
    EXPECT_EQ(pieces(), "b b g g");
}

TEST_F(TapTest, ASmallBoardIsCentredAndEnlarged) {
    // The used cells span columns 1 to 7 and rows 1 to 7, so cell {4, 4} is their middle and must
    // lie in the middle of the board. The second layout is nine cells each way and gets a smaller
    // scale.
    start("_ / _ r r r r r r r / _ r / _ r / _ r / _ r / _ r / _ r");
    EXPECT_FLOAT_EQ(game::_tileMapScale, 0.8196721f);
    EXPECT_EQ(map().getGridPosition({4, 4}), engine::Vec2(board::width / 2, board::height / 2));
    start("r r r r r r r r r / r / r / r / r / r / r / r / r / r");
    EXPECT_FLOAT_EQ(game::_tileMapScale, 0.7444445f);
}

}  // namespace
