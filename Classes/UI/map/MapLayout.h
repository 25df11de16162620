#pragma once

#include <cstdint>

#include "engine/math/Geometry.h"

/// Where the pages and levels of the map are. Pages are indexed from the foot of the map, which is page 0;
/// see MapTables.h for their kinds. None of these functions costs more for a higher level.
namespace map_layout {

/// The size that the map is designed for. Every page has this width.
inline constexpr engine::Size design{768, 1136};

int kindOfPage(int64_t index);
/// Returns the number of levels on one cycle of pages.
int levelsPerCycle();
/// Returns the number of the first level on the page.
int firstLevelOfPage(int64_t index);
/// Returns the index of the page that holds `level`, which must be 1 or more.
int pageOfLevel(int level);

/// Returns the lower left corner of the level's object, measured from the foot of the map. A level that its
/// page's file does not list lies in the middle of the page; a level below 1 lies where level 1 does.
engine::Vec2 positionOfLevel(int level);

}  // namespace map_layout
