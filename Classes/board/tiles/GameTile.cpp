/*
 * Keeps the stack of objects on one cell and passes hits to the front of it: an object that
 * reports itself used up leaves the list. Locks are counted apart from the list, and the cell's
 * state in the grid is freed only when that count reaches zero. The rest is drawing, of portal
 * ends, of paper and curtain pictures that depend on whether a tile lies above, and of the
 * background. It looks up neighbours in the map, so it needs all tiles to exist.
 */
#include "Classes/board/tiles/GameTile.h"

#include <cassert>
#include <string_view>

#include "Classes/board/BoardView.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/CtlWinCondition.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/board/tiles/TileObjCurtain.h"
#include "Classes/board/tiles/TileObjFactory.h"
#include "Classes/board/tiles/TileObjLock.h"
#include "Classes/board/tiles/TileObjPaper.h"
#include "Classes/board/tiles/TileObjPuzzle.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/game.h"
#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"
#include "engine/app/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/sprite/DrawNode.h"

using namespace engine;

namespace {

// The background reaches beyond the board's edge, under its outline.
constexpr float topLip = 26;
constexpr float sideBorder = 6;
constexpr Color4F backgroundColor{0, 0, 0, 170.0f / 255};

constexpr float squeezedPortalShift = 14;
constexpr float squeezedPortalScale = 0.8f;

bool hasTile(const Cell& cell) {
    return CtlGridMap::getInstance()->getTile(cell) != nullptr;
}

}  // namespace

// ---- Tile objects

void GameTile::tileInit(const Cell& cell, uint32_t value) {
    cell_ = cell;
    // If the bit for the top part is set, the plain curtain bit is not looked at, so a cell gets
    // one curtain part at most.
    const uint32_t curtain = value & TILE_CURTAIN_TOP ? TILE_CURTAIN_TOP : TILE_CURTAIN;
    // Objects are appended in this order and hits go to the front, so reordering the list would
    // reorder the hits. Each kind except paper adds a lock: a word with paper and a puzzle slot
    // gives two objects but a count of 1.
    for (const uint32_t kind : {TILE_LOCK, TILE_PAPER, curtain, TILE_PUZZLE}) {
        if ((value & kind) == 0)
            continue;
        const bool isPaper = kind == TILE_PAPER;
        objects_.emplace_back(
            TileObjFactory::creatTileObjWithFadeIn(cell, kind, isPaper ? paperDataOf(value) : 0));
        if (!isPaper)
            lockCount_++;
    }
    // A cell with nothing but paper has a count of 0 and keeps its state, so its piece can still
    // move.
    if (isLock())
        CtlGridMap::getInstance()->setState(cell, GRID_STATE_COVERED);
}

void GameTile::reduceLockCount() {
    assert(lockCount_ > 0);
    // With a lock over a puzzle slot the count goes from 2 to 1 and then to 0, and only the second
    // call gets past this line.
    if (--lockCount_ > 0)
        return;
    CtlGridMap* const map = CtlGridMap::getInstance();
    // A cell that has meanwhile taken on another state keeps it. The check for moves is requested
    // either way.
    if (map->getState(cell_) == GRID_STATE_COVERED)
        map->setState(cell_, GRID_STATE_EMPTY);
    map->requestMoveCheck();
}

// The result is a list of its own, so a caller can loop over it while `objects_` changes. The cast
// relies on the type tag alone: T::tileType must be a type that only objects of the class T carry.
template <typename T>
std::vector<T*> GameTile::getObjects() const {
    std::vector<T*> found;
    for (const RefPtr<TileObj>& object : objects_) {
        if (object->getType() == T::tileType)
            found.push_back(static_cast<T*>(object.get()));
    }
    return found;
}

TileObj* GameTile::getFirstObj(TILE_TYPE type) const {
    for (const RefPtr<TileObj>& object : objects_) {
        if (object->getType() == type)
            return object.get();
    }
    return nullptr;
}

TileObjCurtain* GameTile::getObjCurtain() const {
    return static_cast<TileObjCurtain*>(getFirstObj(TILE_TYPE_CURTAIN));
}

TileObjPuzzle* GameTile::getObjPuzzle() const {
    return static_cast<TileObjPuzzle*>(getFirstObj(TILE_TYPE_PUZZLE));
}

int GameTile::getPaperNum() const {
    const auto* const paper = static_cast<const TileObjPaper*>(getFirstObj(TILE_TYPE_PAPER));
    return paper ? paper->getPaperNum() : 0;
}

int GameTile::getBeatScore() const {
    return objects_.empty() ? 0 : objects_.front()->getBeatScore();
}

void GameTile::beat(bool effectHit) {
    // A curtain part hits this tile again from within its own hit, so the list may change meanwhile.
    const RefPtr<TileObj> object = getFirtTileObj();
    if (!object)
        return;
    object->setIgnoreChangState(effectHit);
    // The object is removed by identity and not by dropping the front, because a nested hit may
    // already have removed it. In that case nothing is found and the next object stays.
    if (object->beat())
        removeTileObj(object.get());
}

void GameTile::beatPuzzle() {
    TileObjPuzzle* const slot = getObjPuzzle();
    if (slot && slot == getFirtTileObj() && slot->realbeat())
        removeTileObj(slot);
}

void GameTile::removeTileObj(const TileObj* object) {
    std::erase_if(objects_, [object](const RefPtr<TileObj>& listed) { return listed.get() == object; });
}

void GameTile::addPaper(bool visible) {
    TileObj* const paper = TileObjFactory::creatTileObj(cell_, TILE_PAPER, 1);
    paper->setVisible(visible);
    // A new sheet goes to the back and does not add to the lock count, so it neither shields the
    // objects before it nor locks the piece.
    objects_.emplace_back(paper);
    // The sheet gets the picture that fits `top_` only through this call.
    paperPlayDefaultAnim();
}

void GameTile::addPaperAndUpdateGoalNum() {
    addPaper(true);
    Director::getInstance()->getEventDispatcher()->dispatchCustomEvent(EVENT_SOAP_MAKEBUBBLE);
}

void GameTile::setTileVisible(bool visible) {
    for (const RefPtr<TileObj>& object : objects_)
        object->setVisible(visible);
}

void GameTile::addFrontLock() {
    for (TileObjLock* const lock : getObjects<TileObjLock>())
        lock->addFrontLock();
}

void GameTile::hideLock() {
    for (TileObjLock* const lock : getObjects<TileObjLock>())
        lock->hideLock();
}

// ---- Portals

void GameTile::initPortal(const s_portal* portal, int number) {
    // Portals beyond the last look keep the scene's own.
    constexpr std::string_view looks = "0123456789ABCDE";
    const bool hasLook = number >= 0 && number < std::ssize(looks);
    // The number is an index into the looks: 10 gives "init_A", 14 gives "init_E", and 15 leaves
    // the name empty.
    const std::string timeline = hasLook ? std::string("init_") + looks[number] : "";
    // The two ends are tested separately, because a cell can be the exit of one portal and the
    // entrance of another. An invisible portal is recorded all the same, and only its pictures are
    // left out.
    if (portal->entrance == cell_) {
        portalBegin_ = portal;
        if (portal->visible)
            showPortalEnd("efx_portal_A", timeline, OrvUtil::down(cell_));
    }
    if (portal->exit == cell_) {
        portalEnd_ = portal;
        if (portal->visible)
            showPortalEnd("efx_portal_B", timeline, OrvUtil::up(cell_));
    }
}

// If there is a cell on the side that the end faces, the end is squeezed into its own.
void GameTile::showPortalEnd(const std::string& scene, const std::string& timeline, const Cell& facing) {
    const auto add = [&](const std::string& file, Node* parent, const std::string& played) {
        QCoreLayer* const layer = createFadingScene(file);
        layer->setPosition(CtlGridMap::getInstance()->getGridPosition(cell_));
        if (hasTile(facing)) {
            // A cell's y grows downwards and a node's y grows upwards. For an entrance, which
            // faces down, the difference is 1 and the picture moves up by 14; for an exit it is -1
            // and the picture moves down. Both move away from the cell they face.
            layer->setPositionY(layer->getPositionY() + (facing.y - cell_.y) * squeezedPortalShift);
            layer->setScaleY(squeezedPortalScale);
        }
        parent->addChild(layer);
        layer->iPlayAnim(played);
        layer->setOpacity(0);
        // The timeline is kept with the layer because playInAni() starts it a second time.
        portalPictures_.push_back({layer, played});
    };
    add(scene + ".lumora", game::_IG_TileMap->getLyStaticObj(), timeline);
    add(scene + "_OO.lumora", game::_IG_TileMap->getLyStaticObjOO(), "init_0");
}

// ---- Looks

void GameTile::checkTopEdgeInfo() {
    setTileTop(!hasTile(OrvUtil::up(cell_)));
}

void GameTile::setTileTop(bool top) {
    top_ = top;
    paperPlayDefaultAnim();
    curtainPlayDefaultAnim();
}

void GameTile::curtainPlayDefaultAnim() {
    for (TileObjCurtain* const curtain : getObjects<TileObjCurtain>())
        curtain->setPrefixStr(top_);
}

void GameTile::paperPlayDefaultAnim() {
    for (TileObjPaper* const paper : getObjects<TileObjPaper>())
        paper->playAnimate(top_ ? TileObjPaper::Picture::StillBig : TileObjPaper::Picture::Still);
}

void GameTile::playSpecialAnim() {
    for (TileObjPaper* const paper : getObjects<TileObjPaper>()) {
        // Each paper draws for itself, so the tiles do not all stir together.
        if (getPaperNum() > 0 && OrvUtil::randomInt(1, 3) == 1)
            paper->playAnimate(top_ ? TileObjPaper::Picture::IdleBig : TileObjPaper::Picture::Idle);
    }
}

void GameTile::playInAni(float delay) {
    for (const PortalPicture& picture : portalPictures_) {
        // The timeline has been running unseen since the portal was set up, so it starts over once
        // the fade is done. With a delay of 0.5 seconds that is after 0.5 + 0.5 = 1 second.
        const auto replay = [picture] { picture.layer->iPlayAnim(picture.timeline); };
        picture.layer->stopAllActions();
        picture.layer->runAction(
            Sequence::create({TileObj::createFade(delay, 255), CallFunc::create(replay)}));
    }
    for (const RefPtr<TileObj>& object : objects_)
        object->playInAni(delay);
}

void GameTile::playOutAni(float delay) {
    for (const PortalPicture& picture : portalPictures_) {
        picture.layer->stopAllActions();
        picture.layer->runAction(TileObj::createFade(delay, 0));
    }
    // The background is one node shared by the tiles and cannot fade with a single one. Each tile
    // schedules the same clearing for the moment its own fades begin, and clearing an empty node
    // again changes nothing.
    scheduleOnce([](float) { game::_IG_TileMap->getTileBg()->clear(); }, delay, "GameTile_clearBg");
    for (const RefPtr<TileObj>& object : objects_)
        object->playOutAni(delay);
}

void GameTile::drawBg() {
    constexpr float half = board::halfCell;
    DrawNode* const background = game::_IG_TileMap->getTileBg();
    const Vec2 center = CtlGridMap::getInstance()->getGridPosition(cell_);
    // This reads `top_`, so checkTopEdgeInfo() has to run before the background is drawn, or the
    // tiles at the top edge lack their lip.
    const float top = top_ ? half + topLip : half;
    background->drawSolidRect(center - Vec2(half, half), center + Vec2(half, top), backgroundColor);

    // A border stops short of what a diagonal neighbour draws there, or the two would darken each other.
    for (const float side : {-1.0f, 1.0f}) {
        if (hasTile(cell_ + Vec2(side, 0)))
            continue;
        // A tile diagonally below has nothing above it on this side, so its lip rises 26 past this
        // cell's lower edge, and the border starts there. A tile diagonally above begins at this
        // cell's upper edge, so the border ends there even if this tile has a lip.
        const float borderBottom = hasTile(cell_ + Vec2(side, 1)) ? topLip - half : -half;
        const float borderTop = hasTile(cell_ + Vec2(side, -1)) ? half : top;
        background->drawSolidRect(center + Vec2(side * half, borderBottom),
                                  center + Vec2(side * (half + sideBorder), borderTop), backgroundColor);
    }
}
