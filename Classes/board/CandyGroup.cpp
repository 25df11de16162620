/*
 * Finds connected cells by a breadth-first search over the grid, and builds tap groups on top of
 * it. The caller's `taken` map carries over from one search to the next, so a scan of the whole
 * board puts no cell into two groups.
 */
#include "Classes/board/CandyGroup.h"

#include "Classes/board/CtlGridMap.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/pieces/GameCandy.h"

namespace {

bool belongTogether(const GameCandy& a, const GameCandy& b) {
    if (a.isSpeCandy() || b.isSpeCandy())
        return a.isSpeCandy() && b.isSpeCandy();
    return a.getColor() == b.getColor();
}

}  // namespace

bool canJoinGroup(const CtlGrid& grid) {
    return grid.canMerge() && grid.canBeat() && !grid.isTileLock();
}

std::vector<Cell> floodFill(const Cell& seed, board::PerCell<bool>* taken,
                            const std::function<bool(const CtlGrid&)>& belongs) {
    std::vector<Cell> cells{seed};
    (*taken)[board::indexOf(seed)] = true;
    // `cells` is both the result and the queue. It grows inside the loop, so it is walked by
    // index; push_back() would invalidate iterators.
    for (size_t next = 0; next < cells.size(); next++) {
        for (const auto neighborOf : {OrvUtil::left, OrvUtil::up, OrvUtil::right, OrvUtil::down}) {
            const Cell cell = neighborOf(cells[next]);
            const CtlGrid* const grid = CtlGridMap::getInstance()->getCtlGrid(cell);
            // The null test comes first, so that a neighbour without a grid is never looked up in
            // `taken`.
            if (grid && !(*taken)[board::indexOf(cell)] && belongs(*grid)) {
                (*taken)[board::indexOf(cell)] = true;
                cells.push_back(cell);
            }
        }
    }
    return cells;
}

CandyGroup findGroup(const CtlGrid& seed, board::PerCell<bool>* taken) {
    return floodFill(seed.getLogicPos(), taken, [&seed](const CtlGrid& grid) {
        return canJoinGroup(grid) && belongTogether(*seed.getCandy(), *grid.getCandy());
    });
}
