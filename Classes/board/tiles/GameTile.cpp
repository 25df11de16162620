#include "Classes/board/tiles/GameTile.h"

#include "Classes/UI/IG_TileMap.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/game.h"
#include "engine/sprite/DrawNode.h"

using engine::Vec2;

namespace {

// The background reaches beyond the board's edge, under its outline.
constexpr float topLip = 26;
constexpr float sideBorder = 6;
constexpr engine::Color4F backgroundColor{0, 0, 0, 170.0f / 255};

bool hasTile(const Cell& cell) {
    return CtlGridMap::getInstance()->getTile(cell) != nullptr;
}

}  // namespace

// TODO: tile objects and the portals' pictures are not written yet.
void TileObj::objInit(const Cell&, int, TILE_TYPE) {}
void GameTile::tileInit(const Cell& cell, uint32_t) {
    cell_ = cell;
}
TileObj* GameTile::getFirstObj(TILE_TYPE) const {
    return nullptr;
}
int GameTile::getPaperNum() const {
    return 0;
}
int GameTile::getBeatScore() const {
    return 0;
}
void GameTile::beat(bool) {}
void GameTile::addFrontLock() {}
void GameTile::hideLock() {}
void GameTile::playInAni(float) {}
void GameTile::playSpecialAnim() {}

void GameTile::initPortal(const s_portal* portal, int /*number*/) {
    if (portal->entrance == cell_)
        portalBegin_ = portal;
    if (portal->exit == cell_)
        portalEnd_ = portal;
}

// ---- Looks

void GameTile::checkTopEdgeInfo() {
    top_ = !hasTile(OrvUtil::up(cell_));
}

void GameTile::drawBg() {
    constexpr float half = board::halfCell;
    engine::DrawNode* const background = game::_IG_TileMap->getTileBg();
    const Vec2 center = CtlGridMap::getInstance()->getGridPosition(cell_);
    const float top = top_ ? half + topLip : half;
    background->drawSolidRect(center - Vec2(half, half), center + Vec2(half, top), backgroundColor);

    // A border stops short of what a diagonal neighbour draws there, or the two would darken each other.
    for (const float side : {-1.0f, 1.0f}) {
        if (hasTile(cell_ + Vec2(side, 0)))
            continue;
        const float borderBottom = hasTile(cell_ + Vec2(side, 1)) ? topLip - half : -half;
        const float borderTop = hasTile(cell_ + Vec2(side, -1)) ? half : top;
        background->drawSolidRect(center + Vec2(side * half, borderBottom),
                                  center + Vec2(side * (half + sideBorder), borderTop), backgroundColor);
    }
}
