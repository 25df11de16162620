/*
 * Numbers the heads from 0 in grid order. Each gets its number before it searches, and searches
 * before the next head does.
 */
#include "Classes/pieces/controllers/CtlCandyPacman.h"

#include "Classes/board/CtlGridMap.h"
#include "Classes/pieces/types/animals/GameCandyPacman.h"

void CtlCandyPacman::init() {
    int group = 0;
    for (const CtlGrid& grid : CtlGridMap::getInstance()->getGrids()) {
        auto* const piece = dynamic_cast<GameCandyPacman*>(grid.getCandy());
        if (!piece || !piece->isPacMan())
            continue;
        piece->setGroupIndex(group++);
        piece->findGroupCandy();
    }
}
