/*
 * Tests the ghosts: the ones that change places after a move, the still ones, and the stage that
 * holds several. Each test writes a small board as text, makes moves or hits, and compares the
 * text of the board and the remaining goal. In that text WISP is a moving ghost, GHOST a still
 * one, and a digit gives the lives left.
 */
#include <gmock/gmock.h>

#include "tests/Classes/board/BoardTest.h"
#include "tests/tools/LogCapture.h"

namespace {

using GhostsTest = BoardTest;

TEST_F(GhostsTest, EachGreenOneChangesPlacesWithANeighborAfterAMove) {
    start("refill: none; WISP y _ b WISP _ r r / _ / GHOST g _ =");
    tap(6, 0);
    // Stops in the middle of the swap, when both cells must be busy so that nothing else uses
    // them.
    wait(0.6f);
    EXPECT_EQ(stateAt(0, 0), GRID_STATE_BUSY);
    EXPECT_EQ(stateAt(1, 0), GRID_STATE_BUSY);
    settle();
    EXPECT_EQ(pieces(), "y WISP _ WISP b _ . . / _ / GHOST g _ =");
}

TEST_F(GhostsTest, AGreenOneWithoutAPartnerStays) {
    // The neighbours are other ghosts, a hive, a crate, an empty cell or a large animal. In the
    // last two boards a lock holds first the neighbour's cell and then the ghost's own.
    for (const char* layout : {"GHOST WISP HIVEr _ =", "C WISP . _ =", "_ AA + _ = / WISP + +",
                               "WISP y _ =; tiles:; . l", "WISP y _ =; tiles:; l ."}) {
        start(std::string("refill: none; ") + layout);
        const std::string before = pieces();
        passMove();
        EXPECT_EQ(pieces(), before);
    }
}

TEST_F(GhostsTest, AClearBesideItStopsAGreenOneAndLeavesTheOthersAlone) {
    start("refill: none; goals: 2 ghost; y WISP3 r r GHOST _ =");
    play(2, 0);
    // The clear touches both ghosts. The moving one stops but keeps its 3 lives, and the still one
    // does not react, so the goal stays at 2.
    EXPECT_EQ(pieces(), "y GHOST3 . . GHOST _ =");
    EXPECT_EQ(remaining(WIN_CANDY_PIGGY), 2);
}

TEST_F(GhostsTest, AStoppedOneSpeaksLikeOneWithASingleLife) {
    start("refill: none; WISP3 r r _ =");
    play(1, 0);
    // Capturing starts after the move, so the text holds only what the tap causes.
    const LogCapture missingSounds;
    tap(0, 0);
    EXPECT_THAT(missingSounds.text(), testing::HasSubstr("sound_candy_ghost_1"));
}

TEST_F(GhostsTest, AStripedPieceTakesOneLifeOfEach) {
    start("refill: none; goals: 3 ghost; = GHOST GHOST2 WISP / _ / r r");
    play(0, 0);
    EXPECT_EQ(pieces().substr(0, 15), ". . GHOST GHOST");
    // Only the ghost with a single life leaves, so the goal drops by one although three were hit.
    EXPECT_EQ(remaining(WIN_CANDY_PIGGY), 2);
}

TEST_F(GhostsTest, EachHitOfAnEffectSendsOneGhostOffTheStage) {
    start("refill: none; goals: 5 ghost; y _ _ = / STAGE + / + +");
    for (int ghosts = 4; ghosts > 0; ghosts--) {
        EXPECT_EQ(pieces(), "y _ _ = / STAGE + / + +");
        // For 4, 3, 2 and 1 this gives the cells (0, 2), (1, 2), (0, 1) and (1, 1), so each cell
        // of the stage is hit once.
        blast(ghosts % 2, 1 + ghosts / 3);
        EXPECT_EQ(remaining(WIN_CANDY_PIGGY), ghosts);
        tap(0, 2);
    }
    EXPECT_EQ(pieces(), ". _ _ = / . . / y .");
}

TEST_F(GhostsTest, TheStageIgnoresClearsBesideItAndLosesOneGhostToAStripeAcrossIt) {
    start("refill: none; goals: 4 ghost; STAGE + r r / + + _ = / _ / g g");
    play(2, 0);
    EXPECT_EQ(remaining(WIN_CANDY_PIGGY), 4);
    // The stripe runs through two cells of the stage but counts as one hit, so the goal goes from
    // 4 to 3.
    play(3, 1);
    EXPECT_EQ(remaining(WIN_CANDY_PIGGY), 3);
}

}  // namespace
