// The cage, snow and grass, the pearl box, the melon, the box, the bird, the silver crate and the eater.

#include <gmock/gmock.h>

#include "Classes/pieces/controllers/CtlCandySnow.h"
#include "tests/Classes/board/FigureBoardTest.h"
#include "tests/tools/LogCapture.h"

namespace {

// Adds to FigureBoardTest a way to give the rabbits a turn without a move, so that a test can
// count their turns exactly.
class SmallBlockersTest : public FigureBoardTest {
protected:
    /// Gives the rabbits the turn that they get at the end of a move, and waits for their hops.
    void runRabbits() {
        CtlCandySnow::getInstance()->startCandySnow();
        wait(2.5f);
    }
};

// ---- What all of them have in common

TEST_F(SmallBlockersTest, EachHitTakesALayerAndTheLastCountsForTheGoal) {
    const struct {
        const char* goal;
        /// The piece before each hit.
        std::vector<std::string> stages;
        // By how much the last hit lowers the goal. C2s goes at its first hit too, but does not
        // count for the silver crates.
        int counted;
    } cases[] = {
        {"snow", {"S"}, 1},          {"bell", {"BELL", "BELL"}, 1},
        {"grass", {"G"}, 1},         {"rabbit", {"RABBIT", "RABBIT"}, 1},
        {"shell", {"SHELL"}, 1},     {"melon", {"M3", "M2", "M"}, 1},
        {"pearl", {"B"}, 1},         {"bird", {"E5", "BIRDb"}, 1},
        {"silver-crate", {"Cs"}, 1}, {"silver-crate", {"C2s"}, 0},
    };
    for (const auto& [goal, stages, counted] : cases) {
        SCOPED_TRACE(stages[0]);
        // The rule offers b alone, which settles the colour of the bird that hatches from E5.
        start(std::string("refill: none; rule: b; goals: 5 ") + goal + "; y g / " + stages[0] + " g");
        for (const std::string& stage : stages) {
            // Checked before every hit, so a hit that only takes a layer must leave the goal at 5.
            EXPECT_EQ(CtlWinCondition::getInstance()->getConditionNumArray()[0], 5);
            EXPECT_EQ(pieces(), "y g / " + stage + " g");
            blast(0, 1);
        }
        // The y from above has dropped into the cell, which shows that the cell was released and
        // not just emptied.
        EXPECT_EQ(pieces(), ". g / y g");
        EXPECT_EQ(CtlWinCondition::getInstance()->getConditionNumArray()[0], 5 - counted);
    }
}

TEST_F(SmallBlockersTest, AStripedPieceHitsEachOnceAndEveryCellIsReleased) {
    start("refill: none; rule: b; = S BELL G RABBIT M2 E Cs Z / g g C C C C C C C");
    play(0, 0);
    // The pieces with several layers show that the row was struck once: BELL and RABBIT are still
    // there, M2 has become M, and E has hatched but not flown.
    EXPECT_EQ(pieces(), ". . BELL . RABBIT M BIRDb . . / g g C C C C C C C");

    start("refill: none; = SHELL SHELL2 B BIRDr M > ~ ~ / g g C C C C C C C");
    play(0, 0);
    // The eater has three cells in the row and still loses just one. SHELL2 was shut and withstood
    // the hit, and the end of the move has opened it.
    EXPECT_EQ(pieces(), ". . SHELL . . . > ~ . / g g C C C C C C C");
}

TEST_F(SmallBlockersTest, AGroupHitsTheOnesThatItsColourReaches) {
    // E takes the colour of the group, while Eb ignores an r group. A hatched bird goes only with
    // its own colour, and Cs needs an effect. M3 loses one layer although the group touches it
    // from two sides.
    const std::pair<std::string, std::string> cases[] = {
        {"S", "."},     {"G", "."},   {"SHELL", "."}, {"M3", "M2"},       {"B", "."},   {"Z", "."},
        {"E", "BIRDr"}, {"Eb", "Eb"}, {"BIRDr", "."}, {"BIRDb", "BIRDb"}, {"Cs", "Cs"},
    };
    for (const auto& [before, after] : cases) {
        // The group touches the piece twice.
        start("refill: none; r r g / r " + before + " g");
        play(0, 0);
        EXPECT_EQ(pieces(), ". . g / . " + after + " g") << before;
    }
}

TEST_F(SmallBlockersTest, DataWordsWithoutAPictureLeaveTheBoardPlayable) {
    for (const std::string piece :
         {"X22.5", "M0", "M15", "X9", "X9.1s", "SHELL0", "C0s", "X31.1", "X31.15"}) {
        SCOPED_TRACE(piece);
        start("refill: none; " + piece + " r g / C3 r g / _ b y");
        // Neither this tap nor the blast may cost a move or block the input. The g pair then
        // spends the only one, which leaves 19.
        tap(0, 0);
        blast(0, 0);
        play(2, 0);
        EXPECT_EQ(moves(), 19);
    }
}

TEST_F(SmallBlockersTest, TheSampleContentHasEveryLookThatTapsAndHitsAskFor) {
    LogCapture log;
    start(
        "refill: none; goals: 9 rabbit, 9 bell, 9 bird, 99 coin;"
        "r y r y S BELL G RABBIT G / SHELL SHELL2 M3 E B Cs C2s Z v / > ~ ~ ~ < C3 C3 C3 ~ /"
        "KK + CHESTg + NEST5 + MM3 + ^ / + + + + + + + + C3 / CAGE CAGE6 r y r y r g g");
    // A piece with layers looks different after each hit, so one round would not show all its
    // pictures. Within a round the shake comes first, while the piece still has the look that the
    // hit will change.
    for (int round = 0; round < 5; round++) {
        for (const bool hits : {false, true}) {
            for (const CtlGrid& grid : map().getGrids()) {
                const GameCandy* const candy = grid.getCandy();
                // Leaves out empty cells, pieces that merge in groups, and cells that cannot be
                // hit at the moment, such as that of an animal waiting in its cage.
                if (!candy || candy->canMergeBase() || !grid.canBeat())
                    continue;
                if (hits)
                    map().beat(grid.getLogicPos(), false, true);
                else
                    grid.getCandy()->candyShake(grid.getLogicPos());
            }
            wait(1);
        }
        settle();
    }
    for (const char* const complaint : {"no animation", ".lumora", ".atlas", ".png", ".json"})
        EXPECT_EQ(log.text().find(complaint), std::string::npos) << complaint;
}

TEST_F(SmallBlockersTest, SnowThatFallsIntoALevelWithoutSnowMelts) {
    start("refill 0,0: ?; rule: S; goals: 1 snow; g b / g b / r r");
    play(0, 0);
    EXPECT_EQ(pieces(), "S b / . b / r r");
    blast(0, 0);
    EXPECT_EQ(remaining(WIN_CANDY_SNOW), 0);
}

// ---- The cage

TEST_F(SmallBlockersTest, TheAnimalLeapsOntoAPlainPieceNoLowerThanItsCageInAnOpenColumn) {
    // Repeated so that a choice that is right only by chance shows up.
    for (int attempt = 0; attempt < 8; attempt++) {
        start("refill: none; goals: 1 animal3; g y b o / CAGE3 = = = / r CHEST + p / r + + p");
        blast(0, 1);
        wait(1);
        settle();
        // The animal has taken the place of o. The y and b stand above the CHEST, the striped
        // pieces are not plain, and the p pair lies lower than the cage.
        EXPECT_EQ(pieces(), ". y b A3 / g = = = / r CHEST + p / r + + p");
        // Leaving the cage does not meet the goal yet.
        EXPECT_EQ(remaining(WIN_CANDY_DROP_3), 1);
    }
}

TEST_F(SmallBlockersTest, AnAnimalWaitsInItsOpenCageForAPieceToLandOn) {
    start("refill 1,0: ?; rule: b; CAGE C / r C / r C");
    // The r pieces lie lower than the cage and the rest are crates, so the animal has nowhere to
    // go. Its cell takes no hits while it waits.
    blast(0, 0);
    EXPECT_FALSE(map().canBeat(board::cellAt(0, 0)));

    // Breaking the crate lets a b drop in beside the cage, and the animal leaps onto it.
    blast(1, 0);
    wait(1);
    settle();
    EXPECT_EQ(pieces(), ". A / r C / r C");
}

TEST_F(SmallBlockersTest, AnAnimalThatWaitsInVainDoesNotKeepTheLevelFromBeingLost) {
    start("refill: none; moves: 1; goals: 2 animal; CAGE = = / C3 CAGE r / g g C3");
    blast(0, 0);
    // The last move also opens the second cage, whose animal finds the r beside it. The first has
    // only striped pieces in its row and goes on waiting, which must not hold up the end of the
    // level.
    play(0, 2);
    wait(1);
    EXPECT_EQ(pieces(), "CAGE = = / C2 CAGE A / . . C2");
    EXPECT_TRUE(PlayedLevel::hasEnded());
}

TEST_F(SmallBlockersTest, TheCagesGoTogetherOnceAllAreEmpty) {
    start("refill: none; CAGE y b CAGE / r = = g / r C3 C3 g");
    blast(0, 0);
    wait(1);
    // The first cage is empty but stays, because the second still has its animal.
    EXPECT_EQ(count(CANDY_TYPE_CAGE), 2);

    // Only effects reach an empty cage. They turn its lid.
    play(0, 1);
    EXPECT_TRUE(animationAt(0, 0).starts_with("normal_2_1"));
    blast(0, 0);
    wait(1);
    EXPECT_EQ(animationAt(0, 0), "normal_2_2");

    // The g pair touches the second cage and empties it. No full cage is left then, so both go,
    // and their animals remain on the board.
    play(3, 1);
    wait(1);
    settle();
    EXPECT_EQ(count(CANDY_TYPE_CAGE), 0);
    EXPECT_EQ(count(CANDY_TYPE_FILBERT), 2);
}

TEST_F(SmallBlockersTest, AnAnimalOfAnUnknownKindCountsForNoGoal) {
    // The exit is the cell of y, the one piece the animal can leap onto. It leaves the board from
    // there, but the goal stays open.
    start("refill: none; goals: 1 animal; exits: 1,0; CAGE12 y / r / r");
    tap(0, 0);
    blast(0, 0);
    wait(1);
    settle();
    EXPECT_EQ(pieces(), ". . / r / r");
    EXPECT_EQ(remaining(WIN_CANDY_DROP_1), 1);
}

// ---- Rabbits

TEST_F(SmallBlockersTest, ARabbitHopsOntoGrassAtTheEndOfEachMove) {
    start("refill: none; RABBIT G S _ r b g / _ _ _ _ r b g");
    play(4, 0);
    wait(2.5f);
    // The rabbit and the grass have changed places. Snow does not attract it, so the next move
    // takes it back to the first cell.
    EXPECT_EQ(pieces(), "G RABBIT S _ . b g / _ _ _ _ . b g");
    play(5, 0);
    wait(2.5f);
    EXPECT_EQ(pieces(), "RABBIT G S _ . . g / _ _ _ _ . . g");
}

TEST_F(SmallBlockersTest, ARabbitStaysIfItsGrassIsTakenOrItsCellIsLocked) {
    start("refill: none; RABBIT G RABBIT r r");
    runRabbits();
    // Rabbits and grass share one piece type. Three of them mean that nothing was lost when two
    // rabbits wanted the same grass; either may win it.
    EXPECT_EQ(count(CANDY_TYPE_SNOW), 3);
    EXPECT_TRUE(pieces() == "G RABBIT RABBIT r r" || pieces() == "RABBIT RABBIT G r r") << pieces();

    start("refill: none; RABBIT G r r");
    CtlCandySnow::getInstance()->startCandySnow();
    // The grass goes after the hop has begun, and the rabbit must end up in its old cell.
    blast(1, 0);
    wait(2.5f);
    EXPECT_EQ(pieces(), "RABBIT . r r");
    EXPECT_TRUE(animationAt(0, 0).starts_with("normal_1_1_"));

    start("refill: none; RABBIT G r r; tiles:; l . . .");
    runRabbits();
    EXPECT_EQ(pieces(), "RABBIT G r r");
}

TEST_F(SmallBlockersTest, ARabbitThatAQuickTapHasStunnedCanBeCaughtWithTheNextMove) {
    start("refill: none; goals: 2 rabbit; RABBIT g g _ o / b _ = _ p / b _ _ _ p");
    tap(4, 1);
    // Tapped before the first move has settled. The g pair touches the rabbit and stuns it, and
    // the b pair below catches it; the p pair is out of reach.
    tap(1, 0);
    settle();
    play(0, 1);
    wait(2);
    EXPECT_EQ(remaining(WIN_CANDY_RABBIT), 1);
}

TEST_F(SmallBlockersTest, AHitStopsAHopAndTheRabbitWakesAtItsSecondTurn) {
    start("refill: none; goals: 2 rabbit; RABBIT G r r");
    CtlCandySnow::getInstance()->startCandySnow();
    wait(0.5f);
    blast(0, 0);
    // The first turn after the hit leaves the rabbit stunned and only counts a step. The second
    // wakes it, lets it hop and sets the step back to 0.
    runRabbits();
    EXPECT_EQ(pieces(), "RABBIT G r r");
    EXPECT_EQ(animationAt(0, 0), "normal_1_0_1");

    // Fetched once and read again after the hop, which works because the same object moves to the
    // new cell.
    const auto* const rabbit = static_cast<const GameCandySnow*>(at(0, 0));
    EXPECT_EQ(rabbit->getRabbitStep(), 1);
    runRabbits();
    EXPECT_EQ(pieces(), "G RABBIT r r");
    EXPECT_EQ(rabbit->getRabbitStep(), 0);
    // The rabbit is awake again, so this hit only stuns it and the next one counts.
    blast(1, 0);
    EXPECT_EQ(remaining(WIN_CANDY_RABBIT), 2);
    blast(1, 0);
    EXPECT_EQ(remaining(WIN_CANDY_RABBIT), 1);
}

// ---- The pearl box

TEST_F(SmallBlockersTest, ShellsOpenAndShutWithEachMoveUnlessTheyAreLocked) {
    start("refill: none; goals: 3 shell; SHELL SHELL _ SHELL2 r b g / _ _ _ _ r b g; tiles:; . l");
    // A shut shell shrugs the hit off.
    play(4, 0);
    // Shells switch at the end of the move, except the one in column 1, whose cell is locked.
    EXPECT_EQ(pieces(), "SHELL2 SHELL _ SHELL . b g / _ _ _ _ . b g");
    play(5, 0);
    EXPECT_EQ(pieces(), "SHELL SHELL _ SHELL2 . . g / _ _ _ _ . . g");
    EXPECT_EQ(remaining(WIN_CANDY_PEARL), 3);
}

// ---- The box

TEST_F(SmallBlockersTest, BoxesThatShareAnEdgeBreakTogetherOnceAllAreEmpty) {
    start("refill: none; goals: 9 pearl; B B _ r / _ B _ r / _ _ B");
    blast(0, 0);
    // The box is already empty, so the second hit yields no pearl: three hits take only two from
    // the goal.
    blast(0, 0);
    blast(1, 1);
    EXPECT_EQ(pieces(), "B B _ r / _ B _ r / _ _ B");
    EXPECT_EQ(remaining(WIN_CANDY_BALL), 7);

    // Empties the last of the three joined boxes, and they go together. The fourth touches them
    // only at a corner and stays.
    blast(1, 0);
    EXPECT_EQ(pieces(), ". . _ r / _ . _ r / _ _ B");
    EXPECT_EQ(remaining(WIN_CANDY_BALL), 6);
}

// ---- The bird

TEST_F(SmallBlockersTest, AnEffectHatchesABirdInAColourOfTheFirstRuleOrElseInRed) {
    // An effect does not care about the b of the egg. The colour comes from the rule, which has
    // only p.
    s_level_cfg record = content::parseLevel("refill: none; rule: p; Eb g g");
    level.open(record);
    blast(0, 0);
    EXPECT_EQ(pieces(), "BIRDp g g");

    record.rules.clear();
    level.open(record);
    blast(0, 0);
    EXPECT_EQ(pieces(), "BIRDr g g");
}

// ---- The eater

TEST_F(SmallBlockersTest, AHitAnywhereOnAnEaterTakesItsFurthestCell) {
    const struct {
        const char* before;
        int column, row;
        const char* after;
        // How many eaters the hit finishes. The head goes together with the last body cell, so ">
        // ~" is eaten by a single hit and "> ~ ~" would need two.
        int eaten;
    } cases[] = {
        {"> ~ ~ r r", 0, 0, "> ~ . r r", 0},
        {". ~ ~ < r r", 2, 0, ". . ~ < r r", 0},
        {"v r / ~ r / ~", 0, 2, "v r / ~ r / .", 0},
        {"~ r / ~ r / ^", 0, 1, ". r / ~ r / ^", 0},
        {"> ~ r r", 1, 0, ". . r r", 1},
        // A line ends at the next head.
        {"> ~ ~ > ~ r r", 0, 0, "> ~ . > ~ r r", 0},
        // A head without a body goes at its first hit.
        {"> r r", 0, 0, ". r r", 1},
        // Of two heads that face each other, the first has the body.
        {"> ~ ~ < r r", 2, 0, "> ~ . < r r", 0},
        {"> ~ ~ < r r", 3, 0, "> ~ ~ . r r", 1},
        // A piece of no line bites nothing.
        {"> ~ ~ r r ~", 5, 0, "> ~ ~ r r ~", 0},
    };
    for (const auto& [before, column, row, after, eaten] : cases) {
        SCOPED_TRACE(before);
        start(std::string("refill: none; goals: 2 eater; ") + before);
        blast(column, row);
        EXPECT_EQ(pieces(), after);
        EXPECT_EQ(remaining(WIN_CANDY_PACMAN), 2 - eaten);
    }
}

TEST_F(SmallBlockersTest, AGroupAlongAnEaterBitesOnce) {
    start("refill: none; > ~ ~ ~ g / r r r r g");
    // The animation is named after the length in cells: 4 at rest, 4-3 during the bite and 3
    // afterwards. All four cells touch the group, but one is lost.
    EXPECT_EQ(animationAt(0, 0), "4");
    tap(0, 1);
    EXPECT_EQ(animationAt(0, 0), "4-3");
    settle();
    EXPECT_EQ(pieces(), "> ~ ~ . g / . . . . g");
    EXPECT_EQ(animationAt(0, 0), "3");
}

TEST_F(SmallBlockersTest, AnEaterHasALookForEveryBite) {
    const LogCapture log;
    start("refill: none; > ~ ~ ~ ~ ~ r r");
    // Five bites clear six cells, because the last body cell takes the head with it. The eater
    // passes through every shorter length on the way, and the log would name a missing skin.
    for (int bite = 0; bite < 5; bite++)
        blast(0, 0);
    EXPECT_EQ(pieces(), ". . . . . . r r");
    EXPECT_THAT(log.text(), testing::Not(testing::HasSubstr("no skin")));
}

}  // namespace
