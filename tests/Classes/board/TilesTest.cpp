/*
 * Boards are written as text, with a second grid for the tiles that cover or underlie the pieces;
 * a test hits cells with a played move or a direct blast and compares both grids afterwards. Cells
 * are named by column, then row, counted from the top left. Goal, paper and slot counts come from
 * shared controllers, so they describe the level that was started last. A test that beats the map
 * directly must settle the board before it reads the grids.
 */
#include <algorithm>
#include <cstdlib>

#include "Classes/UI/board/IG_TileMap.h"
#include "Classes/board/CtlGameLose.h"
#include "Classes/board/tiles/CtlTileObjCurtain.h"
#include "Classes/board/tiles/CtlTileObjPuzzle.h"
#include "Classes/board/tiles/CtlTilePaper.h"
#include "Classes/board/tiles/GameTile.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/pieces/Figure.h"
#include "tests/Classes/board/BoardTest.h"
#include "tests/tools/FindNodes.h"

namespace {

using board::cellAt;

class TilesTest : public BoardTest {
protected:
    void startRecord(const s_level_cfg& record) {
        level.open(record);
        level.skipIntro();
    }
    static GameTile& tile(int column, int row) { return *map().getTile(cellAt(column, row)); }
    static int papers() { return CtlTilePaper::getInstance()->getCurPaperNum(); }
    static int emptySlots() { return CtlTileObjPuzzle::getInstance()->getPuzzleNum(); }
    static bool isLost() { return CtlGameLose::getInstance()->isPopGameLose(); }
};

// ---- Paper

TEST_F(TilesTest, PaperComesOffUnderClearedPiecesAndNotBesideThem) {
    start("refill: none; goals: 3 paper; r r b / g g y; tiles:; p . p / p . .");
    // The red pair leaves (0, 0) and (1, 0). Only one of the three papers lies under it, so the
    // goal drops from 3 to 2, although (0, 1) is a direct neighbour.
    play(0, 0);
    EXPECT_EQ(tiles(), ". . p / p . .");
    EXPECT_EQ(remaining(WIN_CANDY_PAPER), 2);
    EXPECT_EQ(papers(), 2);
}

TEST_F(TilesTest, AnEffectTakesThePaperOfAnEmptyCell) {
    // The piece in the corner clears its whole row. The goal needs both papers, so the one at (1,
    // 0), where no piece lies, must count too.
    start("refill: none; goals: 2 paper; = . b / g g y; tiles:; p p . / . . .");
    play(0, 0);
    EXPECT_EQ(tiles(), ". . . / . . .");
    EXPECT_TRUE(isWon());
}

TEST_F(TilesTest, PaperThatIsLaidDuringPlayRaisesTheGoalOnlyWhenAskedTo) {
    start("refill: none; goals: 5 paper; r r / g g");
    tile(0, 0).addPaper(false);
    EXPECT_EQ(remaining(WIN_CANDY_PAPER), 5);
    tile(1, 0).addPaperAndUpdateGoalNum();
    EXPECT_EQ(remaining(WIN_CANDY_PAPER), 6);
    EXPECT_EQ(papers(), 2);

    play(0, 0);
    EXPECT_EQ(remaining(WIN_CANDY_PAPER), 4);
    EXPECT_EQ(papers(), 0);
}

// ---- Locks

TEST_F(TilesTest, ALockHoldsItsPieceUntilAClearBesideItBreaksIt) {
    // The locked red does not join the pair beside it, or it would vanish with them. Once free it
    // falls two rows to (0, 2), while the paper under the lock stays behind.
    start("refill: none; goals: 2 lock; r r r / . y b / . g g; tiles:; lp . . / . . . / . . .");
    EXPECT_EQ(pieces(), "r r r / . y b / . g g");
    EXPECT_LT(at(0, 0)->getScaleX(), 1);

    tap(1, 0);
    EXPECT_FALSE(tile(0, 0).isLock());
    EXPECT_EQ(stateAt(0, 0), GRID_STATE_BUSY);
    settle();
    EXPECT_EQ(pieces(), ". . . / . y b / r g g");
    EXPECT_EQ(tiles(), "p . . / . . . / . . .");
    EXPECT_EQ(remaining(WIN_CANDY_LOCK), 1);
    wait(1);
    EXPECT_TRUE(game::_IG_TileMap->getLyCandyLock()->getChildren().empty());
}

TEST_F(TilesTest, EachLockOnALargePieceShowsAndThePieceKeepsItsSize) {
    start("refill: none; STAGE + _ = / + +; tiles:; . l / l .");
    // The locks lie on two corners of the same 2x2 piece, and each needs a figure of its own. A
    // small locked piece is drawn narrower, this one is not.
    const std::vector<Figure*> figures = findNodes<Figure>(game::_IG_TileMap->getLyCandyLock());
    EXPECT_EQ(std::count_if(figures.begin(), figures.end(), [](const Figure* f) { return f->isVisible(); }),
              2);
    EXPECT_EQ(at(0, 1)->getScale(), 1);
}

TEST_F(TilesTest, AnEffectBreaksLocksOverAnythingAndSparesWhatIsUnderThem) {
    start("refill: none; y y b LL + / = r . + + / g g b y b; tiles:; . . . . . / . l l l l / . . . . .");
    // The row effect opens four locks: over the red, over an empty cell and over two parts of the
    // large piece. Both pieces survive the hit, and a blue then drops into the empty cell (2, 1).
    play(0, 1);
    EXPECT_EQ(pieces(), ". y . LL + / y r b + + / g g b y b");
    EXPECT_EQ(tiles(), ". . . . . / . . . . . / . . . . .");
    EXPECT_EQ(at(1, 1)->getScaleX(), 1);
}

TEST_F(TilesTest, ALockThatBreaksUnderAFiringPieceLeavesTheCellToTheEffect) {
    // Counts the frames for which the firing cell stays busy, on a fresh board each time. The
    // limit of 600 ends the count if the cell never comes free.
    const auto framesHeld = [this](const std::string& cover) {
        start("refill: none; _ _ _ _ _ _ _ _ y / b r b r b r b r = / g g; tiles:; . / . . . . . . . . " +
              cover);
        at(8, 1)->beat(false, false);
        int frames = 0;
        for (; stateAt(8, 1) == GRID_STATE_BUSY && frames < 600; frames++)
            stage.step();
        settle();
        EXPECT_FALSE(tile(8, 1).isLock());
        return frames;
    };
    EXPECT_EQ(framesHeld("l"), framesHeld("."));
}

TEST_F(TilesTest, AColourBombClearsLockedPiecesButNotHiddenOnes) {
    // All three reds on the right match the bomb. The one under lock and paper goes with both
    // covers, while those behind the curtain and the slot stay.
    start("refill: none; @r b r r r / g g y b y; tiles:; . . lp c z / . . . . .");
    play(0, 0);
    EXPECT_EQ(pieces(), ". b . r r / g g y b y");
    EXPECT_EQ(tiles(), ". . . c z / . . . . .");
}

// ---- Curtains

TEST_F(TilesTest, AHitOnAnyPartOfACurtainOpensItsLowestCell) {
    // The three cells form one curtain. Hits at its bottom and its top both shorten it from below,
    // and the goal falls from 2 to 1 only when the top cell opens.
    start("refill: none; goals: 2 curtain; r g / b g / y r; tiles:; c . / c . / c .");
    blast(0, 2);
    EXPECT_EQ(tiles(), "c . / c . / . .");
    EXPECT_FALSE(tile(0, 2).isLock());
    blast(0, 0);
    EXPECT_EQ(tiles(), "c . / . . / . .");
    EXPECT_EQ(remaining(WIN_CANDY_CURTAIN), 2);
    blast(0, 0);
    EXPECT_FALSE(tile(0, 0).isLock());
    EXPECT_EQ(remaining(WIN_CANDY_CURTAIN), 1);
    EXPECT_EQ(pieces(), "r g / b g / y r");
}

TEST_F(TilesTest, ACurtainStaysWhileAnEffectHoldsItsLowestCell) {
    start("refill: none; r g / b g / y r; tiles:; c . / c . / c .");
    // The hit arrives while the lowest cell is busy. It is dropped, not saved up, so releasing the
    // cell opens nothing.
    map().setState(cellAt(0, 2), GRID_STATE_BUSY);
    map().beat(cellAt(0, 0), false, true);
    map().release(cellAt(0, 2));
    settle();
    EXPECT_EQ(tiles(), "c . / c . / c .");
}

TEST_F(TilesTest, ACurtainRollsUpOnlyWhenNothingElseCoversItsLowestCell) {
    for (const char* const cover : {"p", "l"}) {
        SCOPED_TRACE(cover);
        start(std::string("refill: none; r g / b g / y r; tiles:; c . / ") + cover + "c .");
        blast(0, 0);
        EXPECT_EQ(tiles(), "c . / c . / . .");
        blast(0, 0);
        EXPECT_EQ(tiles(), "c . / . . / . .");
        EXPECT_FALSE(tile(0, 1).isLock());
    }
}

TEST_F(TilesTest, ACurtainTakesOneHitAtATimeAndStackedOnesEachTakeTheirOwn) {
    // The capital starts a new curtain, so rows 0-1 and rows 2-3 hang separately. Clearing the
    // four greens touches all four rows, yet each curtain loses just one cell.
    start("refill: none; r g y / b g y / y g b / r g r; tiles:; c . . / c . . / C . . / c . .");
    play(1, 0);
    EXPECT_EQ(tiles(), "c . . / . . . / c . . / . . .");
}

TEST_F(TilesTest, EmptyCellsUnderACurtainFillOnceItIsGone) {
    start("refill: none; r g / b g / . y / . r; tiles:; . . / . . / c . / c .");
    // This opens (0, 3), but (0, 2) is still covered and holds back the red and the blue above it.
    // They fall two rows once it opens too.
    blast(0, 3);
    EXPECT_EQ(pieces(), "r g / b g / . y / . r");
    EXPECT_EQ(stateAt(0, 2), GRID_STATE_COVERED);
    blast(0, 2);
    EXPECT_EQ(pieces(), ". g / . g / r y / b r");
}

TEST_F(TilesTest, HiddenPiecesAreShownAgainAsTheCurtainOpens) {
    start("refill: none; r g / b g / y r; tiles:; c . / c . / c .");
    CtlTileObjCurtain::getInstance()->hideCandy();
    blast(0, 1);
    EXPECT_FALSE(at(0, 1)->isVisible());
    EXPECT_TRUE(at(0, 2)->isVisible());
}

TEST_F(TilesTest, ACurtainPartWithoutATopIgnoresHits) {
    s_level_cfg record = content::parseLevel("refill: none; r b g / y r g; tiles:; c . . / c . .");
    // Only the curtain bit is set, without TILE_CURTAIN_TOP, and no curtain lies above in this
    // column, so the part belongs to nothing that could roll up.
    record.tiles[board::indexOf(cellAt(1, 1))] |= TILE_CURTAIN;
    startRecord(record);
    blast(1, 1);
    EXPECT_EQ(tiles(), "c . . / c c .");
}

// ---- Puzzles

TEST_F(TilesTest, PuzzlePiecesFillTheSmallestGroupFirstAndAFullGroupCountsOnce) {
    // There are five slots, in a group of three and a group of two. A blast on a slot fills
    // nothing; the first two puzzle pieces go to the group of two, which then counts as one goal.
    start("refill: none; goals: 3 puzzle; Z Z Z Z Z Z g / r b y _ b r g; tiles:; . / z z z . z z");
    blast(4, 1);
    blast(0, 0);
    EXPECT_EQ(emptySlots(), 4);
    EXPECT_FALSE(at(4, 1)->isVisible());
    blast(1, 0);
    EXPECT_EQ(tiles(), ". . . . . . . / z z z _ . . .");
    EXPECT_EQ(remaining(WIN_CANDY_PUZZLE), 2);

    // The last of these finds no slot.
    for (int column = 2; column < 6; column++)
        map().beat(cellAt(column, 0), false, false);
    settle();
    EXPECT_EQ(tiles(), ". . . . . . . / . . . _ . . .");
    EXPECT_EQ(pieces(), ". . . . . . g / r b y _ b r g");
    EXPECT_EQ(remaining(WIN_CANDY_PUZZLE), 1);
}

TEST_F(TilesTest, ASlotBehindPaperStaysLockedAlthoughItsGroupCounts) {
    start("refill: none; goals: 2 puzzle; Z r g / Z b g; tiles:; . pz . / . z .");
    blast(0, 0);
    blast(0, 1);
    // Both slots are filled, so the group counts and the goal drops to 1. The paper keeps its slot
    // in place, and only the one at (1, 1) disappears.
    EXPECT_EQ(tiles(), ". pz . / . . .");
    EXPECT_EQ(remaining(WIN_CANDY_PUZZLE), 1);
}

TEST_F(TilesTest, ASlotDoesNotHideALargePieceThatReachesOutFromUnderIt) {
    start("refill: none; LL + g / + + g; tiles:; z");
    EXPECT_TRUE(at(1, 1)->isVisible());
}

TEST_F(TilesTest, TheLastMoveWinsWithAGoalThatCountsLate) {
    // The only move is used up before such a goal counts, for instance while a puzzle piece is
    // still on its way to the slot. No loss may be declared in that time.
    for (const char* const text :
         {"goals: 1 puzzle; r r Z b; tiles:; . . . z", "goals: 1 curtain; b = r; tiles:; . . c",
          "goals: 1 puzzle; Z = LL + / _ _ + +; tiles:; . . z",
          "goals: 1 curtain; b = LL + / _ _ + +; tiles:; . . c",
          "goals: 1 soap; SOAP =", "goals: 1 bee; @r @r / _ / _ / _ / _ / _ / _ / _ / _ / HIVEr",
          "goals: 1 animal2; exits: 0,1; A2 * _ b / CAGE y _ g"}) {
        SCOPED_TRACE(text);
        start(std::string("refill: none; moves: 1; ") + text);
        play(1, 0);
        // The cage rests for a moment before it goes, and lets the animal above it fall.
        wait(1);
        EXPECT_TRUE(isWon());
        EXPECT_FALSE(isLost());
    }
}

// ---- Anything together

TEST_F(TilesTest, ALevelCanBeLeftWhileItsTilesAreBusy) {
    start("refill: none; = Z r b y g / g g r b y g; tiles:; . . l p c z");
    tap(0, 0);
    // After 0.3 s the row effect is still at work. Nothing from it may reach the counters of the
    // next level, which has no slots and no papers.
    wait(0.3f);
    start("refill: none; Z g g");
    blast(0, 0);
    EXPECT_EQ(emptySlots() + papers(), 0);
}

TEST_F(TilesTest, TheBoardComesToRestWithAnyTileMap) {
    constexpr uint32_t bits[] = {TILE_PAPER,   TILE_PAPER_LAYER, TILE_LOCK,
                                 TILE_CURTAIN, TILE_CURTAIN_TOP, TILE_PUZZLE};
    for (unsigned seed = 1; seed <= 4; seed++) {
        SCOPED_TRACE(seed);
        std::srand(seed);
        s_level_cfg record = content::parseLevel(
            "goals: 99 lock; rule: 3 r, 3 b, 3 Z, =, |, *, @r; ? ? ? ? ? / ? . ? ? ? / ? ? ? . ? / ? ? ? LL3 "
            "+ / ? . ? + +");
        // Entries of 0 stay 0. The others get each of the six bits with a chance of one in six, so
        // covers meet in combinations that the tests above do not try.
        for (uint32_t& value : record.tiles) {
            for (const uint32_t bit : bits)
                value |= value != 0 && std::rand() % 6 == 0 ? bit : 0;
        }
        startRecord(record);
        for (int hit = 0; hit < 60; hit++) {
            const Cell cell = cellAt(OrvUtil::randomInt(0, 4), OrvUtil::randomInt(0, 4));
            if (canInput() && map().canBeat(cell))
                map().beat(cell, false, true);
            stage.step(5);
        }
        settle();
        // A covered cell must still have a tile that locks it; otherwise it would stay closed with
        // nothing left to open.
        for (const CtlGrid& grid : map().getGrids())
            EXPECT_TRUE(grid.getState() != GRID_STATE_COVERED || grid.isTileLock());
    }
}

}  // namespace
