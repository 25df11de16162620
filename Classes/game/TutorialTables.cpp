#include "Classes/game/TutorialTables.h"

namespace {

using Steps = std::vector<s_tutorial_step>;

const Steps TUTORIAL_LEVEL_1 = {
    {
        .kind = 3,
        .taps = {{1, 1, -1, 0}, {2, 1, -1, 0}},
        .highlightedCells = {{1, 1}, {2, 1}},
        .textKey = "tutorial_1_1",
        .descriptionPosition = {360, 330},
    },
    {
        .kind = 0,
        .taps = {{360, 1060, -1, 0}},
        .textKey = "tutorial_1_2",
        .descriptionPosition = {360, 792},
        .hint = true,
        .anchorNode = "goal_pos",
        .anchorSize = {380, 144},
    },
};

const Steps TUTORIAL_LEVEL_2 = {
    {
        .kind = 3,
        .taps = {{3, 2, 3, 3}, {4, 2, 4, 3}, {2, 3, 2, 3}, {3, 3, 3, 3}, {4, 3, 4, 3}},
        .highlightedCells = {{3, 2}, {4, 2}, {2, 3}, {3, 3}, {4, 3}},
        .textKey = "tutorial_2_1",
        .descriptionPosition = {360, 330},
    },
    {
        .kind = 3,
        .textKey = "tutorial_2_2",
        .descriptionPosition = {360, 330},
    },
    {
        .kind = 3,
        .taps = {{2, 4, -1, 0}, {3, 4, -1, 0}, {4, 4, -1, 0}, {2, 5, -1, 0}, {3, 5, -1, 0}, {4, 5, -1, 0}},
        .highlightedCells = {{2, 4}, {3, 4}, {4, 4}, {2, 5}, {3, 5}, {4, 5}},
        .textKey = "tutorial_2_3",
        .descriptionPosition = {360, 330},
    },
};

const Steps TUTORIAL_LEVEL_3 = {
    {
        .kind = 3,
        .taps = {{4, 1, 4, 3},
                 {2, 2, 2, 3},
                 {3, 2, 3, 3},
                 {4, 2, 4, 3},
                 {2, 3, 2, 3},
                 {3, 3, 3, 3},
                 {4, 3, 4, 3}},
        .highlightedCells = {{4, 1}, {2, 2}, {3, 2}, {4, 2}, {2, 3}, {3, 3}, {4, 3}},
        .textKey = "tutorial_3_1",
        .descriptionPosition = {360, 330},
    },
    {
        .kind = 3,
        .textKey = "tutorial_3_2",
        .descriptionPosition = {360, 330},
    },
};

const Steps TUTORIAL_LEVEL_4 = {
    {
        .kind = 3,
        .taps = {{2, 2, -1, 0}, {3, 2, -1, 0}},
        .highlightedCells = {{2, 2}, {3, 2}, {2, 3}, {3, 3}},
        .textKey = "tutorial_4_1",
        .descriptionPosition = {360, 330},
    },
};

const Steps TUTORIAL_LEVEL_5 = {
    {
        .kind = 3,
        .taps = {{3, 3, 3, 5},
                 {4, 3, 4, 5},
                 {5, 3, 5, 5},
                 {3, 4, 3, 5},
                 {4, 4, 4, 5},
                 {5, 4, 5, 5},
                 {3, 5, 3, 5},
                 {4, 5, 4, 5},
                 {5, 5, 5, 5}},
        .highlightedCells = {{3, 3}, {4, 3}, {5, 3}, {3, 4}, {4, 4}, {5, 4}, {3, 5}, {4, 5}, {5, 5}},
        .textKey = "tutorial_5_1",
        .descriptionPosition = {360, 330},
    },
    {
        .kind = 3,
        .textKey = "tutorial_5_2",
        .descriptionPosition = {360, 792},
    },
};

const Steps TUTORIAL_LEVEL_6 = {
    {
        .kind = 3,
        .taps = {{3, 4, -1, 0}, {4, 4, -1, 0}},
        .highlightedCells = {{3, 4}, {4, 4}},
        .textKey = "tutorial_6_1",
        .descriptionPosition = {360, 330},
    },
    {
        .kind = 0,
        .textKey = "tutorial_6_2",
        .descriptionPosition = {360, 792},
        .hint = true,
    },
};

const Steps TUTORIAL_LEVEL_9 = {
    {
        .kind = 3,
        .taps = {{4, 2, -1, 0}, {4, 3, -1, 0}},
        .highlightedCells = {{4, 2}, {4, 3}},
        .textKey = "tutorial_9_1",
        .descriptionPosition = {360, 330},
    },
};

const Steps TUTORIAL_LEVEL_161 = {
    {
        .kind = 3,
        .taps = {{3, 3, -1, 0}, {4, 3, -1, 0}},
        .highlightedCells = {{3, 3}, {4, 3}},
        .textKey = "tutorial_161_1",
        .descriptionPosition = {360, 330},
    },
};

const Steps TUTORIAL_LEVEL_1_C = {
    {
        .kind = 3,
        .taps = {{3, 2, -1, 0}, {4, 2, -1, 0}},
        .highlightedCells = {{3, 2}, {4, 2}, {3, 3}, {4, 3}, {3, 4}, {4, 4}},
        .textKey = "tutorial_1_1_C",
        .descriptionPosition = {360, 330},
    },
    {
        .kind = 0,
        .taps = {{360, 1060, -1, 0}},
        .textKey = "tutorial_1_2_C",
        .descriptionPosition = {360, 560},
        .hint = true,
    },
};

const Steps TUTORIAL_LEVEL_4_C = {
    {
        .kind = 3,
        .taps = {{4, 0, 4, 2}, {5, 0, 5, 2}, {3, 1, 3, 2}, {4, 1, 4, 2}, {5, 1, 5, 2}},
        .highlightedCells = {{4, 0}, {5, 0}, {3, 1}, {4, 1}, {5, 1}},
        .textKey = "tutorial_2_1",
        .descriptionPosition = {360, 560},
    },
    {
        .kind = 3,
        .textKey = "tutorial_2_2",
        .descriptionPosition = {360, 500},
    },
    {
        .kind = 3,
        .taps = {{3, 4, -1, 0}, {4, 4, -1, 0}, {5, 4, -1, 0}, {3, 5, -1, 0}, {4, 5, -1, 0}, {5, 5, -1, 0}},
        .highlightedCells = {{3, 4}, {4, 4}, {5, 4}, {3, 5}, {4, 5}, {5, 5}},
        .textKey = "tutorial_2_3",
        .descriptionPosition = {360, 330},
    },
};

const Steps TUTORIAL_LEVEL_5_C = {
    {
        .kind = 3,
        .taps = {{4, 1, -1, 0}, {4, 2, -1, 0}},
        .highlightedCells = {{4, 0}, {4, 1}, {4, 2}},
        .textKey = "tutorial_9_1",
        .descriptionPosition = {360, 500},
    },
};

const Steps TUTORIAL_LEVEL_7_C = {
    {
        .kind = 3,
        .taps = {{2, 1, 2, 4},
                 {1, 2, 1, 4},
                 {2, 2, 2, 4},
                 {3, 2, 3, 4},
                 {1, 3, 2, 4},
                 {2, 3, 2, 4},
                 {3, 3, 3, 4}},
        .highlightedCells = {{2, 1}, {1, 2}, {2, 2}, {3, 2}, {1, 3}, {2, 3}, {3, 3}},
        .textKey = "tutorial_3_1",
        .descriptionPosition = {360, 330},
    },
    {
        .kind = 3,
        .textKey = "tutorial_3_2",
        .descriptionPosition = {360, 330},
    },
};

const Steps TUTORIAL_LEVEL_22_C = {
    {
        .kind = 3,
        .taps = {{3, 0, 3, 3},
                 {4, 0, 4, 2},
                 {5, 0, 5, 3},
                 {3, 1, 3, 3},
                 {4, 1, 4, 2},
                 {5, 1, 5, 3},
                 {3, 2, 3, 3},
                 {4, 2, 4, 2},
                 {5, 2, 5, 3}},
        .highlightedCells = {{3, 0}, {4, 0}, {5, 0}, {3, 1}, {4, 1}, {5, 1}, {3, 2}, {4, 2}, {5, 2}},
        .textKey = "tutorial_5_1",
        .descriptionPosition = {360, 330},
    },
    {
        .kind = 3,
        .taps = {{4, 3, -1, 0}},
        .highlightedCells = {{4, 3}},
        .textKey = "tutorial_6_2",
        .descriptionPosition = {360, 330},
    },
};

const Steps TUTORIAL_LEVEL_1_E = {
    {
        .kind = 3,
        .taps = {{3, 3, -1, 0}, {4, 3, -1, 0}},
        .highlightedCells = {{3, 3}, {4, 3}},
        .textKey = "tutorial_1_1_B",
        .descriptionPosition = {360, 330},
    },
    {
        .kind = 0,
        .taps = {{360, 1060, -1, 0}},
        .textKey = "tutorial_1_2_B",
        .descriptionPosition = {360, 792},
        .hint = true,
        .anchorNode = "goal_pos",
        .anchorSize = {380, 144},
    },
};

const Steps TUTORIAL_LEVEL_2_E = {
    {
        .kind = 3,
        .taps = {{4, 0, 4, 2}, {5, 0, 5, 2}, {3, 1, 3, 2}, {4, 1, 4, 2}, {5, 1, 5, 2}},
        .highlightedCells = {{4, 0}, {5, 0}, {3, 1}, {4, 1}, {5, 1}},
        .textKey = "tutorial_2_1",
        .descriptionPosition = {360, 330},
    },
    {
        .kind = 3,
        .textKey = "tutorial_2_2",
        .descriptionPosition = {360, 330},
    },
    {
        .kind = 3,
        .taps = {{3, 4, -1, 0}, {4, 4, -1, 0}, {5, 4, -1, 0}, {3, 5, -1, 0}, {4, 5, -1, 0}, {5, 5, -1, 0}},
        .highlightedCells = {{3, 4}, {4, 4}, {5, 4}, {3, 5}, {4, 5}, {5, 5}},
        .textKey = "tutorial_2_3",
        .descriptionPosition = {360, 330},
    },
};

const Steps TUTORIAL_LEVEL_3_E = {
    {
        .kind = 3,
        .taps = {{4, 1, -1, 0}, {4, 2, -1, 0}},
        .highlightedCells = {{4, 1}, {4, 2}},
        .textKey = "tutorial_9_1",
        .descriptionPosition = {360, 330},
    },
};

const Steps TUTORIAL_LEVEL_8_E = {
    {
        .kind = 3,
        .taps = {{4, 0, 4, 3},
                 {3, 1, 3, 3},
                 {4, 1, 4, 3},
                 {5, 1, 5, 3},
                 {3, 2, 3, 3},
                 {4, 2, 4, 3},
                 {5, 2, 5, 3}},
        .highlightedCells = {{4, 0}, {3, 1}, {4, 1}, {5, 1}, {3, 2}, {4, 2}, {5, 2}},
        .textKey = "tutorial_3_1",
        .descriptionPosition = {360, 330},
    },
    {
        .kind = 3,
        .textKey = "tutorial_3_2",
        .descriptionPosition = {360, 330},
    },
};

const Steps TUTORIAL_LEVEL_11_E = {
    {
        .kind = 3,
        .taps = {{3, 0, 3, 3},
                 {4, 0, 4, 2},
                 {5, 0, 5, 3},
                 {3, 1, 3, 3},
                 {4, 1, 4, 2},
                 {5, 1, 5, 3},
                 {3, 2, 3, 3},
                 {4, 2, 4, 2},
                 {5, 2, 5, 3}},
        .highlightedCells = {{3, 0}, {4, 0}, {5, 0}, {3, 1}, {4, 1}, {5, 1}, {3, 2}, {4, 2}, {5, 2}},
        .textKey = "tutorial_5_1",
        .descriptionPosition = {360, 330},
    },
    {
        .kind = 3,
        .taps = {{4, 3, -1, 0}},
        .highlightedCells = {{4, 3}},
        .textKey = "tutorial_11_1_B",
        .descriptionPosition = {360, 360},
    },
};

}  // namespace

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
