// What all pieces share: how they are made, what a hit scores, and which neighbours a clear hits.

#include "Classes/DarvCore/QCoreSpine.h"
#include "Classes/UI/board/IG_TileMap.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/pieces/GameCandyFactory.h"
#include "tests/Classes/board/PieceTest.h"
#include "tests/tools/FindNodes.h"

namespace {

using PieceRulesTest = PieceTest;

TEST_F(PieceRulesTest, AllCellsOfALargePieceHoldOnePieceThatStandsOnTheBottomLeft) {
    startStill("AAA + + AA + / + + + + + / + + +");
    // The large piece covers columns 0 to 2 and rows 0 to 2, the smaller one columns 3 to 4 and
    // rows 0 to 1. Each is reached through any of its cells but reports the bottom left as its
    // position. Only that cell is in the normal state, and the others count as parts.
    EXPECT_EQ(at(2, 0), at(0, 2));
    EXPECT_EQ(at(2, 0)->getLogicPos(), board::cellAt(0, 2));
    EXPECT_EQ(at(2, 0)->getData(), 6);
    EXPECT_EQ(at(4, 0), at(3, 1));
    EXPECT_EQ(at(4, 0)->getLogicPos(), board::cellAt(3, 1));
    EXPECT_EQ(at(4, 0)->getType(), CANDY_TYPE_FILBERT_BIG);
    EXPECT_EQ(stateAt(3, 1), GRID_STATE_NORMAL);
    EXPECT_EQ(stateAt(4, 1), GRID_STATE_PART);
    EXPECT_TRUE(CtlLevelData::getInstance()->isDropBigLevel());
}

TEST_F(PieceRulesTest, ALargePieceThatLacksAPartIsLeftOut) {
    const struct {
        const char* layout;
        int side;
    } blocks[] = {{"AA + / + +", 2}, {"AAA + + / + + + / + + +", 3}};
    for (const auto& [layout, side] : blocks) {
        // The first part creates the piece, and the bottom left one puts it in the scene.
        for (const Cell& lost :
             {board::cellAt(0, 0), board::cellAt(0, side - 1), board::cellAt(side - 1, 1)}) {
            s_level_cfg record = content::parseLevel(std::string("rule: o; ") + layout + spareRows);
            // Empties one cell of the complete block, so the remaining parts no longer form a
            // square.
            record.pieces[board::indexOf(lost)] = {};
            level.open(record);
            level.skipIntro();
            settle();
            // Plain pieces fill the whole block, and two more come from the spare rows: 4 + 2 = 6
            // or 9 + 2 = 11. The total count of pieces must agree, which shows that a large piece
            // begun by its first part has been destroyed again.
            EXPECT_EQ(count(CANDY_TYPE_NORMAL), side * side + 2) << pieces();
            EXPECT_EQ(GameCandy::_count, side * side + 2);
        }
    }
}

TEST_F(PieceRulesTest, ASkeletonThatIsUsedAgainLooksNew) {
    startStill("=");
    QCoreSpine* const skeleton = findNode<QCoreSpine>(at(0, 0));
    // These values imitate what an animation may leave on a skeleton. Removing the piece hands the
    // skeleton back for reuse.
    skeleton->setOpacity(0);
    skeleton->setRotation(90);
    skeleton->setPosition(5, 5);
    at(0, 0)->removeFromParent();
    game::_IG_TileMap->createCandy(board::cellAt(0, 0), CANDY_TYPE_HOR, CANDY_COLOR_NONE, 0);
    // The same address proves that the skeleton was reused. Otherwise the checks below would pass
    // for any new one.
    ASSERT_EQ(findNode<QCoreSpine>(at(0, 0)), skeleton);
    EXPECT_EQ(skeleton->getOpacity(), 255);
    EXPECT_EQ(skeleton->getRotation(), 0);
    EXPECT_EQ(skeleton->getPosition(), engine::Vec2());
}

TEST_F(PieceRulesTest, OnlySomeTypesKeepTheirColourAndAnUnknownCodeGivesAPlainPiece) {
    startStill("b");
    // Every piece is asked for in blue, so a result without colour shows that its type drops it.
    const auto make = [](int code, int data = 0) {
        return GameCandyFactory::creatCandy({0, 0}, static_cast<CANDY_TYPE>(code), CANDY_COLOR_BLUE, data,
                                            CANDY_FAKE_COPY, false);
    };
    EXPECT_EQ(make(CANDY_TYPE_BOMB)->getColor(), CANDY_COLOR_NONE);
    EXPECT_EQ(make(CANDY_TYPE_RAINBOW)->getColor(), CANDY_COLOR_BLUE);
    EXPECT_EQ(make(CANDY_TYPE_NORMAL)->getPicName(true), "candy_1_3_1.png");
    // The factory returns null for a large piece whose data it does not accept, so callers have to
    // check the result.
    EXPECT_EQ(make(CANDY_TYPE_SUPER_BIG, 9), nullptr);
    EXPECT_EQ(make(CANDY_TYPE_FILBERT_BIG), nullptr);

    // The unknown code is kept as the type, but the piece merges like a plain one and counts for
    // no goal. The log names the picture that was looked for and not found.
    const GameCandy* const unknown = make(70);
    EXPECT_EQ(unknown->getType(), 70);
    EXPECT_TRUE(unknown->canMergeBase());
    EXPECT_EQ(unknown->getGoalKind(), WIN_CANDY_NONE);
    EXPECT_THAT(log.take(), testing::HasSubstr("candy_70_3_1.png"));
}

TEST_F(PieceRulesTest, AHitScoresByTypeWithThePaperOfAPieceThatPassesItOnAndNothingUnderALock) {
    start("refill: none; = = = @r Tr D A MAKER / _ / p p; tiles:; . p l . p p");
    // The first three columns hold the same piece: 350 alone, 350 + 100 = 450 on paper, and 0
    // under a lock, which takes the hit itself.
    const int scores[] = {350, 450, 0, 1000, 150, 100, 1000, 0};
    for (int column = 0; column < std::ssize(scores); column++)
        EXPECT_EQ(at(column, 0)->getBeatScore(), scores[column]) << column;
}

TEST_F(PieceRulesTest, WhatFallsCanBeMovedUnlessItIsLockedOrTheGiant) {
    start("refill: none; r D C r AAA + + / _ _ _ _ + + + / _ _ _ _ + + + / p p; tiles:; . . . l");
    // Five hits bring the giant to the state in which it can fall. Only then does the check show
    // that it cannot be moved by touch even so.
    for (int hits = 0; hits < 5; hits++)
        blast(4, 2);
    ASSERT_TRUE(at(4, 2)->canDropBase());
    const std::pair<int, bool> cases[] = {{0, true}, {1, true}, {2, false}, {3, false}, {4, false}};
    // The giant in column 4 is looked up in row 2, the bottom left cell where it stands.
    for (const auto& [column, movable] : cases)
        EXPECT_EQ(map().getCtlGrid(board::cellAt(column, column == 4 ? 2 : 0))->canTouchMove(), movable)
            << column;
}

TEST_F(PieceRulesTest, AClearHitsItsNeighboursByTheirTypeAndColour) {
    // The red pair lies in the middle, so each end is a neighbour of the clear. Pieces without a
    // colour or with the red one react, those of another colour stay, and so do special pieces
    // such as the one beside Tb. Layers go one at a time: C3 becomes C2.
    const struct {
        const char* before;
        const char* after;
    } cases[] = {
        {"C r r Cr", ". . . ."},  {"Cb r r Cs", "Cb . . Cs"},         {"D r r Wr", ". . . ."},
        {"Wb r r A", "Wr . . A"}, {"BAGb r r BAGr", "BAGb . . BAG1"}, {"H r r C3", "H2 . . C2"},
        {"* r r Tb", "* . . Tb"},
    };
    for (const auto& [before, after] : cases) {
        startStill(std::string("rule: r, b; ") + before);
        play(1, 0);
        EXPECT_EQ(still(), after) << before;
    }
}

TEST_F(PieceRulesTest, AClearBesideALockedLargePieceHitsTheLockOfThatCellOnly) {
    // The clear touches only the upper left cell of the large piece. A lock on the lower left cell
    // stays, and one on the touched cell is removed. In both cases the goal stays at 4, because a
    // lock anywhere on the piece keeps it from being hit.
    const std::pair<const char*, const char*> cases[] = {
        {". . . . / . . l .", ". . . . / _ _ l . / ."},
        {". . l .", ". . . . / _ _ . . / ."},
    };
    for (const auto& [before, after] : cases) {
        start(std::string("refill: none; goals: 4 ghost; r r STAGE + / _ _ + + / =; tiles:; ") + before);
        play(0, 0);
        EXPECT_EQ(tiles(), after);
        EXPECT_EQ(remaining(WIN_CANDY_PIGGY), 4) << before;
    }
}

TEST_F(PieceRulesTest, TheTermsOfAHitHoldForThatHitOnly) {
    startStill("C3");
    // The delay of one second is set once, so the first hit still keeps the cell busy after half a
    // second. The second hit must use the usual delay and has finished by then. The crate has
    // three layers, so it survives both.
    at(0, 0)->setCandyDeadAnimDelay(1);
    for (const GRID_STATE state : {GRID_STATE_BUSY, GRID_STATE_NORMAL}) {
        hit(0, 0);
        wait(0.5f);
        EXPECT_EQ(stateAt(0, 0), state);
        settle();
    }
}

TEST_F(PieceRulesTest, AHitThatALockTakesLeavesNoTermsOnThePiece) {
    start("refill: none; r D / _ / p p; tiles:; l");
    // Asks the next hit to reach the neighbours too. The lock takes that hit, and the request must
    // lapse with it. If it lasted, the second effect would also clear the piece in column 1.
    at(0, 0)->setBeatNaber(true);
    blast(0, 0);
    blast(0, 0);
    EXPECT_EQ(pieces(), ". D / _ / p p");
}

TEST_F(PieceRulesTest, TheGlowOfConnectedSpecialPiecesEndsForAllOfThemTogether) {
    const auto glows = [] { return game::_IG_TileMap->getLyCandyConnect()->getChildren().size(); };
    startStill("= * @r b | |");
    EXPECT_EQ(glows(), 5);
    // The plain blue piece separates two groups of three and two. Ending the glow at one member
    // clears its whole group and leaves the 2 of the other: 5 - 3 = 2.
    at(0, 0)->removeConnectLayer();
    EXPECT_EQ(glows(), 2);
}

TEST_F(PieceRulesTest, AColourBombRestsInItsColourAfterItsEntry) {
    startStill("p p p / p p p / p p p");
    play(0, 2);
    wait(1);
    std::vector<std::string> shown;
    for (engine::Node* const child : at(0, 2)->getChildren()) {
        if (child->isVisible())
            shown.push_back(static_cast<QCoreSpine*>(child)->getState().getCurrent(0)->name);
    }
    EXPECT_THAT(shown, testing::ElementsAre("5_normal"));
}

TEST_F(PieceRulesTest, NoPieceOutlivesALevelThatIsLeftInTheMiddleOfItsHits) {
    // The three moments fall into different stages of the hits, from just after they begin to well
    // into their effects.
    for (const float seconds : {0.05f, 0.3f, 0.7f}) {
        start(
            "goals: 9 doughnut, 9 mushroom, 2 bag, 2 windmill; "
            "= Tr H1 BAG1 MAKER2 TREE Wr AA + / b y b y b y C + + / g o g o g o g o g");
        blast(5, 0);
        tap(0, 0);
        wait(seconds);
        stage.scene()->removeAllChildren();
        // Gives delayed actions time to run after the scene has gone. Any that still held a piece
        // or made a new one would keep the count above 0.
        wait(2);
        EXPECT_EQ(GameCandy::_count, 0);
    }
}

}  // namespace
