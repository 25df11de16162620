/*
 * Collects the connected boxes around a cell and hits each of them, unless one still has a
 * doughnut.
 */
#include "Classes/pieces/controllers/CtlCandyBox.h"

#include <algorithm>

#include "Classes/board/CandyGroup.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/pieces/types/blockers/GameCandyBox.h"

namespace {

GameCandyBox* boxAt(const Cell& cell) {
    return dynamic_cast<GameCandyBox*>(CtlGridMap::getInstance()->getCandy(cell));
}

}  // namespace

void CtlCandyBox::checkGroupAt(const Cell& cell) const {
    board::PerCell<bool> taken{};
    const std::vector<Cell> group =
        floodFill(cell, &taken, [](const CtlGrid& grid) { return boxAt(grid.getLogicPos()); });
    if (std::any_of(group.begin(), group.end(),
                    [](const Cell& member) { return boxAt(member)->hasDoughnut(); }))
        return;
    // The group was collected in full beforehand, so boxes that change under these hits cannot cut
    // the search short.
    for (const Cell& member : group)
        boxAt(member)->beatSingle();
}
