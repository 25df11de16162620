#pragma once

#include <array>

// What belongs to the codes of pieces, goals and boosters.

/// The picture of each goal kind.
extern const std::array<const char*, 68> GOAL_IMG_MATCH;
/// The sprite sheet or skeleton atlas that each piece type is drawn from. Pieces with the same one share a
/// layer.
extern const std::array<const char*, 63> CANDY_TEXTURE_NAME;
/// The scene that shows each booster type.
extern const std::array<const char*, 12> BOOST_CCBI;
/// The name of each group of spawn rules, by the index that levels store.
extern const std::array<const char*, 8> RULE_NAME;

/// Piece types that belong into the layer of ordinary pieces, whatever they are drawn from.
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

/// Levels at which the map offers the gift of boosters to start with.
extern const int BOOST_OUT_GIFT_JIGSAW_LV[3];
int boost_out_gift_jigsaw_lv_len();

/// Levels that give a piece of the gift of boosters for within a level. From the last one on, each level
/// starts with such a booster.
extern const int BOOST_IN_GIFT_SUIPIAN[3];
int boost_in_gift_suipian_len();

/// Levels that give a piece of the gift of boosters to start with.
extern const int BOOST_OUT_GIFT_SUIPIAN[3];
int boost_out_gift_suipian_len();

/// Boosters of one type, to be handed out. Whoever does so draws the count from `minimum` to `maximum`.
struct s_boost_cfg {
    /// Index of BOOST_CCBI.
    int type;
    int minimum;
    int maximum;
    /// 1 everywhere.
    float weight;
    int count;
};

/// The gift of a booster to start with is one of these.
extern const std::array<s_boost_cfg, 4> DEFAULT_BOOST_GIFT;
/// The booster that a level starts with is one of these.
extern const std::array<s_boost_cfg, 4> DEFAULT_BOOST_GIFTBAG;
