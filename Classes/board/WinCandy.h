#pragma once

/// The kind of a goal, as levels store it. It is an index into GOAL_IMG_MATCH. Nothing counts for the values
/// that have no name; see isFreeGoalNumber().
enum WIN_CANDY : int {
    WIN_CANDY_NONE = -1,
    WIN_CANDY_RED = 0,
    WIN_CANDY_YELLOW = 1,
    WIN_CANDY_BLUE = 2,
    WIN_CANDY_GREEN = 3,
    WIN_CANDY_PURPLE = 4,
    WIN_CANDY_PINK = 5,
    WIN_CANDY_PAPER = 7,
    // The animals, by their data word; see WIN_CANDY_DROP.
    WIN_CANDY_DROP_1 = 8,
    WIN_CANDY_DROP_2 = 9,
    WIN_CANDY_DROP_3 = 10,
    WIN_CANDY_DROP_4 = 11,
    WIN_CANDY_DROP_5 = 12,
    WIN_CANDY_DOUGHNUT = 13,
    WIN_CANDY_COCO = 14,
    /// Striped pieces of both directions.
    WIN_CANDY_HV = 15,
    WIN_CANDY_LOCK = 16,
    WIN_CANDY_RAINBOW = 17,
    /// The birds of a nest.
    WIN_CANDY_NEST = 18,
    WIN_CANDY_BOMB = 19,
    WIN_CANDY_PUZZLE = 21,
    WIN_CANDY_PACMAN = 22,
    WIN_CANDY_SNOW = 23,
    WIN_CANDY_GRASS = 24,
    WIN_CANDY_ICE_EAT = 30,
    /// Single birds and candy jars.
    WIN_CANDY_CANDYJAR = 31,
    WIN_CANDY_COCO_COLOR = 32,
    WIN_CANDY_TOAST = 33,
    WIN_CANDY_PIGGY = 34,
    WIN_CANDY_SWAP_PIGGY = 35,
    WIN_CANDY_DIAMOND = 36,
    WIN_CANDY_DROP_6 = 43,
    WIN_CANDY_DROP_7 = 44,
    WIN_CANDY_DROP_8 = 45,
    WIN_CANDY_HAT = 46,
    WIN_CANDY_GIFT = 47,
    WIN_CANDY_EGG = 48,
    WIN_CANDY_UFO = 49,
    WIN_CANDY_COCO_SILVER = 50,
    WIN_CANDY_DROP_BIG_1 = 51,
    WIN_CANDY_DROP_BIG_2 = 52,
    WIN_CANDY_FLOWER_BIG = 53,
    /// Curtains and leaves.
    WIN_CANDY_CURTAIN = 54,
    WIN_CANDY_MONSTER_BIG_1 = 55,
    WIN_CANDY_MONSTER_BIG_2 = 56,
    WIN_CANDY_MONSTER_1 = 57,
    WIN_CANDY_MONSTER_2 = 58,
    /// The 3 x 3 animal, and large animals of any other kind.
    WIN_CANDY_DROP_BIG_3 = 59,
    WIN_CANDY_COIN = 60,
    WIN_CANDY_MELON = 61,
    WIN_CANDY_BELL = 62,
    WIN_CANDY_RABBIT = 63,
    WIN_CANDY_ICE_EAT_BIG = 64,
    WIN_CANDY_SOAP = 65,
    /// The pearls of boxes.
    WIN_CANDY_BALL = 66,
    /// Pearl boxes.
    WIN_CANDY_PEARL = 67,
};

/// Returns whether no kind of goal has this number. Levels lose such goals when they are loaded.
constexpr bool isFreeGoalNumber(int number) {
    return number == 6 || number == 20 || (number >= 25 && number <= 29) || (number >= 37 && number <= 42) ||
           number > WIN_CANDY_PEARL;
}
