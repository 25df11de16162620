/*
 * Builds the tutorial tables for three groups of level sets. onBoard() and onScreen() turn short
 * argument lists into steps, the steps form one table per level, and the lists at the end pair
 * tables with level numbers. Each stage copies from the one before, and these objects are
 * initialized from top to bottom, so a table must stand above whatever uses it. Text keys are
 * independent of the level: several tables show a text that is named after another level.
 */
#include "Classes/game/TutorialTables.h"

namespace {

using Steps = std::vector<s_tutorial_step>;

/// A cell to tap and, optionally, the cell that it leads to in the next step.
struct Tap {
    float column;
    float row;
    // The defaults form (-1, 0), the value that means no next cell.
    float nextColumn = -1;
    float nextRow = 0;
};

/// Returns a step on the board. It highlights `litCells`, or the cells to tap if that is empty.
s_tutorial_step onBoard(const char* textKey, float textHeight, const std::vector<Tap>& taps = {},
                        const std::vector<engine::Vec2>& litCells = {}) {
    s_tutorial_step step{
        .kind = 3,
        .cells = litCells,
        .textKey = textKey,
        .textPos = {360, textHeight},
    };
    for (const Tap& tap : taps) {
        step.targets.push_back({tap.column, tap.row, tap.nextColumn, tap.nextRow});
        // Without litCells, exactly the cells to tap are lit. With neither taps nor litCells, the
        // step has no cells of its own and relies on the next cells given by the step before.
        if (litCells.empty())
            step.cells.push_back({tap.column, tap.row});
    }
    return step;
}

/// Returns a step that tells something until the player taps anywhere, optionally with a frame around a node
/// of the level screen.
s_tutorial_step onScreen(const char* textKey, float textHeight, const char* nodeName = "",
                         const engine::Size& holeSize = {}) {
    return {
        .kind = 0,
        .targets = {{360, 1060, -1, 0}},
        .textKey = textKey,
        .textPos = {360, textHeight},
        .showContinue = true,
        .nodeName = nodeName,
        .holeSize = holeSize,
    };
}

const Steps TUTORIAL_LEVEL_1 = {
    onBoard("tutorial_1_1", 330, {{1, 1}, {2, 1}}),
    onScreen("tutorial_1_2", 792, "goal_pos", {380, 144}),
};

// All five cells lead to row 3 in their own column: a tap on (3, 2) makes (3, 3) the cell for the
// second step, which lists none itself. The third step brings its own six cells.
const Steps TUTORIAL_LEVEL_2 = {
    onBoard("tutorial_2_1", 330, {{3, 2, 3, 3}, {4, 2, 4, 3}, {2, 3, 2, 3}, {3, 3, 3, 3}, {4, 3, 4, 3}}),
    onBoard("tutorial_2_2", 330),
    onBoard("tutorial_2_3", 330, {{2, 4}, {3, 4}, {4, 4}, {2, 5}, {3, 5}, {4, 5}}),
};

const Steps TUTORIAL_LEVEL_3 = {
    onBoard(
        "tutorial_3_1", 330,
        {{4, 1, 4, 3}, {2, 2, 2, 3}, {3, 2, 3, 3}, {4, 2, 4, 3}, {2, 3, 2, 3}, {3, 3, 3, 3}, {4, 3, 4, 3}}),
    onBoard("tutorial_3_2", 330),
};

// Four cells are lit, but only the two in row 2 accept a tap.
const Steps TUTORIAL_LEVEL_4 = {
    onBoard("tutorial_4_1", 330, {{2, 2}, {3, 2}}, {{2, 2}, {3, 2}, {2, 3}, {3, 3}}),
};

const Steps TUTORIAL_LEVEL_5 = {
    onBoard("tutorial_5_1", 330,
            {{3, 3, 3, 5},
             {4, 3, 4, 5},
             {5, 3, 5, 5},
             {3, 4, 3, 5},
             {4, 4, 4, 5},
             {5, 4, 5, 5},
             {3, 5, 3, 5},
             {4, 5, 4, 5},
             {5, 5, 5, 5}}),
    onBoard("tutorial_5_2", 792),
};

const Steps TUTORIAL_LEVEL_6 = {
    onBoard("tutorial_6_1", 330, {{3, 4}, {4, 4}}),
    onScreen("tutorial_6_2", 792),
};

const Steps TUTORIAL_LEVEL_9 = {
    onBoard("tutorial_9_1", 330, {{4, 2}, {4, 3}}),
};

const Steps TUTORIAL_LEVEL_161 = {
    onBoard("tutorial_161_1", 330, {{3, 3}, {4, 3}}),
};

const Steps TUTORIAL_LEVEL_1_C = {
    onBoard("tutorial_1_1_C", 330, {{3, 2}, {4, 2}}, {{3, 2}, {4, 2}, {3, 3}, {4, 3}, {3, 4}, {4, 4}}),
    onScreen("tutorial_1_2_C", 560),
};

// The three texts are also used by TUTORIAL_LEVEL_2 and TUTORIAL_LEVEL_2_E, so rewording one
// changes it in all these tables.
const Steps TUTORIAL_LEVEL_4_C = {
    onBoard("tutorial_2_1", 560, {{4, 0, 4, 2}, {5, 0, 5, 2}, {3, 1, 3, 2}, {4, 1, 4, 2}, {5, 1, 5, 2}}),
    onBoard("tutorial_2_2", 500),
    onBoard("tutorial_2_3", 330, {{3, 4}, {4, 4}, {5, 4}, {3, 5}, {4, 5}, {5, 5}}),
};

// (4, 0) is lit as well, but it is not a target.
const Steps TUTORIAL_LEVEL_5_C = {
    onBoard("tutorial_9_1", 500, {{4, 1}, {4, 2}}, {{4, 0}, {4, 1}, {4, 2}}),
};

const Steps TUTORIAL_LEVEL_7_C = {
    onBoard(
        "tutorial_3_1", 330,
        {{2, 1, 2, 4}, {1, 2, 1, 4}, {2, 2, 2, 4}, {3, 2, 3, 4}, {1, 3, 1, 4}, {2, 3, 2, 4}, {3, 3, 3, 4}}),
    onBoard("tutorial_3_2", 330),
};

// Columns 3 and 5 lead to row 3, but column 4 leads to (4, 2). Both tables that use this step
// follow it with one that has (4, 3) as its own target.
const s_tutorial_step groupOfNine = onBoard("tutorial_5_1", 330,
                                            {{3, 0, 3, 3},
                                             {4, 0, 4, 2},
                                             {5, 0, 5, 3},
                                             {3, 1, 3, 3},
                                             {4, 1, 4, 2},
                                             {5, 1, 5, 3},
                                             {3, 2, 3, 3},
                                             {4, 2, 4, 2},
                                             {5, 2, 5, 3}});

const Steps TUTORIAL_LEVEL_22_C = {
    groupOfNine,
    onBoard("tutorial_6_2", 330, {{4, 3}}),
};

const Steps TUTORIAL_LEVEL_1_E = {
    onBoard("tutorial_1_1_B", 330, {{3, 3}, {4, 3}}),
    onScreen("tutorial_1_2_B", 792, "goal_pos", {380, 144}),
};

// Has the same cells and texts as TUTORIAL_LEVEL_4_C, with other text heights in the first two
// steps.
const Steps TUTORIAL_LEVEL_2_E = {
    onBoard("tutorial_2_1", 330, {{4, 0, 4, 2}, {5, 0, 5, 2}, {3, 1, 3, 2}, {4, 1, 4, 2}, {5, 1, 5, 2}}),
    onBoard("tutorial_2_2", 330),
    onBoard("tutorial_2_3", 330, {{3, 4}, {4, 4}, {5, 4}, {3, 5}, {4, 5}, {5, 5}}),
};

const Steps TUTORIAL_LEVEL_3_E = {
    onBoard("tutorial_9_1", 330, {{4, 1}, {4, 2}}),
};

const Steps TUTORIAL_LEVEL_8_E = {
    onBoard(
        "tutorial_3_1", 330,
        {{4, 0, 4, 3}, {3, 1, 3, 3}, {4, 1, 4, 3}, {5, 1, 5, 3}, {3, 2, 3, 3}, {4, 2, 4, 3}, {5, 2, 5, 3}}),
    onBoard("tutorial_3_2", 330),
};

const Steps TUTORIAL_LEVEL_11_E = {
    groupOfNine,
    onBoard("tutorial_11_1_B", 360, {{4, 3}}),
};

}  // namespace

// New entries must keep the ascending order of levels. Each entry holds its own copy of the steps,
// and level 161 uses the same table in all three lists.
const std::vector<s_tutorial_info> GAME_TUTORIAL_INFO = {
    {1, TUTORIAL_LEVEL_1}, {2, TUTORIAL_LEVEL_2}, {3, TUTORIAL_LEVEL_3}, {4, TUTORIAL_LEVEL_4},
    {5, TUTORIAL_LEVEL_5}, {6, TUTORIAL_LEVEL_6}, {9, TUTORIAL_LEVEL_9}, {161, TUTORIAL_LEVEL_161},
};

const std::vector<s_tutorial_info> GAME_TUTORIAL_INFO_C = {
    {1, TUTORIAL_LEVEL_1_C}, {4, TUTORIAL_LEVEL_4_C},   {5, TUTORIAL_LEVEL_5_C},
    {7, TUTORIAL_LEVEL_7_C}, {22, TUTORIAL_LEVEL_22_C}, {161, TUTORIAL_LEVEL_161},
};

const std::vector<s_tutorial_info> GAME_TUTORIAL_INFO_E = {
    {1, TUTORIAL_LEVEL_1_E}, {2, TUTORIAL_LEVEL_2_E},   {3, TUTORIAL_LEVEL_3_E},
    {8, TUTORIAL_LEVEL_8_E}, {11, TUTORIAL_LEVEL_11_E}, {161, TUTORIAL_LEVEL_161},
};

const std::vector<s_guide_info> GAME_GUIDE_INFO;
