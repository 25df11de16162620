/*
 * Tests how pieces fall after a clear: into gaps, from spawn cells, through portals and around
 * things that block the way. Most tests write a board as text, clear a group, let the board settle
 * and compare the resulting text. A few step the engine themselves to measure the speed of a fall
 * or the bounce after it.
 */
#include "tests/Classes/board/BoardTest.h"

namespace {

using GravityTest = BoardTest;

TEST_F(GravityTest, PiecesFallIntoTheGapAndKeepTheirOrder) {
    // Column 0 loses two reds, so b and p fall two rows; column 1 loses one, so y and o fall one
    // row.
    start("refill: none; b y g / p o g / r r _ / r y _");
    play(0, 2);
    EXPECT_EQ(pieces(), ". . g / . y g / b o / p y");
}

TEST_F(GravityTest, SpawnCellsRefillTheirColumns) {
    start("rule: o; b y / r r / r g");
    play(0, 1);
    EXPECT_EQ(pieces(), "o o / o y / b g");
    // A piece that has just spawned must end up fully visible.
    EXPECT_EQ(at(0, 0)->getOpacity(), 255);
}

TEST_F(GravityTest, NothingFallsThroughAHoleOrAPieceThatStays) {
    // The hole in column 0 holds back the b, and the large piece holds back both y. It loses a
    // layer to the clear beside it but does not fall.
    start("refill: none; b y y / _ LL3 + / r + + / r r g");
    play(0, 3);
    EXPECT_EQ(pieces(), "b y y / _ LL2 + / . + + / . . g");
}

TEST_F(GravityTest, AFallStartsAtItsStartSpeedAndASlowFrameDoesNotSpeedItUp) {
    start("refill: none; b g / r g / r _");
    const float top = at(0, 0)->getPositionY();
    // The piece is held directly, because it may no longer be found in its old cell once it falls.
    const engine::RefPtr piece(at(0, 0));
    stage.tap(level.getWorldPoint({0, 1}));
    stage.step(1, 0.5f);
    // The longest time that one frame may add to a fall. The piece moves 490 * dt + 890 * dt * dt,
    // about 11 units, where the full half second would give 467.5.
    constexpr float dt = 0.021666668f;
    EXPECT_NEAR(top - piece->getPositionY(), 490 * dt + 890 * dt * dt, 0.01);
}

TEST_F(GravityTest, ALandedPieceBouncesHigherTheFurtherItFell) {
    // Returns how far the piece from the top left rises above its resting position while its cell
    // in the given row counts as landed.
    const auto highestBounce = [this](const char* layout, int row) {
        start(layout);
        const engine::RefPtr piece(at(0, 0));
        tap(0, 1);
        float highest = 0;
        for (int frame = 0; frame < 120; frame++) {
            stage.step();
            if (stateAt(0, row) == GRID_STATE_LANDED)
                highest = std::max(highest, piece->getPositionY() - piece->getCellPosition().y);
        }
        return highest;
    };
    EXPECT_EQ(highestBounce("refill: none; b _ g / r r g", 1), 4);
    // This piece falls four rows instead of one.
    EXPECT_EQ(highestBounce("refill: none; b g / r g / r / r / r", 4), 14);
}

TEST_F(GravityTest, ABounceTakesAsLongOnAFastDisplay) {
    // Adds up the time that the cell counts as landed, for a given length of frame.
    const auto bounceSeconds = [this](float frameSeconds) {
        start("refill: none; b _ g / r r g");
        tap(0, 1);
        float seconds = 0;
        for (float time = 0; time < 1; time += frameSeconds) {
            stage.step(1, frameSeconds);
            if (stateAt(0, 1) == GRID_STATE_LANDED)
                seconds += frameSeconds;
        }
        return seconds;
    };
    const float usual = bounceSeconds(SteppedEngine::frameSeconds);
    // Makes sure that a bounce was measured at all, as two zeros would pass the comparison below.
    EXPECT_GT(usual, 0.1f);
    EXPECT_NEAR(bounceSeconds(SteppedEngine::frameSeconds / 2), usual, 1.5f * SteppedEngine::frameSeconds);
}

TEST_F(GravityTest, PiecesPassThroughPortals) {
    // In the first two cases the y at the entrance goes through first and falls to the bottom, and
    // the b follows and stops at the exit. Both kinds of portal must give the same result.
    const struct {
        const char* level;
        const char* result;
    } cases[] = {
        {"portal: 0,1 > 2,2;        b _ _ _ g / y _ _ _ g / _ _ r / _ _ r",
         ". _ _ _ g / . _ _ _ g / _ _ b / _ _ y"},
        {"portal hidden: 0,1 > 2,2; b _ _ _ g / y _ _ _ g / _ _ r / _ _ r",
         ". _ _ _ g / . _ _ _ g / _ _ b / _ _ y"},
        // Upwards, and to an exit in the entrance's own row.
        {"portal: 0,4 > 2,2;        g g / _ / _ _ r / b _ r / y", "g g / _ / _ _ b / . _ y / ."},
        {"portal hidden: 0,4 > 2,2; g g / _ / _ _ r / b _ r / y", "g g / _ / _ _ b / . _ y / ."},
        {"portal hidden: 0,2 > 2,2; _ _ _ g g / b / y _ r / _ _ r", "_ _ _ g g / . / . _ b / _ _ y"},
    };
    for (const auto& [layout, result] : cases) {
        SCOPED_TRACE(layout);
        start(std::string("refill: none; ") + layout);
        play(2, 2);
        EXPECT_EQ(pieces(), result);
        // Opacity and size must be back to normal once the piece is through.
        EXPECT_EQ(at(2, 2)->getOpacity(), 255);
        EXPECT_EQ(at(2, 2)->getScale(), 1);
    }
}

TEST_F(GravityTest, TheCellBelowAnEntranceIsNotFilledFromAbove) {
    // The exit at the top of column 2 is taken, so the b has to wait at the entrance. It must not
    // drop into the gap below it instead.
    start("refill: none; portal: 0,0 > 2,0; b _ g / r _ g / r");
    play(0, 1);
    EXPECT_EQ(pieces(), "b _ g / . _ g / .");
}

TEST_F(GravityTest, TheBoardComesToRestWhenTwoExitsShareAnEntranceBelowAnother) {
    start("refill: none; portal: 0,0 > 5,0; portal: 0,1 > 2,1; portal: 0,1 > 3,1; b _ _ _ _ g g / y _ r r");
    play(2, 1);
    // The y goes to the exit in column 3, and the other exit stays empty. The b cannot use its own
    // portal, as column 5 is full, nor fall past the entrance, so nothing is left to move.
    EXPECT_EQ(pieces(), "b _ _ _ _ g g / . _ y .");
}

TEST_F(GravityTest, TheBoardIsNotAtRestWhileTheEntranceOfAnInstantPortalHasYetToFill) {
    // Halfway, with the yellow piece through and the upper blue one still in place, there is no move.
    start("refill: none; portal hidden: 0,1 > 3,1; b / y b _ r r");
    play(3, 1);
    // The y has gone through and the upper b has moved down beside the other one, which gives the
    // board a pair to play.
    EXPECT_EQ(pieces(), ". / b b _ y .");
    EXPECT_TRUE(canInput());
}

TEST_F(GravityTest, APieceLandsAboveASpawnCellInsteadOfWaitingForIt) {
    start("rule: o; refill 0,3: ?; b g / r g / r / r");
    play(0, 1);
    // The cell in row 3 makes its own o, so the b falls only to row 2.
    EXPECT_EQ(pieces(), ". g / . g / b / o");
}

TEST_F(GravityTest, ALargeAnimalStaysWhileAnyOfItsCellsIsLocked) {
    start("refill: none; AA + g / + + g / . . b; tiles:; . l .");
    EXPECT_EQ(pieces(), "AA + g / + + g / . . b");
    // The hit takes the lock and leaves the animal whole. With both columns free it falls one row.
    blast(1, 0);
    EXPECT_EQ(pieces(), ". . g / AA + g / + + b");
}

TEST_F(GravityTest, ADropLevelFillsItselfFromAbove) {
    // The ? cells start empty and fill up by falling, while the b that the level places stays at
    // the bottom.
    start("flags: drop; rule: o; ? ? / ? ? / b ?");
    settle();
    EXPECT_EQ(pieces(), "o o / o o / b o");
}

}  // namespace
