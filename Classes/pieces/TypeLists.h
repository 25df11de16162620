#pragma once

#include "Classes/board/WinCandy.h"
#include "Classes/pieces/CandyType.h"

// Piece types that some rule treats alike.

/// These go in the layer of ordinary pieces, regardless of their sprite sheet or atlas.
inline constexpr CANDY_TYPE FORCE_LY_CANDY_NORMAL[] = {
    CANDY_TYPE_COCO,      CANDY_TYPE_CLOCK, CANDY_TYPE_CAGE,
    CANDY_TYPE_PEARL_BOX, CANDY_TYPE_GIFT,  CANDY_TYPE_CANDYJAR,
};
/// These stand out from the plain pieces; see BoardView::getCandyNodeType().
inline constexpr CANDY_TYPE CANDY_NODE_FRONT[] = {
    CANDY_TYPE_FLOWER_BIG, CANDY_TYPE_MELON_BIG,   CANDY_TYPE_NEST,    CANDY_TYPE_PIGGY_BIG,
    CANDY_TYPE_CHEST,      CANDY_TYPE_MONSTER_BIG, CANDY_TYPE_MONSTER, CANDY_TYPE_TOASTER,
    CANDY_TYPE_DIAMOND,    CANDY_TYPE_HOR,         CANDY_TYPE_VER,     CANDY_TYPE_BOMB,
    CANDY_TYPE_RAINBOW,    CANDY_TYPE_FILBERT,     CANDY_TYPE_EGG,     CANDY_TYPE_EGG_MAKER,
    CANDY_TYPE_SNOW,       CANDY_TYPE_BOX,         CANDY_TYPE_ICE_EAT, CANDY_TYPE_CANDYJAR,
    CANDY_TYPE_UFO,        CANDY_TYPE_WASHER,      CANDY_TYPE_PIGGY,   CANDY_TYPE_BIRD,
};
/// The swap booster may pick these up.
inline constexpr CANDY_TYPE BOOST_GLOVE_MATH_CANDY_TYPE_ARRAY[] = {
    CANDY_TYPE_NORMAL, CANDY_TYPE_CLOCK,   CANDY_TYPE_DIAMOND,  CANDY_TYPE_HOR,      CANDY_TYPE_VER,
    CANDY_TYPE_BOMB,   CANDY_TYPE_RAINBOW, CANDY_TYPE_DOUGHNUT, CANDY_TYPE_CANDYJAR, CANDY_TYPE_EGG,
    CANDY_TYPE_MELON,  CANDY_TYPE_FILBERT, CANDY_TYPE_UFO,
};
/// The one-colour booster clears these.
inline constexpr CANDY_TYPE BOOST_STRAW_MATH_CANDY_TYPE_ARRAY[] = {
    CANDY_TYPE_NORMAL, CANDY_TYPE_CLOCK, CANDY_TYPE_HOR, CANDY_TYPE_VER, CANDY_TYPE_BOMB,
};
/// A reshuffle moves these. The free code 4 gives a plain piece.
inline constexpr CANDY_TYPE REROLL_CANDY_TYPE_ARRAY[] = {
    CANDY_TYPE_NORMAL, CANDY_TYPE_HOR,     CANDY_TYPE_VER,   CANDY_TYPE{4},
    CANDY_TYPE_BOMB,   CANDY_TYPE_RAINBOW, CANDY_TYPE_CLOCK,
};

/// The goal of each animal, by its data word from 1 on.
inline constexpr WIN_CANDY WIN_CANDY_DROP[] = {
    WIN_CANDY_NONE,   WIN_CANDY_DROP_1, WIN_CANDY_DROP_2, WIN_CANDY_DROP_3, WIN_CANDY_DROP_4,
    WIN_CANDY_DROP_5, WIN_CANDY_DROP_6, WIN_CANDY_DROP_7, WIN_CANDY_DROP_8,
};
