/*
 * Places an object on its cell, fades it, and reaches the cell's piece, state and lock count
 * through the map. objInit() must come first, since the other steps rely on the cell it stores.
 */
#include "Classes/board/tiles/TileObj.h"

#include <utility>

#include "Classes/board/CtlGridMap.h"
#include "Classes/board/tiles/GameTile.h"
#include "Classes/pieces/GameCandy.h"
#include "engine/actions/ActionColor.h"
#include "engine/actions/ActionCompound.h"

using namespace engine;

void TileObj::objInit(const Cell& cell, int data, TILE_TYPE type) {
    cell_ = cell;
    type_ = type;
    setPosition(CtlGridMap::getInstance()->getGridPosition(cell));
    // With this, one fade of the node also reaches the pictures that initUI() adds below it.
    setCascadeOpacityEnabled(true);
    initUI(data);
    if (fadeIn_)
        setOpacity(0);
}

// ---- Fading

FiniteTimeAction* TileObj::createFade(float delay, uint8_t opacity) {
    constexpr float seconds = 0.5f;
    return Sequence::create({DelayTime::create(delay), FadeTo::create(seconds, opacity)});
}

void TileObj::playInAni(float delay) {
    runAction(createFade(delay, 255));
}

void TileObj::playOutAni(float delay) {
    stopAllActions();
    runAction(createFade(delay, 0));
}

// ---- The cell

int TileObj::getCoverZOrder() const {
    // Rows lie 3 apart, and a higher row gets the larger value: the bottom row gives 1 * 3 + 4 =
    // 7, the one above it 10.
    return (board::rows - static_cast<int>(cell_.y)) * 3 + 4;
}

GameCandy* TileObj::getCandy() const {
    return CtlGridMap::getInstance()->getCandy(cell_);
}

void TileObj::setCandyVisible(bool visible) const {
    if (GameCandy* const candy = getCandy())
        candy->setVisible(visible);
}

void TileObj::holdCell() {
    CtlGridMap* const map = CtlGridMap::getInstance();
    // Without a hold of its own the object leaves `holdsCell_` false, so releaseCell() cannot end
    // a hold that belongs to something else.
    if (!map->canBeat(cell_))
        return;
    map->setState(cell_, GRID_STATE_BUSY);
    holdsCell_ = true;
}

void TileObj::releaseCell() {
    // The flag is cleared in the same step, so a second call does nothing.
    if (std::exchange(holdsCell_, false))
        CtlGridMap::getInstance()->release(cell_);
}

void TileObj::unlockTile() const {
    if (GameTile* const tile = CtlGridMap::getInstance()->getTile(cell_))
        tile->reduceLockCount();
}
