#pragma once

#include <vector>

#include "engine/math/Geometry.h"

/// The level map is a vertical strip of pages, each a file "map_KIND.tmx". Kind 0 appears once, at the
/// bottom; above it, kinds 1 to 13 repeat in a cycle. Both tables are indexed by kind, and give the number of
/// levels on the page and its height in pixels.
extern const int MAP_CELL_LEVELS[14];
extern const int MAP_CELL_HEIGHT[14];
int map_cell_len();

/// Returns the place of each level on a page, lowest level first: the lower left corner of its object, from
/// the lower left corner of the page. The list is empty if the page's file cannot be read.
std::vector<engine::Vec2> readLevelPlaces(int kind);
/// The offset from a level's place to its button.
inline constexpr engine::Vec2 levelButtonOffset{57, 50};

/// The kinds of levels: those with animals that must reach an exit, those with monsters, and all others.
enum LevelKind : int { normalLevel = 1, animalLevel = 2, monsterLevel = 3 };
/// Returns the kind of a level, as the content file "level_types.txt" lists it. A level that is not listed
/// there is normal.
int levelsType(int levelId);
