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

CandyGroup findGroup(const CtlGrid& seed, board::PerCell<bool>* taken) {
    CandyGroup group{seed.getLogicPos()};
    (*taken)[board::indexOf(seed.getLogicPos())] = true;
    for (size_t next = 0; next < group.size(); next++) {
        for (const auto neighborOf : {OrvUtil::left, OrvUtil::up, OrvUtil::right, OrvUtil::down}) {
            const Cell cell = neighborOf(group[next]);
            const CtlGrid* const grid = CtlGridMap::getInstance()->getCtlGrid(cell);
            if (!grid || (*taken)[board::indexOf(cell)] || !canJoinGroup(*grid) ||
                !belongTogether(*seed.getCandy(), *grid->getCandy()))
                continue;
            (*taken)[board::indexOf(cell)] = true;
            group.push_back(cell);
        }
    }
    return group;
}
