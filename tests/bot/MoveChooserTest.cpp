/*
 * Sets up tiny boards on which one group serves the goal and another does not, and expects the
 * chooser to take the serving one.
 */
#include "bot/MoveChooser.h"

#include "tests/Classes/board/BoardTest.h"

namespace {

using MoveChooserTest = BoardTest;

TEST_F(MoveChooserTest, PrefersTheMoveThatServesAGoal) {
    // The better move is always the group with the cell 0,1.
    for (const char* const text : {
             "goals: 9 red; y b b / r r b",
             "goals: 1 crate; C y b b / r r b b",
             "goals: 1 jar; y Jr b b / r r b b",
             "goals: 2 paper; y b b / r r b; tiles: . / p p",
             "goals: 1 animal; exits: bottom; A b b / r r b",
             "goals: 1 knight; K y b b / r r b b",
             "goals: 2 silver-crate; y b b / = Cs Cs",
         }) {
        start(text);
        std::mt19937 random;
        const Cell cell = bot::chooseMove(random);
        // Either cell of the pair will do. In the first text they are the two reds that the goal
        // wants, although the three b cells form a larger group.
        EXPECT_TRUE(cell == board::cellAt(0, 1) || cell == board::cellAt(1, 1)) << text;
    }
}

}  // namespace
