#pragma once

#include <array>

// Lookup tables for piece types, goal kinds and booster types.

/// The image of each goal kind.
extern const std::array<const char*, 68> GOAL_IMG_MATCH;
/// The sprite sheet or skeleton atlas that each piece type is drawn from. Pieces with the same one share a
/// layer.
extern const std::array<const char*, 63> CANDY_TEXTURE_NAME;
/// The scene file that shows each booster type.
extern const std::array<const char*, 12> BOOST_CCBI;

/// Levels at which the map offers the gift of pre-level boosters.
inline constexpr int BOOST_OUT_GIFT_JIGSAW_LV[] = {2, 3, 7};
/// Levels that award a fragment of the gift of pre-level boosters. The last one completes it, and from there
/// on each level's pop-up has such a gift.
inline constexpr int BOOST_OUT_GIFT_SUIPIAN[] = {4, 6, 8};
inline constexpr int outGiftLevel = BOOST_OUT_GIFT_SUIPIAN[2];
/// Levels that award a fragment of the gift of in-level boosters. The last one completes it, and from there
/// on every level starts with such a booster.
inline constexpr int BOOST_IN_GIFT_SUIPIAN[] = {9, 10, 14};
inline constexpr int inGiftLevel = BOOST_IN_GIFT_SUIPIAN[2];

/// A reward of boosters of one type. The code that awards it picks a random count from
/// `minimum` to `maximum`.
struct s_boost_cfg {
    /// An index into BOOST_CCBI.
    int type;
    int minimum;
    int maximum;
    int count = 0;
};

/// The possible gifts of a pre-level booster.
inline constexpr s_boost_cfg DEFAULT_BOOST_GIFT[] = {
    {.type = 0, .minimum = 1, .maximum = 3},
    {.type = 1, .minimum = 1, .maximum = 1},
    {.type = 2, .minimum = 1, .maximum = 1},
    {.type = 3, .minimum = 1, .maximum = 2},
};
/// The possible in-level boosters that a level starts with.
inline constexpr s_boost_cfg DEFAULT_BOOST_GIFTBAG[] = {
    {.type = 6, .minimum = 1, .maximum = 1},
    {.type = 5, .minimum = 1, .maximum = 1},
    {.type = 4, .minimum = 1, .maximum = 1},
    {.type = 7, .minimum = 1, .maximum = 2},
};
