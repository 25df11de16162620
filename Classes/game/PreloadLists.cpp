/*
 * Defines the file names of the textures and sounds that are loaded ahead of play.
 */
#include "Classes/game/PreloadLists.h"

// The extern declaration in the header gives this constexpr array external linkage; without it,
// the array would be private to this file. The size is part of the type, so it must match there
// too.
constexpr std::array<const char*, 8> PRELOAD_PLISTS = {
    "img_game_ads.webp", "img_game_common.webp", "img_game_loading.webp", "img_ig_boost.webp",
    "img_ig_candy.png",  "img_ig_candy2.png",    "img_ig_ui.webp",        "img_plist_efx.webp",
};

constexpr std::array<const char*, 11> PRELOAD_EFFECT = {
    "sound_efx_rocket.mp3",          "sound_efx_bomb.mp3",
    "sound_efx_bigcross.mp3",        "sound_efx_bigbomb.mp3",
    "sound_efx_rainbow_1.mp3",       "sound_efx_rainbow_2.mp3",
    "sound_efx_killall.mp3",         "sound_candy_merge_hor.mp3",
    "sound_candy_merge_ver.mp3",     "sound_candy_merge_bomb.mp3",
    "sound_candy_merge_rainbow.mp3",
};

std::vector<const char*> PRELOAD_EFFECT_1 = {
    "sound_game_targetTip.mp3",    "sound_die_candy_normal.mp3", "sound_bonustime.mp3",
    "sound_game_collect_done.mp3", "sound_game_collect.mp3",     "sound_play_moveWrong.mp3",
};
