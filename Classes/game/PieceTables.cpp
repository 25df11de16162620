#include "Classes/game/PieceTables.h"

// The number in front of each row is the goal kind of its first entry.
// clang-format off
constexpr std::array<const char*, 68> GOAL_IMG_MATCH = {
    /*  0 */ "goal_nor_red.png", "goal_nor_yellow.png", "goal_nor_blue.png", "goal_nor_green.png",
    /*  4 */ "goal_nor_violet.png", "goal_nor_orange.png", "goal_ginger.png", "goal_paper.png",
    /*  8 */ "goal_drop_1.png", "goal_drop_2.png", "goal_drop_3.png", "goal_drop_4.png",
    /* 12 */ "goal_drop_5.png", "goal_doughnut.png", "goal_coco.png", "goal_hv.png",
    /* 16 */ "goal_lock.png", "goal_rainbow.png", "goal_bird_color.png", "goal_bomb.png",
    /* 20 */ "goal_nor_red.png", "goal_puzzle.png", "goal_pacman.png", "goal_snow.png",
    /* 24 */ "goal_grass.png", "goal_nor_red.png", "goal_nor_red.png", "goal_nor_red.png",
    /* 28 */ "goal_nor_red.png", "goal_nor_red.png", "goal_iceeat.png", "goal_doughnut_color.png",
    /* 32 */ "goal_coco_color.png", "goal_toast.png", "goal_piggy.png", "goal_swappiggy.png",
    /* 36 */ "goal_variable.png", "goal_variable.png", "goal_variable.png", "goal_variable.png",
    /* 40 */ "goal_variable.png", "goal_variable.png", "goal_nor_red.png", "goal_drop_2.png",
    /* 44 */ "goal_drop_3.png", "goal_drop_4.png", "goal_hat.png", "goal_gift.png",
    /* 48 */ "goal_doughnut_data.png", "goal_ufo.png", "goal_coco_metal.png", "goal_drop_big_2.png",
    /* 52 */ "goal_drop_big_2.png", "goal_flower_big.png", "goal_curtain.png", "goal_monster_big_1.png",
    /* 56 */ "goal_monster_big_2.png", "goal_monster_1.png", "goal_monster_2.png", "goal_drop_big_3.png",
    /* 60 */ "goal_coin.png", "goal_melon.png", "goal_bell.png", "goal_rabbit.png",
    /* 64 */ "goal_iceeat_big.png", "goal_soap.png", "goal_ball.png", "goal_pearl.png",
};

// The number in front of each row is the piece type of its first entry.
constexpr std::array<const char*, 63> CANDY_TEXTURE_NAME = {
    /*  0 */ "img_ig_candy.plist", "img_ig_candy.plist", "Candy_super.atlas", "Candy_super.atlas",
    /*  4 */ "Candy_super.atlas", "Candy_super.atlas", "Candy_Init_6.atlas", "img_ig_candy.plist",
    /*  8 */ "img_ig_candy.plist", "Candy_Init_bird.atlas", "img_ig_candy.plist", "filbert_1.atlas",
    /* 12 */ "img_ig_candy.plist", "goldbox.atlas", "goldbox.atlas", "goldbox.atlas",
    /* 16 */ "goldbox.atlas", "img_ig_candy.plist", "melon.atlas", "melon.atlas",
    /* 20 */ "melon.atlas", "melon.atlas", "rabbit.atlas", "animalbox.atlas",
    /* 24 */ "pearlbox.atlas", "img_ig_candy.plist", "img_ig_candy.plist", "flowereating.atlas",
    /* 28 */ "hive.atlas", "butterfly.atlas", "windmill.atlas", "pacman.atlas",
    /* 32 */ "giftbox.atlas", "img_ig_candy.plist", "img_ig_candy.plist", "Candy_Init_35.atlas",
    /* 36 */ "Candy_Init_36.atlas", "mushroom.atlas", "panda.atlas", "panda.atlas",
    /* 40 */ "panda.atlas", "panda.atlas", "Candy_flower_big.atlas", "Candy_flower_big.atlas",
    /* 44 */ "Candy_flower_big.atlas", "Candy_flower_big.atlas", "img_ig_candy.plist", "img_ig_candy.plist",
    /* 48 */ "mushroom.atlas", "candy_monster_big.atlas", "candy_monster_big.atlas", "candy_monster_big.atlas",
    /* 52 */ "candy_monster_big.atlas", "candy_monster_small.atlas", "Candy_Init_bird.atlas", "Candy_Init_bird.atlas",
    /* 56 */ "Candy_Init_bird.atlas", "Candy_Init_bird.atlas", "butterfly.atlas", "butterfly.atlas",
    /* 60 */ "butterfly.atlas", "butterfly.atlas", "panda.atlas",
};
// clang-format on

// Indexed by booster type.
constexpr std::array<const char*, 12> BOOST_CCBI = {
    "Boost_Single.lumora",    "Boost_Hor.lumora",     "Boost_Ver.lumora",    "Boost_Change.lumora",
    "Boost_SameColor.lumora", "Boost_BigBoom.lumora", "Boost_Xcross.lumora", "Boost_Reroll.lumora",
    "Candy_Init_2.lumora",    "Candy_Init_2.lumora",  "Candy_Init_2.lumora", "Candy_Init_2.lumora",
};
