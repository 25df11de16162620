#pragma once

/// The type of a piece, as levels store it. A level writes a 2 x 2 piece as four consecutive codes: top left,
/// top right, bottom left and bottom right. The live piece reports the third, so that is the one named here.
/// A code is at most 62. 4 and 26 are free.
enum CANDY_TYPE : int {
    CANDY_TYPE_NONE = 0,
    CANDY_TYPE_NORMAL = 1,
    /// The striped pieces, which clear a row or a column.
    CANDY_TYPE_HOR = 2,
    CANDY_TYPE_VER = 3,
    CANDY_TYPE_BOMB = 5,
    /// The colour bomb.
    CANDY_TYPE_RAINBOW = 6,
    CANDY_TYPE_DOUGHNUT = 7,
    /// A box that holds a pearl.
    CANDY_TYPE_BOX = 8,
    CANDY_TYPE_BIRD = 9,
    /// A crate.
    CANDY_TYPE_COCO = 10,
    /// An animal that has to reach an exit.
    CANDY_TYPE_FILBERT = 11,
    CANDY_TYPE_CLOCK = 12,
    /// The gold box, 2 x 2.
    CANDY_TYPE_CHEST = 15,
    CANDY_TYPE_MELON = 17,
    /// 2 x 2.
    CANDY_TYPE_MELON_BIG = 20,
    /// Snow, a bell in snow, grass, or a rabbit on grass.
    CANDY_TYPE_SNOW = 22,
    CANDY_TYPE_CAGE = 23,
    CANDY_TYPE_PEARL_BOX = 24,
    CANDY_TYPE_PUZZLE = 25,
    /// The eating flower: one cell or, with a part index in the data word, 2 x 2.
    CANDY_TYPE_ICE_EAT = 27,
    /// The hive.
    CANDY_TYPE_TOASTER = 28,
    /// The ghost.
    CANDY_TYPE_PIGGY = 29,
    /// The windmill.
    CANDY_TYPE_DIAMOND = 30,
    CANDY_TYPE_PACMAN = 31,
    CANDY_TYPE_HAT = 32,
    CANDY_TYPE_GIFT = 33,
    CANDY_TYPE_DOUGHNUT_MAKER = 34,
    /// The washer or the soap.
    CANDY_TYPE_WASHER = 35,
    /// The candle.
    CANDY_TYPE_UFO = 36,
    /// The mushroom tree.
    CANDY_TYPE_EGG_MAKER = 37,
    /// The large animal, 2 x 2.
    CANDY_TYPE_FILBERT_BIG = 40,
    /// 2 x 2.
    CANDY_TYPE_FLOWER_BIG = 44,
    CANDY_TYPE_LEAF = 46,
    CANDY_TYPE_CANDYJAR = 47,
    /// The mushroom.
    CANDY_TYPE_EGG = 48,
    /// 2 x 2.
    CANDY_TYPE_MONSTER_BIG = 51,
    CANDY_TYPE_MONSTER = 53,
    /// 2 x 2.
    CANDY_TYPE_NEST = 56,
    /// The stage with four ghosts, 2 x 2.
    CANDY_TYPE_PIGGY_BIG = 60,
    /// The 3 x 3 animal. A level writes it as this code with a part index in the data word.
    CANDY_TYPE_SUPER_BIG = 62,
};

enum CANDY_COLOR : int {
    /// Where a rule asks for a colour, this stands for any.
    CANDY_COLOR_NONE = 0,
    CANDY_COLOR_RED = 1,
    CANDY_COLOR_YELLOW = 2,
    CANDY_COLOR_BLUE = 3,
    CANDY_COLOR_GREEN = 4,
    CANDY_COLOR_PURPLE = 5,
    CANDY_COLOR_PINK = 6,
    /// Only for crates.
    CANDY_COLOR_SILVER = 7,
};

/// Whether a piece takes part in the level. Most types register with their controller only when they do.
enum CANDY_FAKE : int {
    CANDY_FAKE_NONE = 0,
    /// A copy that is only shown.
    CANDY_FAKE_COPY = 1,
    /// A piece that the level has counted already: an animal that leaves its cage.
    CANDY_FAKE_REPLACEMENT = 2,
};

/// Returns whether `color` is one of the six colours of ordinary pieces.
constexpr bool isOrdinaryColor(CANDY_COLOR color) {
    return color >= CANDY_COLOR_RED && color <= CANDY_COLOR_PINK;
}
