#pragma once

/// The level map is a vertical strip of pages, each a file "map_KIND.tmx". Kind 0 appears once, at the
/// bottom; above it, kinds 1 to 13 repeat in a cycle. Both tables are indexed by kind, and give the number of
/// levels on the page and its height in pixels.
extern const int MAP_CELL_LEVELS[14];
extern const int MAP_CELL_HEIGHT[14];
int map_cell_len();

/// Returns the kind of a level: 1 normal, 2 filbert, 3 monster. The kinds are read from the content file
/// "level_types.txt"; a level that is not listed there is normal.
int levelsType(int levelId);
