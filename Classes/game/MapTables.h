#pragma once

/// The level map is a strip of pages, each a file "map_KIND.tmx". Kind 0 stands once at the bottom; kinds 1
/// to 13 above it make a circle that repeats upwards. Both tables go by kind: levels on the page, and its
/// height in pixels.
extern const int MAP_CELL_LEVELS[14];
extern const int MAP_CELL_HEIGHT[14];
int map_cell_len();

/// The kind of a level: 1 normal, 2 filbert, 3 monster. Read from the content file "level_types.txt"; a level
/// that does not stand there is a normal one.
int levelsType(int levelId);
