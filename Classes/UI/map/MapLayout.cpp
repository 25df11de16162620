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

/// Sums a table that is indexed by kind over the pages of a cycle.
int sumOfCycle(const int* table) {
    return std::accumulate(table + 1, table + map_cell_len(), 0);
}

/// Sums such a table over all the pages below the page `index`.
int sumBelow(const int* table, int64_t index) {
    if (index == 0)
        return 0;
    const int cycles = static_cast<int>((index - 1) / pagesPerCycle());
    return cycles * sumOfCycle(table) + std::accumulate(table, table + kindOfPage(index), 0);
}

}  // namespace

int kindOfPage(int64_t index) {
    return index == 0 ? 0 : static_cast<int>((index - 1) % pagesPerCycle()) + 1;
}

int levelsPerCycle() {
    return sumOfCycle(MAP_CELL_LEVELS);
}

int firstLevelOfPage(int64_t index) {
    return sumBelow(MAP_CELL_LEVELS, index) + 1;
}

int pageOfLevel(int level) {
    const int cycle = (level - 1) / levelsPerCycle();
    int page = cycle * pagesPerCycle() + 1;
    while (firstLevelOfPage(page + 1) <= level)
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
