#include "Classes/UI/map/MapLayout.h"

#include <algorithm>
#include <numeric>

#include "Classes/game/MapTables.h"

namespace map_layout {
namespace {

/// Every kind of page but the foot appears once in a cycle.
int pagesPerCycle() {
    return map_cell_len() - 1;
}

/// Sums a table that is indexed by kind over all the pages below the page `index`.
int sumBelow(const int* table, int64_t index) {
    if (index == 0)
        return 0;
    const int cycles = static_cast<int>((index - 1) / pagesPerCycle());
    const int perCycle = std::accumulate(table + 1, table + map_cell_len(), 0);
    return cycles * perCycle + std::accumulate(table, table + kindOfPage(index), 0);
}

}  // namespace

int kindOfPage(int64_t index) {
    return index == 0 ? 0 : static_cast<int>((index - 1) % pagesPerCycle()) + 1;
}

int firstLevelOfPage(int64_t index) {
    return sumBelow(MAP_CELL_LEVELS, index) + 1;
}

int pageOfLevel(int level) {
    const int levelsPerCycle = sumBelow(MAP_CELL_LEVELS, map_cell_len());
    int page = (level - 1) / levelsPerCycle * pagesPerCycle();
    for (int rest = (level - 1) % levelsPerCycle, kind = 1; rest >= 0; rest -= MAP_CELL_LEVELS[kind++])
        page++;
    return page;
}

engine::Vec2 positionOfLevel(int level) {
    level = std::max(level, 1);
    const int page = pageOfLevel(level);
    const int kind = kindOfPage(page);
    const std::vector<engine::Vec2> places = readLevelPlaces(kind);
    const auto onPage = static_cast<size_t>(level - firstLevelOfPage(page));
    const engine::Vec2 middle(design.width / 2, static_cast<float>(MAP_CELL_HEIGHT[kind]) / 2);
    const engine::Vec2 bottom(0, static_cast<float>(sumBelow(MAP_CELL_HEIGHT, page)));
    return bottom + (onPage < places.size() ? places[onPage] : middle);
}

}  // namespace map_layout
