/*
 * Plays small boards to check how animals fall, leave through exits, enter with the refill and
 * react to hits. Each test writes a level as text, acts on it with taps or direct hits, lets the
 * board come to rest and compares the pieces or the goal counts. The small animal covers one cell,
 * the large one 2 x 2 and the giant 3 x 3, and the token stands in the top left cell with + in the
 * others. A stomp outlasts the falling, so tests that expect one wait for stompSeconds and often
 * settle again.
 */
#include "Classes/pieces/controllers/CtlCandyFilbert.h"
#include "Classes/pieces/types/animals/GameCandySuperBig.h"
#include "tests/Classes/board/PieceTest.h"

namespace {

class AnimalsTest : public PieceTest {
protected:
    /// A large animal has stomped by this time after a hit.
    static constexpr float stompSeconds = 1.4f;

    /// Breaks all shells of the giant that covers the top left cell.
    void hatch() {
        // blast() waits for rest each time, so each hit breaks a shell of its own. Hits that come
        // together would break only one.
        for (int shell = 0; shell < 5; shell++)
            blast(0, 0);
    }
};

// ---- The small animal

TEST_F(AnimalsTest, EachKindFallsToAnExitAndCountsForItsOwnGoal) {
    // Neither a tap nor a hit removes the animal. Clearing the two r below lets it drop from row 0
    // to the exit in row 2, where its own goal goes from 2 to 1 while the goal for animal2 stays
    // at 1.
    for (const std::string kind : {"", "4", "5", "8"}) {
        startStill("exits: 0,2; goals: 2 animal" + kind + ", 1 animal2; A" + kind + " / r / r");
        play(0, 0);
        blast(0, 0);
        EXPECT_EQ(still(), "A" + kind + " / r / r");
        play(0, 1);
        EXPECT_EQ(still(), ". / . / .");
        EXPECT_THAT(CtlWinCondition::getInstance()->getConditionNumArray(), testing::ElementsAre(1, 1))
            << kind;
    }
}

TEST_F(AnimalsTest, OneThatIsLockedOnAnExitLeavesWhenTheLockBreaks) {
    // The animal is on the exit from the start and only the lock keeps it there. Clearing the pair
    // beside it opens the lock, and the animal must then leave without having moved.
    start("refill: none; exits: 0,0; goals: 1 animal; A r r / _ / p p; tiles:; l");
    EXPECT_EQ(still(), "A r r");
    play(1, 0);
    EXPECT_TRUE(isWon());
}

TEST_F(AnimalsTest, AnUnknownKindFallsAndLeavesButCountsForNothing) {
    // No red piece is on the board, so a red goal below 5 could only come from the animal being
    // counted under the wrong number.
    for (const std::string token : {"X11.0", "X11.9"}) {
        startStill("exits: 0,2; goals: 5 red, 1 animal; " + token + " / b / b");
        play(0, 0);
        blast(0, 0);
        play(0, 1);
        EXPECT_EQ(still(), ". / . / .");
        EXPECT_THAT(CtlWinCondition::getInstance()->getConditionNumArray(), testing::ElementsAre(5, 1));
        EXPECT_THAT(log.take(), testing::HasSubstr("filbert_"));
    }
}

// The goal of red pieces has the number that the table of animals has for "none".
TEST_F(AnimalsTest, TheyEnterUpToTheMinimumUntilTheGoalsHaveAllTheirs) {
    // Clearing the two o makes room for an animal, since the minimum is 1 and none is there.
    // Hitting the piece under it drops it onto the exit, which leaves one to collect, and a second
    // animal enters. Once that has left too, the goal is at 0 and the column fills with o,
    // although the minimum is still 1.
    start("rule: o; goals: 90 red, 2 animal3; limit A: 1..2; entries: 0,0; exits: 0,2; o _ b / o _ b / g");
    play(0, 0);
    EXPECT_EQ(pieces(), "o _ b / A3 _ b / g");
    blast(0, 2);
    blast(0, 0);
    EXPECT_EQ(count(CANDY_TYPE_FILBERT), 1);
    EXPECT_EQ(CtlWinCondition::getInstance()->getConditionNumArray()[1], 1);
    blast(0, 2);
    blast(0, 2);
    EXPECT_EQ(pieces(), "o _ b / o _ b / o");
    EXPECT_EQ(CtlWinCondition::getInstance()->getConditionNumArray()[1], 0);
}

TEST_F(AnimalsTest, ARuleThatListsAnimalsGivesOneFirstAndNoMoreThanTheMaximum) {
    const struct {
        const char* level;
        int animals;
    } cases[] = {
        // A rule without weight is never drawn, but an animal that is due still comes from it.
        {"refill: 1 ?, 0 ?1; limit A: 2..3; goals: 9 animal", 2},
        {"refill: 1 ?, 250 ?1; limit A: 1..3; goals: 9 animal", 3},
        {"refill: 1 ?, 250 ?1; limit A: 1..3; goals: 2 animal", 2},
        {"refill: ?; limit A: 2..3; goals: 9 animal", 0},
    };
    // The four cases are bounded in turn by the minimum of 2, the maximum of 3, the 2 that the
    // goal still needs, and a refill that does not list the animals' rule. In the last case even
    // the minimum brings none.
    for (const auto& [text, animals] : cases) {
        start(std::string(text) + "; flags: drop; rule: o; rule 1: A; ? ? ? / ? ? ? / ? ? ? / ? ? ?");
        settle();
        EXPECT_EQ(count(CANDY_TYPE_FILBERT), animals) << text;
    }
}

TEST_F(AnimalsTest, AnIntervalBringsOneMoreBelowTheMaximum) {
    startStill("goals: 3 animal; limit A: 1..2 every 1; A");
    CtlCandyFilbert& animals = *CtlCandyFilbert::getInstance();
    // With an interval of 1, nothing is due after the first step, and the second step makes one
    // due. Asking again without another step gives -1, so an answer uses the interval up.
    animals.addFilbertStep();
    EXPECT_EQ(animals.checkNeedCreateFilbert(), -1);
    animals.addFilbertStep();
    EXPECT_EQ(animals.checkNeedCreateFilbert(), 1);
    EXPECT_EQ(animals.checkNeedCreateFilbert(), -1);
}

// ---- The large animal

TEST_F(AnimalsTest, ABlockFallsOnlyAsFarAsAllItsColumnsAreFree) {
    // The tap at (0, 3) clears the r group each time. In the first case both columns lose two
    // pieces and the block falls two rows; in the second the g leaves room for one; in the third
    // the right column is still full and nothing moves. In the last case the upper block follows
    // the lower one by one row and then bridges the gap that g leaves in column 0 by falling
    // further.
    const struct {
        const char* before;
        const char* after;
    } cases[] = {
        {"b y / AA + / + + / r r / r r", ". . / . . / b y / AA + / + +"},
        {"b y / AA + / + + / r r / r g", ". . / b y / AA + / + + / . g"},
        {"b y / AA + / + + / r g / r b", "b y / AA + / + + / . g / . b"},
        {"b y / AA + / + + / r r / r", ". . / b y / AA + / + + / ."},
        {"AA + . / + + . / g AA + / r + + / r r r", ". . . / AA + . / + + . / . AA + / g + +"},
    };
    for (const auto& [before, after] : cases) {
        startStill(before);
        play(0, 3);
        EXPECT_EQ(still(), after) << before;
    }
}

TEST_F(AnimalsTest, ALargeOneCountsOnceByItsKindAndItsCellsFillAgain) {
    for (const auto& [token, goal] :
         {std::pair{"AA", "big-animal"}, {"AA2", "big-animal2"}, {"AA3", "giant"}}) {
        // The animal reaches two exit cells at once when it lands, yet the goal must go from 2 to
        // 1 and not to 0. All eight cells hold o afterwards, so none of its four cells stays
        // reserved.
        start(std::string("rule: o; exits: bottom; goals: 2 ") + goal + "; " + token +
              " + / + + / r r / r r");
        play(0, 2);
        EXPECT_EQ(pieces(), "o o / o o / o o / o o");
        EXPECT_THAT(CtlWinCondition::getInstance()->getConditionNumArray(), testing::ElementsAre(1)) << goal;
    }
}

TEST_F(AnimalsTest, AnEffectMakesALargeOneStompButAClearBesideItDoesNot) {
    startStill("= AA + r / _ + + r / _ b C2 / _ y g");
    // This pair is cleared right beside the animal and must not set it off. The striped piece at
    // (0, 0) then hits it, and the stomp removes b and takes C2 down to C. That crate still holds
    // the animal up, and the row with y and g is not touched.
    play(3, 0);
    wait(stompSeconds);
    EXPECT_EQ(still(), "= AA + . / _ + + . / _ b C2 / _ y g");
    play(0, 0);
    wait(stompSeconds);
    settle();
    EXPECT_EQ(still(), ". AA + . / _ + + . / _ . C / _ y g");
}

TEST_F(AnimalsTest, ALargeOneAnswersTheCellThatIsTappedAndTheSideFromWhichItIsHit) {
    // The crates have two layers, so the first stomp leaves them standing. The animal therefore
    // keeps its cell for the second hit, which comes from the other side.
    startStill("= AA + / _ + + = / _ C2 C2 C");
    tap(2, 0);
    EXPECT_EQ(animationAt(1, 0), "tap_up_right");
    tap(1, 1);
    EXPECT_EQ(animationAt(1, 0), "tap_down_left");
    // Tapping the animal costs no move.
    EXPECT_EQ(moves(), 20);
    tap(0, 0);
    wait(0.6f);
    EXPECT_EQ(animationAt(1, 0), "beat_left");
    wait(stompSeconds);
    tap(3, 1);
    wait(0.6f);
    EXPECT_EQ(animationAt(1, 0), "beat_right");
}

TEST_F(AnimalsTest, AHitWaitsWithItsTermsForTheLandingWhileNothingBelowCanBeHit) {
    startStill("AA + / + + / r r / b y / g o");
    // Both supporting cells are hit without waiting in between, so they are already being cleared
    // when the animal takes its hit. It has to fall one row first, and then stomps on b and y with
    // the direction that was set before the fall.
    map().beat({0, 2}, false, true);
    map().beat({1, 2}, false, true);
    at(0, 0)->setBeatDirection(GameCandy::Side::Right);
    blast(0, 0);
    EXPECT_EQ(still(), ". . / AA + / + + / b y / g o");
    EXPECT_EQ(animationAt(0, 1), "beat_right");
    wait(stompSeconds);
    settle();
    EXPECT_EQ(still(), ". . / . . / AA + / + + / g o");
}

// ---- The giant

TEST_F(AnimalsTest, TheGiantStaysUntilItsFiveShellsAreBroken) {
    startStill("exits: 0..2,3; goals: 2 giant; AAA + + / + + + / + + + / r r r");
    const auto& giant = *static_cast<GameCandySuperBig*>(at(0, 0));
    play(2, 0);
    play(0, 3);
    // Clearing r r r touches the giant in three columns.
    EXPECT_EQ(giant.getBoxNum(), 4) << "hits that come together break one shell";
    for (int shell = 0; shell < 3; shell++)
        blast(1, 1);
    // The row below is empty, but a giant in its shells does not fall. The next hit breaks the
    // fifth shell, and it drops one row onto the exits and leaves.
    EXPECT_EQ(still(), "AAA + + / + + + / + + + / . . .");
    blast(2, 2);
    EXPECT_EQ(still(), ". . . / . . . / . . . / . . .");
    EXPECT_EQ(remaining(WIN_CANDY_DROP_BIG_3), 1);
}

TEST_F(AnimalsTest, TheGiantDoesNotLeaveThroughAnExitInItsShells) {
    // The lowest row of the giant lies on the exits from the start, so only the shells keep it
    // from leaving.
    startStill("exits: 0..2,2; goals: 1 giant; AAA + + / + + + / + + +");
    EXPECT_FALSE(isWon());
    hatch();
    EXPECT_TRUE(isWon());
}

TEST_F(AnimalsTest, TheFreeGiantStompsOnceForHitsThatComeTogether) {
    startStill("AAA + + = / + + + / + + + / r b y / C2 g o");
    hatch();
    play(3, 0);
    wait(stompSeconds);
    settle();
    // The extra time would be enough for a second stomp, which would damage C2 and remove g and o.
    wait(2 * stompSeconds);
    EXPECT_EQ(still(), ". . . . / AAA + + / + + + / + + + / C2 g o");
}

TEST_F(AnimalsTest, AfterAMoveTheGiantCrushesASingleColumnThatHoldsItUp) {
    // After the r pair in column 4 is cleared, the giant falls as long as only one column holds it
    // up. It comes to rest on y g o, on two separate columns, on the bomb, or on a crate that has
    // a layer left. In the third case it crushes b, drops one row and stops on C2.
    const struct {
        const char* below;
        int rowsFallen;
    } cases[] = {
        {". b . / . Tr . / . D . / y g o", 3}, {"C . . / . . S / y g o", 2}, {". b . / . C2 . / y g o", 1},
        {". b . / . * . / y g o", 1},          {"b . g / y g o", 0},
    };
    for (const auto& [below, rowsFallen] : cases) {
        startStill(std::string("AAA + + _ r / + + + _ r / + + + / ") + below);
        // The giant is remembered by pointer because (0, 0) no longer leads to it once it has
        // fallen.
        const engine::WeakPtr giant(at(0, 0));
        hatch();
        play(4, 0);
        wait(1);
        settle();
        // A giant that covers rows 0 to 2 has the logical row 2, so that is where the count of
        // fallen rows starts.
        EXPECT_EQ(giant->getLogicPos().y, 2 + rowsFallen) << below;
    }
}

TEST_F(AnimalsTest, TheLossAndTheReshuffleWaitForWhatAMoveMakesThemDo) {
    const struct {
        const char* level;
        bool wins;
    } cases[] = {
        {"goals: 1 big-animal; exits: 0..1,2; AA + _ _ = / + + / b y", true},
        {"goals: 1 giant; exits: 0..2,4; AAA + + _ = / + + + / + + + / C y C / . o .", true},
        {"goals: 1 giant; exits: 0..2,4; AAA + + _ r r / + + + / + + + / . b . / . o .", true},
        {"goals: 1 giant; exits: 0..2,4; AAA + + _ = / + + + / + + + / C y C / y o .", false},
    };
    for (const auto& [level, wins] : cases) {
        // With one move the loss has to wait, and with nine the reshuffle. The outcome must be the
        // same for both.
        for (const std::string moves : {"1; ", "9; "}) {
            const std::string text = "refill: none; moves: " + moves + level;
            start(text);
            if (at(0, 0)->getType() == CANDY_TYPE_SUPER_BIG)
                hatch();
            tap(4, 0);
            // The loop ends when input closes, or after 300 frames if it does not.
            for (int frame = 0; frame < 300 && canInput(); frame++)
                stage.step();
            EXPECT_FALSE(canInput()) << text;
            EXPECT_EQ(isWon(), wins) << text;
        }
    }
}

TEST_F(AnimalsTest, TheLossWaitsForAHitThatWasPutOffUntilTheLanding) {
    // The bomb and the striped piece clear the row below the animal before they reach it.
    start("refill: none; moves: 1; goals: 2 crate; AA + / + + / b y / C2 C2 / * =");
    // This spends the only move, so the level is won only if the loss waits for the stomp that
    // finishes the crates after the landing.
    play(0, 4);
    wait(stompSeconds);
    EXPECT_TRUE(isWon());

    start("refill: none; moves: 1; goals: 3 crate; AAA + + / + + + / + + + / b y b / C2 C2 C2 / y * =");
    hatch();
    play(1, 5);
    wait(stompSeconds);
    EXPECT_TRUE(isWon());
}

}  // namespace
