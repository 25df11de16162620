/*
 * Checks the layer that shows the board: dealing the random cells, placing and finding pieces,
 * bringing them in and dissolving the board. open() leaves a level in its first state, which suits
 * tests of the deal and the entrance, while start() also skips the intro for tests that play on.
 * Because open() does not wait for rest, a board without a move can be examined before it is
 * reshuffled.
 */
#include <gmock/gmock.h>

#include <set>

#include "Classes/UI/GameTools/CtlToolsEfx.h"
#include "Classes/UI/GameTools/IG_GameTools.h"
#include "Classes/UI/board/IG_TileMap.h"
#include "Classes/UI/level/LyGame.h"
#include "Classes/board/CtlGameGuide.h"
#include "Classes/pieces/Figure.h"
#include "tests/Classes/board/BoardTest.h"

namespace {

class BoardLayerTest : public BoardTest {
protected:
    /// Opens the level, and leaves it before its first reshuffle.
    void open(const std::string& text) { level.open(content::parseLevel(text)); }
    // This needs a level that is open, as it goes through the running LyGame.
    static IG_TileMap& layer() { return *LyGame::getRunning()->getTilemap(); }

    /// Steps until the node begins to show, and returns the seconds that have passed.
    float waitUntilShown(const engine::Node* node) {
        // The wait is limited to 600 frames. A node that stays hidden gives the full time, which
        // then fails the comparison in the test.
        int frames = 0;
        for (; node->getOpacity() == 0 && frames < 600; frames++)
            stage.step();
        return static_cast<float>(frames) * SteppedEngine::frameSeconds;
    }
};

// ---- The first deal

TEST_F(BoardLayerTest, TheRandomCellsAreDealtAgainUntilThereIsAMove) {
    // Only r in the middle makes a pair; with b the board would be "g b r" and has to be dealt
    // again. If both colours are equally likely, eight first deals that all happen to be right
    // have a chance of 1 in 256.
    for (int attempt = 0; attempt < 8; attempt++) {
        open("rule: r, b; g ? r");
        EXPECT_EQ(pieces(), "g r r");
    }
}

TEST_F(BoardLayerTest, ALevelThatNoDealGivesAMoveOpensWithItsLastDeal) {
    // In the first level the random cell can only become b, and the second has no random cell at
    // all, so a search without a limit would not end.
    for (const char* const text : {"rule: b; r ? y", "r b y"}) {
        open(text);
        EXPECT_EQ(pieces(), "r b y");
        EXPECT_EQ(level.findFault(), "");
    }
}

TEST_F(BoardLayerTest, PiecesOfDealsThatWereThrownAwayLeaveNoTrace) {
    for (const std::string token : {"Tr", "SHELL", "CANDLE", "Wr"}) {
        SCOPED_TRACE(token);
        open("rule: " + token + "; b ? y");
        EXPECT_EQ(pieces(), "b " + token + " y");
        // The count covers the pieces that exist, on the board or not, so 3 shows that the pieces
        // of earlier deals are gone.
        EXPECT_EQ(GameCandy::_count, 3);
        // This gives every piece that a controller knows its turn.
        passMove();
        EXPECT_EQ(moves(), 20);
    }
}

TEST_F(BoardLayerTest, ADropLevelStartsWithItsFixedPiecesOnly) {
    // The random cells stay empty and are not dealt, and without a refill nothing falls into them.
    open("flags: drop; refill: none; ? ? / r r");
    EXPECT_EQ(pieces(), ". . / r r");
}

// ---- Placing and finding pieces

TEST_F(BoardLayerTest, RarerPiecesGetALayerForEachTexture) {
    open("S TREE SHROOM HIVEr C r r");
    const auto layerAt = [](int column) { return at(column, 0)->getParent(); };
    EXPECT_EQ(layerAt(0)->getLocalZOrder(), 196);
    EXPECT_EQ(layerAt(1)->getLocalZOrder(), 10) << "the snow's layer counts";
    EXPECT_EQ(layerAt(2), layerAt(1));
    EXPECT_EQ(layerAt(3)->getLocalZOrder(), 11);
    EXPECT_EQ(layerAt(4), layer().getLyCandyNormal());
    // The layer must not shift the piece: its position on the screen is still that of its cell.
    EXPECT_EQ(layerAt(3)->convertToWorldSpace(at(3, 0)->getPosition()), level.getWorldPoint({3, 0}));
}

TEST_F(BoardLayerTest, OnABorderATapTakesTheLowerRowAndABoosterTheUpper) {
    open("r r / g g");
    // Halfway between the centres of two diagonal cells lies the point where all four cells meet.
    // Both functions choose column 0 there and differ only in the row.
    const engine::Vec2 corner = (map().getGridPosition({0, 0}) + map().getGridPosition({1, 1})) / 2;
    EXPECT_EQ(layer().findCell(corner), board::cellAt(0, 1));
    EXPECT_EQ(layer().getCandyPos(corner), board::cellAt(0, 0));
}

TEST_F(BoardLayerTest, TwoRandomPiecesDifferAreFreeAndNeedAThird) {
    // The lock rules out column 0 and D is not a normal piece, so columns 1 to 3 are left. If the
    // draws are even, a given piece is missing from one pair with a chance of 1 in 3, and twenty
    // draws practically always show all three.
    open("r r b b D; tiles: l");
    std::set<GameCandy*> seen;
    for (int draw = 0; draw < 20; draw++) {
        const std::vector<GameCandy*> pair = layer().randomFindTwoCandy({CANDY_TYPE_NORMAL});
        ASSERT_EQ(pair.size(), 2u);
        EXPECT_NE(pair[0], pair[1]);
        seen.insert(pair.begin(), pair.end());
    }
    EXPECT_THAT(seen, testing::UnorderedElementsAre(at(1, 0), at(2, 0), at(3, 0)));

    // This leaves two pieces that could be drawn, which is one too few, so the result is empty and
    // not a pair.
    map().setState({1, 0}, GRID_STATE_BUSY);
    EXPECT_THAT(layer().randomFindTwoCandy({CANDY_TYPE_NORMAL}), testing::IsEmpty());
}

// ---- Entering and quitting

TEST_F(BoardLayerTest, PiecesEnterInAWaveFromTheTopLeftAndTheSpringsFollow) {
    open("exits: 4,3; r r / _ / _ / _ _ _ _ b");
    EXPECT_GT(waitUntilShown(at(0, 0)), 0.5f) << "the goal tip comes first";
    const Figure* const spring = layer().getDropRoadArray()[4].get();
    ASSERT_TRUE(spring);
    EXPECT_EQ(spring->getOpacity(), 0);
    // The delay grows with the straight distance from the top left cell. For (4, 3) that is the
    // root of 16 + 9, or 5, where counting columns and rows would give 7.
    EXPECT_NEAR(waitUntilShown(at(4, 3)), 5 * 0.065f, 0.03f);
    wait(0.6f);
    EXPECT_EQ(spring->getOpacity(), 255);
    // The spring belongs to the column of the exit and sits one cell below it. Column 0 has no
    // exit and so no spring.
    EXPECT_EQ(spring->getPosition(), map().getGridPosition({4, 4}));
    EXPECT_FALSE(layer().getDropRoadArray()[0]);
}

TEST_F(BoardLayerTest, TheEndOfAGuideThatIsNotTheLevelsBringsInTheBooster) {
    start("r r");
    // The booster is handed over after the intro, so that only the end of the guide can put it on
    // the bar.
    CtlToolsEfx::getInstance()->setGameOutToolData({0, 1, 1, 1});
    CtlGameGuide::getInstance()->exit();
    wait(1.6f);
    stage.tap(game::ig_GameTools->getWorldPosition("outToolBtn"));
    EXPECT_EQ(layer().getState(), IG_TileMap::State::AimingBooster);
}

TEST_F(BoardLayerTest, TheBoardDissolvesOnlyIfTheCellOfTheLastTapHasAPiece) {
    for (const bool refilled : {true, false}) {
        start(std::string(refilled ? "" : "refill: none; ") + "g g r r");
        // This makes (3, 0) the cell of the last tap. With a refill it holds a piece again and the
        // board is hidden after 1.1 seconds; without one it is empty and the board stays visible.
        play(3, 0);
        layer().doQuitAction();
        wait(0.9f);
        EXPECT_TRUE(layer().isVisible());
        EXPECT_EQ(layer().getLyEdge()->getOpacity(), 0);
        wait(0.2f);
        EXPECT_EQ(layer().isVisible(), !refilled);
    }
}

}  // namespace
