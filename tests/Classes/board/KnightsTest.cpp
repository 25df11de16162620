// The small monsters, and how groups feed them.

#include "Classes/board/CtlGameLose.h"
#include "Classes/pieces/types/monsters/GameCandyMonster.h"
#include "tests/Classes/board/BoardTest.h"

namespace {

class KnightsTest : public BoardTest {
protected:
    /// Returns the lives of the knight in the cell, or 0 if he has gone.
    static int life(int column, int row) {
        // The cast gives null for an empty cell and for a piece of another kind, so both count as
        // 0 lives.
        const auto* const knight = dynamic_cast<MonsterCandy*>(at(column, row));
        return knight ? knight->getLife() : 0;
    }
    /// Hits the knight with so many effects, and returns his lives after each.
    std::vector<int> blastRepeatedly(int column, int row, int times) {
        std::vector<int> lives;
        for (int i = 0; i < times; i++) {
            blast(column, row);
            lives.push_back(life(column, row));
        }
        return lives;
    }
    /// Taps a group, and waits until its pieces have landed.
    void feed(int column, int row) {
        tap(column, row);
        wait(1.5f);
        settle();
    }
};

TEST_F(KnightsTest, TheFireKnightLosesFiveLivesToAnEffectAndBlowsUpHisNeighbors) {
    start("refill: none; goals: 2 knight; C C C C _ = / C K C C / C C C C");
    // He starts with 35 lives, so the seventh effect takes the last five: 35 - 7 * 5 = 0.
    EXPECT_EQ(blastRepeatedly(1, 1, 7), (std::vector{30, 25, 20, 15, 10, 5, 0}));
    // All eight crates around him go with him, while the fourth column is out of reach and stays.
    EXPECT_EQ(pieces(), ". . . C _ = / . . . C / . . . C");
    EXPECT_EQ(remaining(WIN_CANDY_MONSTER_1), 1);
}

TEST_F(KnightsTest, TheSecondKnightRestsForFourMovesAndClearsHisColumn) {
    start("refill: none; goals: 2 knight2; C C _ = / K2 C / C C / C C");
    // He starts with 25 lives. The fourth effect would leave 5, but the shield stops the loss at 8
    // and the rest begins.
    EXPECT_EQ(blastRepeatedly(0, 1, 4), (std::vector{20, 15, 10, 8}));
    // During the rest an effect takes nothing. Only after the fourth move do the lives fall again,
    // from 8 to 3 and then to 0.
    for (int move = 0; move < 4; move++) {
        EXPECT_EQ(blastRepeatedly(0, 1, 1), std::vector{8});
        passMove();
    }
    EXPECT_EQ(blastRepeatedly(0, 1, 2), (std::vector{3, 0}));
    EXPECT_EQ(pieces(), ". C _ = / . C / . C / . C");
    EXPECT_EQ(remaining(WIN_CANDY_MONSTER_2), 1);
}

TEST_F(KnightsTest, EveryMoveCountsForTheRestHoweverQuicklyTheyFollow) {
    start("refill: none; goals: 2 knight2; K2 _ b b _ g g _ y / _ _ _ _ _ _ = _ p / _ _ _ _ _ _ _ _ p");
    const auto* const knight = static_cast<GameCandyMonster*>(at(0, 0));
    blastRepeatedly(0, 0, 4);
    // The board moves until the last piece has landed.
    for (const auto& [column, row] : {std::pair(8, 1), {2, 0}, {5, 0}})
        tap(column, row);
    // The rest began at 4 steps. Two of the three quick moves are counted while the board still
    // moves, and the third once it has settled, which gives 2 and then 1.
    EXPECT_EQ(knight->getStepNum(), 2);
    settle();
    EXPECT_EQ(knight->getStepNum(), 1);
    play(6, 1);
    EXPECT_EQ(knight->getStepNum(), 0);
}

TEST_F(KnightsTest, ARestCanEndEarlyAndOnlyARestCan) {
    start("refill: none; goals: 2 knight2; K2 _ =");
    auto* const knight = static_cast<GameCandyMonster*>(at(0, 0));
    // Without a rest, setting the steps to 0 must change nothing: he stays fresh, and his shield
    // still stops the loss at 8 below.
    knight->setStepNum(0);
    EXPECT_EQ(knight->getMonsterStatus(), GameCandyMonster::fresh);
    EXPECT_EQ(blastRepeatedly(0, 0, 5), (std::vector{20, 15, 10, 8, 8}));
    EXPECT_EQ(knight->getStepNum(), 4);
    // The same call during a rest ends it at once, so the next effect takes 8 - 5 = 3.
    knight->setStepNum(0);
    EXPECT_EQ(knight->getMonsterStatus(), GameCandyMonster::wounded);
    EXPECT_EQ(blastRepeatedly(0, 0, 1), std::vector{3});
}

TEST_F(KnightsTest, AGroupFeedsEachKnightBesideItOnce) {
    // The red group has four pieces. The first knight touches two of them but loses 4 lives, not
    // 8: 35 - 4 = 31. The second loses 25 - 4 = 21. The one in column 5 touches none of them, and
    // the lock protects the one below.
    start("refill: none; goals: 1 knight, 9 red; K r r K2 _ K / r r y _ _ = / _ K; tiles:; . / . / . l");
    feed(1, 0);
    EXPECT_EQ(life(0, 0), 31);
    EXPECT_EQ(life(3, 0), 21);
    EXPECT_EQ(life(5, 0), 35);
    EXPECT_EQ(life(1, 2), 35) << "he was locked";
    EXPECT_EQ(remaining(WIN_CANDY_RED), 5);
}

TEST_F(KnightsTest, NothingIsFedWithoutAKnightAmongTheGoals) {
    start("refill: none; goals: 9 red; K r r _ =");
    feed(1, 0);
    EXPECT_EQ(life(0, 0), 35);
}

TEST_F(KnightsTest, FeedingStopsAtTheShieldAndStillMakesTheSpecialPiece) {
    start("refill: none; goals: 1 knight2; K2 r r r r r r _ =");
    // Three effects leave 25 - 15 = 10 lives. The group of six could take them down to 4, but the
    // shield holds them at 8, and the tapped cell still gets its special piece.
    blastRepeatedly(0, 0, 3);
    feed(3, 0);
    EXPECT_EQ(life(0, 0), 8);
    ASSERT_TRUE(at(3, 0));
    EXPECT_TRUE(at(3, 0)->isSpeCandy());
}

TEST_F(KnightsTest, TheLastMoveIsJudgedWhenItsPiecesHaveLanded) {
    for (const bool enough : {true, false}) {
        start("refill: none; moves: 1; goals: 1 knight; K r r r r " + std::string(enough ? "r" : "y") +
              " _ =");
        // Six effects leave 35 - 30 = 5 lives. Five red pieces are just enough to win with the
        // only move, while four leave him one life and the level is lost.
        blastRepeatedly(0, 0, 6);
        tap(1, 0);
        wait(1.5f);
        EXPECT_EQ(isWon(), enough);
        EXPECT_EQ(CtlGameLose::getInstance()->isPopGameLose(), !enough);
    }
}

}  // namespace
