/*
 * Scans the board for the top parts of curtains, follows each one downwards to collect its group,
 * and then opens a group from its last part upwards. The number stored in each part is its group's
 * index in the shared list, so a curtain that is gone leaves an empty group behind instead of
 * shifting the others.
 */
#include "Classes/board/tiles/CtlTileObjCurtain.h"

#include "Classes/board/CtlGridMap.h"
#include "Classes/board/tiles/GameTile.h"
#include "Classes/board/tiles/TileObjCurtain.h"
#include "Classes/game/OrvUtil.h"

namespace {

TileObjCurtain* partAt(const Cell& cell) {
    const GameTile* const tile = CtlGridMap::getInstance()->getTile(cell);
    return tile ? tile->getObjCurtain() : nullptr;
}

}  // namespace

void CtlTileObjCurtain::init() {
    groups_.clear();
    for (int column = 0; column < board::columns; column++) {
        for (int row = 0; row < board::rows; row++) {
            if (TileObjCurtain* const part = partAt(board::cellAt(column, row)); part && part->isTop())
                addGroup(part);
        }
    }
}

void CtlTileObjCurtain::addGroup(TileObjCurtain* top) {
    const int number = static_cast<int>(groups_.size());
    Group& group = groups_.emplace_back();
    TileObjCurtain* part = top;
    do {
        part->setGroupNum(number);
        group.emplace_back(part);
        // The run ends at a place without a part, and also at the next top part, so two curtains
        // that hang directly one below the other stay apart.
        part = partAt(OrvUtil::down(part->getLogicPos()));
    } while (part && !part->isTop());
    top->initLenUI(static_cast<int>(group.size()));
}

TileObjCurtain* CtlTileObjCurtain::getTopCurtain(int group) const {
    // Parts are only taken from the back, so the front remains the top part until the group is
    // empty.
    const bool exists = group >= 0 && group < std::ssize(groups_) && !groups_[group].empty();
    return exists ? groups_[group].front().get() : nullptr;
}

void CtlTileObjCurtain::beatCurtain(int group) {
    TileObjCurtain* const top = getTopCurtain(group);
    if (!top)
        return;
    CtlGridMap* const map = CtlGridMap::getInstance();
    TileObjCurtain* const lowest = groups_[group].back().get();
    if (lowest != top) {
        const Cell cell = lowest->getLogicPos();
        if (!map->canBeat(cell))
            return;
        // A lock or paper before the part takes the hit. If the curtain rolled up now, the cell would look
        // open and stay locked.
        if (map->getTile(cell)->getFirtTileObj() != lowest) {
            map->beat(cell, false, false);
            return;
        }
    }
    // The part leaves the group before any hit goes out, so a call that comes back here finds the
    // next part. With three parts, two calls open the third and the second, and the last call only
    // reaches realBeat() on the top.
    groups_[group].pop_back();
    top->realBeat();
    if (lowest != top) {
        // The number changes first, so that the part no longer counts as one of the group when the
        // hit reaches its cell.
        lowest->setGroupNum(TileObjCurtain::opening);
        map->beat(lowest->getLogicPos(), false, false);
    }
}

void CtlTileObjCurtain::hideCandy() const {
    for (const Group& group : groups_) {
        for (const engine::WeakPtr<TileObjCurtain>& part : group)
            part->setCandyVisible(false);
    }
}
