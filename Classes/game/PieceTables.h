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
/// The name of each group of spawn rules, by the index that levels store.
extern const std::array<const char*, 8> RULE_NAME;

/// Piece types that go in the layer of ordinary pieces, regardless of their sprite sheet or atlas.
extern const int FORCE_LY_CANDY_NORMAL[6];
int force_ly_candy_normal_len();

/// The goal kind of each drop item, by the item's data value.
extern const int WIN_CANDY_DROP[9];
int win_candy_drop_len();

/// Piece types that the swap booster may pick up.
extern const int BOOST_GLOVE_MATH_CANDY_TYPE_ARRAY[13];
int boost_glove_math_candy_type_array_len();

/// Piece types that the one-colour booster clears.
extern const int BOOST_STRAW_MATH_CANDY_TYPE_ARRAY[5];
int boost_straw_math_candy_type_array_len();

/// Piece types that a reshuffle moves.
extern const int REROLL_CANDY_TYPE_ARRAY[7];
int reroll_candy_type_array_len();

/// Piece types drawn in front of all others.
extern const int CANDY_NODE_FRONT[24];
int candy_node_front_len();

/// Levels at which the map offers the gift of pre-level boosters.
extern const int BOOST_OUT_GIFT_JIGSAW_LV[3];
int boost_out_gift_jigsaw_lv_len();

/// Levels that award a fragment of the gift of in-level boosters. From the last of them on, every level
/// starts with such a booster.
extern const int BOOST_IN_GIFT_SUIPIAN[3];
int boost_in_gift_suipian_len();

/// Levels that award a fragment of the gift of pre-level boosters.
extern const int BOOST_OUT_GIFT_SUIPIAN[3];
int boost_out_gift_suipian_len();

/// A reward of boosters of one type. The code that awards it picks a random count from
/// `minimum` to `maximum`.
struct s_boost_cfg {
    /// An index into BOOST_CCBI.
    int type;
    int minimum;
    int maximum;
    /// Always 1.
    float weight;
    int count;
};

/// The possible gifts of a pre-level booster.
extern const std::array<s_boost_cfg, 4> DEFAULT_BOOST_GIFT;
/// The possible in-level boosters that a level starts with.
extern const std::array<s_boost_cfg, 4> DEFAULT_BOOST_GIFTBAG;
