/*
 * Plays small levels on a running board and reads the pieces back as text. The tests cover what
 * can be seen only in play: random pieces, refills, item limits and the moment when input opens.
 */
#include <gmock/gmock.h>

#include "Classes/UI/level/LyGame.h"
#include "Classes/UI/level/LyGameTip.h"
#include "Classes/board/level/CtlCandyNum.h"
#include "tests/Classes/board/BoardTest.h"
#include "tests/tools/FindNodes.h"

namespace {

class LevelInPlayTest : public BoardTest {};

TEST_F(LevelInPlayTest, DropsStopAtAnItemsLimit) {
    // Rule 0 wins 2047 times in 2048, so purple candies mean that the limit has stopped the
    // doughnuts. The first piece to fall in lands lowest.
    start("goals: 9 doughnut; limit D: 1; rule: D; rule 1: p; refill: 2047 ?, 1 ?1; r g / r g / r b");
    play(0, 0);
    EXPECT_EQ(pieces(), "p g / p g / D b");
}

TEST_F(LevelInPlayTest, ItemsOfDealsThatWereThrownAwayDoNotCount) {
    level.open(content::parseLevel("goals: 3 doughnut; limit D: 5; rule: D; ? ? r"));
    // The two doughnuts are those on the board; counting discarded deals would give more.
    EXPECT_EQ(CtlCandyNumDoughnut::getInstance()->getCandyCurNum(), 2);
    EXPECT_FALSE(CtlCandyNumDoughnut::getInstance()->isMaxCandyNum());
}

TEST_F(LevelInPlayTest, ALevelWithoutItsRulesStillFills) {
    s_level_cfg record = content::parseLevel("goals: 9 blue; r r ? / g g b");
    record.rules.clear();
    level.open(record);
    level.skipIntro();
    play(0, 0);
    // X0 is a piece with type, colour and data 0. A cell left empty would print as a dot.
    EXPECT_EQ(pieces(), "X0 X0 X0 / g g b");
}

TEST_F(LevelInPlayTest, ADropLevelFillsOnceItsBoardIsShown) {
    level.open(content::parseLevel("flags: drop; rule: r; ? b / ? D"));
    wait(findNode<LyGameTip>(game::_lyGame.get())->iAnimTime("in"));
    EXPECT_EQ(pieces(), ". b / . D");
    EXPECT_FALSE(canInput());
    wait(1.5f);
    EXPECT_EQ(pieces(), "r b / r D");
    EXPECT_TRUE(canInput());
}

TEST_F(LevelInPlayTest, TheEmptyLevelOfADamagedBlobIsNotWon) {
    // The record has no goals, and having none left must not count as a win.
    s_level_cfg empty;
    empty.level = 100;
    level.open(empty);
    level.skipIntro();
    tap(4, 4);
    wait(3);
    EXPECT_FALSE(isWon());
}

}  // namespace
