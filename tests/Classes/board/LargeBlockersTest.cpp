// The big monster, the nest, the gold box and the big melon.

#include <gmock/gmock.h>

#include <algorithm>

#include "Classes/pieces/MonsterCandy.h"
#include "Classes/pieces/types/animals/GameCandyNest.h"
#include "tests/Classes/board/FigureBoardTest.h"

namespace {

class LargeBlockersTest : public FigureBoardTest {
protected:
    // The layouts must put the monster in the top left corner. The cast to a reference throws if
    // another kind of piece stands there.
    static MonsterCandy& monster() { return dynamic_cast<MonsterCandy&>(*at(0, 0)); }
    /// Takes lives as the pieces of a group do, one at a time.
    static void feed(int lives) {
        // getBeatNum is asked once for the whole amount and may allow fewer lives than requested.
        // The loop then takes what it allowed in single steps, so no threshold of the monster is
        // jumped over.
        for (int taken = monster().getBeatNum(lives); taken > 0; taken--)
            monster().beatMonster(1);
    }
    /// Returns the number of leaves on the board.
    int leaves() const {
        // This counts the letter in the board's text, so a layout used with it must not contain
        // another code with an L.
        const std::string board = pieces();
        return static_cast<int>(std::count(board.begin(), board.end(), 'L'));
    }
    /// Steps until the master begins his spell, which blocks the input.
    bool waitForSpell() {
        // Gives up after 240 frames, which is four seconds at 60 frames each. The input must be
        // open at the call, or the loop ends at once and reports a spell that has not been cast.
        for (int frame = 0; frame < 240 && canInput(); frame++)
            stage.step();
        return !canInput();
    }
    void endSpell() {
        wait(1.3f);
        settle();
    }
};

TEST_F(LargeBlockersTest, DataWordsWithoutAPictureLeaveTheBoardPlayable) {
    for (const std::string piece : {"KK0", "KK15", "CHEST0", "CHEST15", "MM15"}) {
        SCOPED_TRACE(piece);
        start("refill: none; goals: 9 coin; " + piece + " + = b / + + C3 =");
        // After a tap and an effect the cell must accept another hit, which shows that the piece
        // was not left busy by an animation it does not have.
        tap(1, 0);
        blast(1, 0);
        EXPECT_TRUE(map().canBeat(board::cellAt(1, 0)));
    }
}

// ---- The big monster

/// Has 27 plain pieces from the third row on.
constexpr char arena[] =
    " + r r r r r r r / + + y y y y y y y / b b b b b b b b b / g g g g g g g g g / p p p p p p p p p";

TEST_F(LargeBlockersTest, EachPieceOfAGroupBesideTheMonsterTakesALifeAndAnEffectFive) {
    start("refill: none; goals: 1 big-knight; KK + r r / + + r = / g g b y");
    // The monster has 70 lives and the group has three pieces: 70 - 3 = 67. The effect then takes
    // five in all, not five for each crossed cell: 67 - 5 = 62.
    play(2, 0);
    wait(2);
    EXPECT_EQ(monster().getLife(), 67);

    // The row crosses two of its cells.
    play(3, 1);
    EXPECT_EQ(monster().getLife(), 62);
    EXPECT_EQ(pieces(), "KK + . . / + + . . / g g b y");
}

TEST_F(LargeBlockersTest, TheMonsterAnswersATapByItsWoundsAndTheTappedCell) {
    start("refill: none; goals: 1 big-knight; KK + r / + + r");
    // The lives lie on both sides of each limit: tap1 holds down to 51, tap2 from 50 to 21, and
    // tap3 from 20. A tap on the bottom row adds the side to the name, and one on the top row adds
    // nothing.
    const struct {
        int life, column, row;
        const char* animation;
    } cases[] = {{51, 0, 1, "tap1_left"}, {50, 1, 1, "tap2_right"}, {21, 0, 0, "tap2"}, {20, 1, 0, "tap3"}};
    for (const auto& [life, column, row, animation] : cases) {
        feed(monster().getLife() - life);
        tap(column, row);
        EXPECT_EQ(animationAt(0, 0), animation);
    }
    // The taps only play an animation, so they cost no moves.
    EXPECT_EQ(moves(), 20);
}

TEST_F(LargeBlockersTest, ABeatenMonsterCountsOnceAndStaysOnTheBoard) {
    start("refill: none; goals: 2 big-knight; KK + r r / + + r r / g g b y");
    // This leaves 70 - 67 = 3 lives, fewer than the four pieces of the group that is played next.
    feed(67);
    play(2, 0);
    wait(2);
    EXPECT_EQ(remaining(WIN_CANDY_MONSTER_BIG_1), 1);
    EXPECT_EQ(animationAt(0, 0), "dead_2");

    // The monster is already beaten here. A further effect changes its animation but must not
    // lower the goal again.
    blast(1, 0);
    wait(1);
    EXPECT_EQ(animationAt(0, 0), "dead_1");
    EXPECT_EQ(remaining(WIN_CANDY_MONSTER_BIG_1), 1);
    EXPECT_EQ(pieces(), "KK + . . / + + . . / g g b y");
}

TEST_F(LargeBlockersTest, TheMasterCastsAtHisFirstWoundAndAtFortyLives) {
    start(std::string("refill: none; goals: 1 big-knight2; KK2") + arena);
    // The cases run downwards because each one feeds only the difference to the one before, such
    // as 59 - 41 = 18 lives. Spells are due when the lives reach 59 and 40, and 41 and 1 show that
    // nothing else sets one off.
    const struct {
        int life;
        bool casts;
    } cases[] = {{60, false}, {59, true}, {41, false}, {40, true}, {1, false}};
    for (const auto& [life, casts] : cases) {
        SCOPED_TRACE(life);
        const int before = leaves();
        feed(monster().getLife() - life);
        ASSERT_EQ(waitForSpell(), casts);
        if (!casts)
            continue;
        // While the master casts, the board takes no hits, not even on his own cells.
        EXPECT_FALSE(map().canBeat(board::cellAt(1, 0)));
        endSpell();
        // A spell turns two to four pieces into leaves. The count is compared with the one before
        // the feeding because leaves of the earlier spell remain on the board.
        EXPECT_GE(leaves(), before + 2);
        EXPECT_LE(leaves(), before + 4);
        EXPECT_TRUE(canInput());
    }
    // The plain pieces in the two rows beside the master must be untouched: leaves appear only
    // from the third row on.
    EXPECT_TRUE(pieces().starts_with("KK2 + r r r r r r r / + + y y y y y y y /")) << pieces();
}

TEST_F(LargeBlockersTest, NoSpellComesFromTheKnightOrWithTooFewPlainPieces) {
    // The first board is rich enough, but its monster is the one that does not cast. The second
    // has the master with only 9 + 9 + 1 = 19 plain pieces from the third row on.
    for (const std::string& layout :
         {std::string("KK") + arena,
          std::string("KK2 + r / + + r / b b b b b b b b b / g g g g g g g g g / p")}) {
        start("refill: none; goals: 1 big-knight; " + layout);
        // Feeding 35 lives one by one passes both 59 and 40 for the master, so either threshold
        // could have started a spell.
        feed(35);
        EXPECT_FALSE(waitForSpell()) << layout;
    }
}

TEST_F(LargeBlockersTest, ASpellPassesOverPiecesThatHaveGoneWhileItWasCast) {
    start(std::string("refill: none; goals: 1 big-knight2; KK2") + arena);
    feed(1);
    ASSERT_TRUE(waitForSpell());
    // Empties rows 2 to 4 while the spell is under way, which takes away all 27 pieces it could
    // have chosen.
    for (int index = 2 * board::columns; index < 5 * board::columns; index++)
        map().beat(board::cellAt(index), false, true);
    endSpell();
    EXPECT_TRUE(canInput());
    // What remains are the seven red and seven yellow pieces beside the master. A leaf made in an
    // emptied cell would raise the sum above 14.
    EXPECT_EQ(count(CANDY_TYPE_NORMAL) + leaves(), 14);
}

// ---- The nest

/// Returns the colours of the birds that are in the nest.
std::vector<CANDY_COLOR> birdsIn(GameCandy* candy) {
    // The cast is unchecked, so the cell must hold a nest. A colour that the nest would accept a
    // hit from means that its bird is still inside, and the result follows the order of the
    // enumeration.
    auto* const nest = static_cast<GameCandyNest*>(candy);
    std::vector<CANDY_COLOR> colors;
    for (int color = CANDY_COLOR_RED; color <= CANDY_COLOR_PINK; color++) {
        if (nest->canBeatColor(static_cast<CANDY_COLOR>(color)))
            colors.push_back(static_cast<CANDY_COLOR>(color));
    }
    return colors;
}

TEST_F(LargeBlockersTest, AGroupFreesOnlyTheBirdOfItsColour) {
    start("refill: none; goals: 3 nest-bird; NEST3 + y y / + + y b / g g y y / p p o o");
    // The green pieces lie right below the nest, but this nest has no green bird, so the goal
    // stays at 3.
    play(0, 2);
    EXPECT_EQ(remaining(WIN_CANDY_NEST), 3);
    // The group touches two of its cells.
    play(2, 0);
    EXPECT_EQ(remaining(WIN_CANDY_NEST), 2);
    EXPECT_THAT(birdsIn(at(0, 0)), testing::ElementsAre(CANDY_COLOR_RED, CANDY_COLOR_BLUE));
}

TEST_F(LargeBlockersTest, AnEffectFreesTheBirdOfTheHighestColour) {
    start("refill: none; goals: 5 nest-bird; _ _ g g / NEST5 + g _ / + + _ _ / p p o o");
    // The effect takes the pink bird first. The pink group played next therefore finds none, and
    // the goal stays at 4 until the green group frees the green bird.
    blast(0, 1);
    play(0, 3);
    EXPECT_EQ(remaining(WIN_CANDY_NEST), 4);
    play(2, 0);
    EXPECT_EQ(remaining(WIN_CANDY_NEST), 3);
    EXPECT_THAT(birdsIn(at(0, 1)),
                testing::ElementsAre(CANDY_COLOR_RED, CANDY_COLOR_YELLOW, CANDY_COLOR_BLUE));
}

TEST_F(LargeBlockersTest, TheNestGoesWithItsLastBird) {
    // Data 3 and 5 give as many birds, while 0 and 7 both give four.
    for (const auto& [data, birds] : {std::pair{3, 3}, {5, 5}, {0, 4}, {7, 4}}) {
        SCOPED_TRACE(data);
        start("refill: none; goals: 9 nest-bird; r y g / NEST" + std::to_string(data) + " + g / + + b");
        for (int bird = 0; bird < birds; bird++) {
            // Checked before each hit, so the nest has to stand until its last bird is freed. The
            // hits alternate between its two upper cells to show that either one will do.
            ASSERT_EQ(count(CANDY_TYPE_NEST), 1);
            blast(bird % 2, 1);
        }
        EXPECT_EQ(pieces(), ". . g / . . g / r y b");
        EXPECT_EQ(remaining(WIN_CANDY_NEST), 9 - birds);
    }
}

// ---- The gold box

TEST_F(LargeBlockersTest, EveryThirdHitPaysThreeCoinsWhileTheGoalNeedsThem) {
    start("refill: none; goals: 6 coin, 1 red; CHEST + r / + + r");
    // The box counts 3, 2, 1 and pays as it returns to 3: the goal falls from 6 to 3 and then to
    // 0. After that a hit leaves it at 3. The red goal remains open, so the paid coins do not
    // complete the level.
    for (const auto& [shown, coins] : {std::pair{2, 6}, {1, 6}, {3, 3}, {2, 3}, {1, 3}, {3, 0}, {3, 0}}) {
        blast(1, 0);
        EXPECT_EQ(at(0, 0)->getData(), shown);
        EXPECT_EQ(remaining(WIN_CANDY_COIN), coins);
    }
    wait(1);
    EXPECT_EQ(animationAt(0, 0), "normal_3_all");
}

TEST_F(LargeBlockersTest, AGoldBoxTakesOneHitFromAGroupOfItsColour) {
    // The red group touches two cells of the box but counts as one hit. A box of another colour
    // ignores it, and so does one whose level needs no coins, whether the goal is 0 or absent.
    // CHEST1 takes its third hit and is full again.
    const struct {
        const char *goal, *box, *after;
    } cases[] = {{"6 coin", "CHEST", "CHEST2"},  {"6 coin", "CHESTr", "CHEST2r"},
                 {"6 coin", "CHESTb", "CHESTb"}, {"6 coin", "CHEST1", "CHEST"},
                 {"0 coin", "CHEST", "CHEST"},   {"6 green", "CHEST", "CHEST"}};
    for (const auto& [goal, box, after] : cases) {
        start(std::string("refill: none; goals: ") + goal + "; " + box + " + r g / + + r g");
        play(2, 0);
        EXPECT_EQ(pieces(), std::string(after) + " + . g / + + . g") << goal << ", " << box;
    }
}

// ---- The big melon

TEST_F(LargeBlockersTest, EachHitOfTheBigMelonThrowsAMelonOntoAPlainPiece) {
    // Once the red group has gone, the blue piece is the only plain one left, so the melon must
    // land there and not on a special piece.
    start("refill: none; MM2 + r = / + + r b / * * _ *");
    play(2, 0);
    EXPECT_EQ(pieces(), "MM + . = / + + . M3 / * * _ *");
}

TEST_F(LargeBlockersTest, TwoBigMelonsNeverShareATargetAndGoWithTheirLastLayer) {
    start("refill: none; MM + MM0 + = = / + + + + r b");
    // Both plants are hit before the board settles, so both choose a target at the same time. With
    // just two plain pieces, sharing one would leave the other without a melon.
    hit(0, 0);
    hit(2, 0);
    settle();
    EXPECT_EQ(pieces(), ". . . . = = / . . . . M3 M3");
}

TEST_F(LargeBlockersTest, AMelonWaitsForAPieceToLandOn) {
    start("refill 2,0: ?; rule: r; MM2 + C = / + + C =");
    blast(0, 0);
    // There is no plain piece yet, so the cell stays blocked while the melon waits. Breaking the
    // crate lets a red piece fall in, and the melon lands on it.
    EXPECT_FALSE(map().canBeat(board::cellAt(1, 1)));

    blast(2, 0);
    EXPECT_EQ(pieces(), "MM + M3 = / + + C =");
}

TEST_F(LargeBlockersTest, AMelonThatWaitsMakesRoomForAPieceIfItsPlantHasGone) {
    start("rule: r; MM + = / + + C");
    blast(0, 0);
    // The plant leaves four free cells. The waiting melon takes the place of one new piece, so one
    // melon and three plain pieces fill them.
    EXPECT_EQ(count(CANDY_TYPE_MELON), 1);
    EXPECT_EQ(count(CANDY_TYPE_NORMAL), 3);
}

TEST_F(LargeBlockersTest, AThrownMelonLandsOnWhatHasFallenIntoTheTappedCells) {
    // All the plain pieces belong to the tapped group, so the only targets are those that fall in
    // afterwards.
    start("MM2 + r r / + + r r");
    play(2, 0);
    EXPECT_EQ(count(CANDY_TYPE_MELON), 1);
}

TEST_F(LargeBlockersTest, AClockThatAMelonLandsOnStillPaysItsMoves) {
    start("refill: none; MM + Tr = / + + C =");
    blast(0, 0);
    wait(2);
    EXPECT_EQ(count(CANDY_TYPE_MELON), 1);
    EXPECT_EQ(count(CANDY_TYPE_CLOCK), 0);
    // The level starts with 20 moves, so more than 20 means that the covered clock was still paid
    // out.
    EXPECT_GT(moves(), 20);
}

}  // namespace
