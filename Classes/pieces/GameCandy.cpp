/*
 * Carries a piece from its entrance through hits to its removal. beat() scores the hit and leaves
 * the reaction to beatSelf(); a dying piece then uses dead() and beatNaberByDead(), which passes
 * the hit on to the neighbours through the map. Meanwhile its cells are held busy, and a delayed
 * step releases them and removes the piece. The cells point to the piece, so each way out ends in
 * removeFromParent(), which unlinks them. A companion node in another layer mirrors the piece's
 * position and visibility.
 */
#include "Classes/pieces/GameCandy.h"

#include <utility>

#include "Classes/DarvCore/QCoreLayer.h"
#include "Classes/board/CtlCandyMerge.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/CtlWinCondition.h"
#include "Classes/board/level/CtlCandyNum.h"
#include "Classes/board/tiles/GameTile.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/effects/CtlGamePool.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/DelayedStep.h"
#include "Classes/game/OrvUtil.h"
#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionColor.h"
#include "engine/actions/ActionCompound.h"
#include "engine/actions/ActionEase.h"
#include "engine/actions/ActionTransform.h"

using namespace engine;

namespace {

constexpr char deadKey[] = "GameCandy_dead";
// Marks the action started by runInCell(), so that it can be stopped alone when the piece changes
// cells.
constexpr int inCellTag = 1;

GameTile* tileAt(const Cell& cell) {
    return CtlGridMap::getInstance()->getTile(cell);
}

}  // namespace

void GameCandy::candyInit(const Cell& cell, CANDY_TYPE type, CANDY_COLOR color, int data, CANDY_FAKE fake) {
    cell_ = cell;
    type_ = type;
    // A piece that does not keep its colour becomes colourless, which under the same-colour rule
    // lets a neighbour of any colour hit it.
    color_ = traits_.keepsColor ? color : CANDY_COLOR_NONE;
    data_ = data;
    fake_ = fake;
    // Lets the fades reach the child nodes that draw the piece.
    setCascadeOpacityEnabled(true);
    initUI();
    if (fadeIn_)
        setOpacity(0);
}

bool GameCandy::isSpeCandy() const {
    return type_ == CANDY_TYPE_HOR || type_ == CANDY_TYPE_VER || type_ == CANDY_TYPE_BOMB ||
           type_ == CANDY_TYPE_RAINBOW;
}

// Type 1 with colour 3 and data 2 gives "candy_1_3_2.png", or "candy_1_3.png" without the data.
std::string GameCandy::getPicName(bool withData) const {
    const std::string data = withData ? "_" + std::to_string(data_) : "";
    return "candy_" + std::to_string(type_) + "_" + std::to_string(color_) + data + ".png";
}

// ---- Where it is

void GameCandy::updateLogicPos(const Cell& cell) {
    // The connection and the in-cell action belong to the old cell. A call with the same cell only
    // refreshes the drawing order.
    if (cell != cell_) {
        removeConnectLayer();
        stopAllActionsByTag(inCellTag);
    }
    cell_ = cell;
    setCandyZOrder();
}

CtlGrid* GameCandy::getCtlGrid() const {
    return CtlGridMap::getInstance()->getCtlGrid(cell_);
}

std::vector<CtlGrid*> GameCandy::getCoveredGrids() const {
    std::vector<CtlGrid*> grids;
    // `cell_` is the bottom left cell, and y shrinks upwards. A 2 x 2 piece at (4, 5) covers (4,
    // 5), (5, 5), (4, 4) and (5, 4). Places without a grid are left out, so the result can be
    // shorter than side * side.
    for (int row = 0; row < traits_.side; row++) {
        for (int column = 0; column < traits_.side; column++) {
            if (CtlGrid* const grid =
                    CtlGridMap::getInstance()->getCtlGrid(cell_ + board::cellAt(column, -row)))
                grids.push_back(grid);
        }
    }
    return grids;
}

bool GameCandy::isOnBoard() const {
    return CtlGridMap::getInstance()->getCandy(cell_) == this;
}

bool GameCandy::isAtRest() const {
    // The test for the board comes first, so the grid is used only when it holds this piece.
    return isOnBoard() && getCtlGrid()->getState() == GRID_STATE_NORMAL;
}

bool GameCandy::isLock() const {
    const CtlGrid* const grid = getCtlGrid();
    return grid && grid->isTileLock();
}

Vec2 GameCandy::getCellPosition() const {
    return CtlGridMap::getInstance()->getGridPosition(cell_);
}

Vec2 GameCandy::getBlockOffset() const {
    // From the centre of the bottom left cell to the centre of the block: 0 for one cell, one half
    // cell for side 2, and two for side 3.
    const float offset = static_cast<float>(traits_.side - 1) * board::halfCell;
    return {offset, offset};
}

int GameCandy::getRowZOrder() const {
    // Each row up the board adds 3, so higher rows are drawn over lower ones and two values stay
    // free between them.
    return (board::rows - static_cast<int>(cell_.y)) * 3 + 3;
}

void GameCandy::setCandyZOrder() {
    setLocalZOrder(getRowZOrder());
}

void GameCandy::resetJumpCount() {
    fall_.bounceSeconds = 0;
    setPosition(getCellPosition());
    setScale(1);
}

// ---- Hits

void GameCandy::beat(bool effectHit, bool delayed) {
    if (type_ == CANDY_TYPE_NORMAL)
        CtlCandyMerge::getInstance()->addScoreNum(1);
    else
        CtlCandyMerge::getInstance()->addScoreTotal(getBeatScore());
    // Stored before beatSelf(), because delayed steps still read it in releaseCellsAfterHit()
    // after this call has returned.
    effectHit_ = effectHit;
    removeConnectLayer();
    beatSelf(delayed);
    // The terms hold for this hit only. A step that runs later must not count on them.
    dropHitTerms();
}

int GameCandy::getBeatScore() const {
    if (isLock())
        return 0;
    const GameTile* const tile = traits_.hitsTile ? tileAt(cell_) : nullptr;
    return getMyBeatScore() + (tile ? tile->getBeatScore() : 0);
}

void GameCandy::dead() {
    const bool plain = type_ == CANDY_TYPE_NORMAL;
    // A plain piece without a death effect does not fly to the goal. Special pieces still may.
    CtlWinCondition::getInstance()->checkCandyCondition(
        this, traits_.fliesToGoal && !(plain && terms_.ignoresDeadEfx));
    if (!terms_.ignoresDeadEfx)
        showDeadEfx();
    // Plain and special pieces stay visible until they are removed.
    if (terms_.thrownAtMonster || !(plain || isSpeCandy()))
        setVisible(false);
    if (companion_)
        companion_->setVisible(false);
    // The dying piece sees to its cell, so a lock that breaks now must not release it.
    if (GameTile* const tile = traits_.hitsTile ? tileAt(cell_) : nullptr)
        tile->beat(true);
}

void GameCandy::beatNaberByDead() {
    if (isLock())
        return;
    for (const auto neighborOf : {OrvUtil::up, OrvUtil::down, OrvUtil::left, OrvUtil::right})
        beatNeighbor(neighborOf(cell_));
}

void GameCandy::beatNeighbor(const Cell& cell) {
    CtlGridMap* const map = CtlGridMap::getInstance();
    const CtlGrid* const grid = map->getCtlGrid(cell);
    if (!grid || !grid->canBeat())
        return;
    GameCandy* const neighbor = grid->getCandy();
    // A locked tile takes the hit whatever lies on it, and its piece is not even asked. On an open
    // tile the piece decides.
    if (grid->isTileLock() || (neighbor && neighbor->takesNeighborHit(*this, cell)))
        map->beat(cell, false, false);
}

bool GameCandy::takesNeighborHit(const GameCandy& dying, const Cell& /*cell*/) {
    // A colourless piece accepts any colour; a coloured one needs its own.
    if (traits_.neighborRule == NeighborRule::SameColor)
        return color_ == CANDY_COLOR_NONE || color_ == dying.color_;
    return traits_.neighborRule == NeighborRule::Always;
}

void GameCandy::holdCells() {
    for (CtlGrid* const grid : getCoveredGrids())
        grid->setState(GRID_STATE_BUSY);
}

void GameCandy::leaveCells() {
    // The cells are now empty but still busy, and stay so until something releases them.
    unlink();
    holdCells();
}

void GameCandy::releaseCells() {
    for (CtlGrid* const grid : getCoveredGrids())
        grid->release();
}

void GameCandy::releaseCellsAfterHit() {
    // After an effect's hit the cells stay held here. The flag is read when the delay ends, so a
    // further hit in the meantime decides.
    if (!effectHit_)
        releaseCells();
}

void GameCandy::holdCellsFor(float delay) {
    holdCells();
    after(delay, deadKey, [this] { releaseCellsAfterHit(); });
}

void GameCandy::removeAndChangeGridState(float delay) {
    leaveCells();
    after(delay, deadKey, [this] {
        // Once released, a cell may receive another piece before this one is gone; unlink() allows
        // for that.
        releaseCellsAfterHit();
        removeSelf();
    });
}

void GameCandy::after(float delay, const char* key, std::function<void()> step) {
    runAfter(this, delay, key, std::move(step));
}

void GameCandy::afterEachHit(float delay, std::function<void()> step) {
    // An action has no key, so the steps of several hits run side by side. Stopping the piece's
    // actions cancels them.
    runAction(Sequence::create({DelayTime::create(delay), CallFunc::create(std::move(step))}));
}

void GameCandy::keepTrying(float interval, const char* key, std::function<bool()> attempt) {
    // `key` is captured as a pointer, so it must outlive the schedule, as a string constant does.
    const auto tick = [this, key, attempt = std::move(attempt)](float) {
        if (attempt())
            unschedule(key);
    };
    // While attempts are running, a new call is ignored and the first `attempt` stays in force.
    // The first try comes after one interval, not at once.
    if (!isScheduled(key))
        schedule(tick, interval, key);
}

// ---- Goal items

void GameCandy::countAsItem(CtlCandyNum* counter) {
    // Without a counter, collectItem() and discard() later leave the totals alone.
    if (isFake())
        return;
    itemCounter_ = counter;
    counter->createOneCandy();
}

void GameCandy::collectItem() {
    // Taking the counter away makes an item count once, even if it is collected again or discarded
    // afterwards.
    if (CtlCandyNum* const counter = std::exchange(itemCounter_, nullptr))
        counter->collectCandy();
}

// ---- Animations

void GameCandy::showImpact(const std::string& name, const std::string& timeline) const {
    playEffectOnce(QCoreLayer::Layer(name + ".lumora"), timeline, getBlockPosition());
}

void GameCandy::showPooledImpact(const std::string& name) const {
    playEffectOnce(CtlGamePool::getInstance()->getEfx(name + ".lumora"), "impact", getBlockPosition());
}

void GameCandy::playInAniWithDuration(float delay, float duration) {
    // A piece of several cells is asked once for each of them.
    if (!std::exchange(fadeIn_, false))
        return;
    const auto enter = [this] {
        for (const CtlGrid* const grid : getCoveredGrids())
            grid->getTile()->addFrontLock();
        onEntered();
    };
    // onEntered() comes after the fade, so an animation that it starts is seen from its first
    // frame at full opacity.
    runAction(Sequence::create(
        {DelayTime::create(delay), EaseIn::create(FadeIn::create(duration), 2.5f), CallFunc::create(enter)}));
}

void GameCandy::playOutAni(float delay) {
    removeConnectLayer();
    // The companion is not a child of the piece, so the fade would not reach it.
    if (companion_)
        companion_->removeFromParent();
    runAction(Sequence::create({DelayTime::create(delay), FadeOut::create(entranceSeconds)}));
}

void GameCandy::fadeInWithDuration(float seconds) {
    // Makes a later playInAniWithDuration() return at once, so the piece does not fade in twice or
    // call onEntered().
    fadeIn_ = false;
    setOpacity(0);
    runAction(EaseIn::create(FadeIn::create(seconds), 3));
}

void GameCandy::fadeOutWithDuration(float seconds) {
    // The piece is squashed to zero height; its opacity does not change.
    runAction(EaseOut::create(ScaleTo::create(seconds, 1, 0), 2));
}

void GameCandy::runInCell(Action* action) {
    // Only one in-cell action runs at a time; the new one replaces the last.
    stopAllActionsByTag(inCellTag);
    action->setTag(inCellTag);
    runAction(action);
}

void GameCandy::wobble() {
    constexpr float squeezeSeconds = 0.015f;
    constexpr float swingSeconds = 0.05f;
    constexpr float swingDegrees = 20;
    if (isLock())
        return;
    QQplaySoundEffect(refusal);
    // Swings to both sides in 0.23 seconds and ends at scale 1 and rotation 0.
    runAction(
        Sequence::create({ScaleTo::create(squeezeSeconds, 0.9f), RotateTo::create(swingSeconds, swingDegrees),
                          RotateTo::create(swingSeconds, 0), RotateTo::create(swingSeconds, -swingDegrees),
                          RotateTo::create(swingSeconds, 0), ScaleTo::create(squeezeSeconds, 1)}));
}

// ---- Leaving

void GameCandy::removeSelf() {
    removeFromParent();
}

void GameCandy::discard() {
    // Unlike collectItem(), this takes the item back out of the count. An item that was collected
    // has no counter left, so it is not touched.
    if (CtlCandyNum* const counter = std::exchange(itemCounter_, nullptr))
        counter->uncountCandy();
    removeFromParent();
}

void GameCandy::unlink() {
    for (CtlGrid* const grid : getCoveredGrids()) {
        // Leaves alone a cell that another piece has taken over.
        if (grid->getCandy() == this)
            grid->setCandy(nullptr);
    }
}

void GameCandy::removeFromParent() {
    // Pieces mostly remove themselves in the middle of a hit, while their callers still use them.
    retain();
    autorelease();
    removeConnectLayer();
    unlink();
    if (companion_)
        companion_->removeFromParent();
    Node::removeFromParent();
}

// ---- The companion node

void GameCandy::setCompanion(Node* node, Node* layer) {
    // The companion becomes a child of `layer`, so the overrides below and removeFromParent() have
    // to pass on each move, change of visibility and removal.
    companion_ = node;
    node->setPosition(getPosition());
    layer->addChild(node);
}

void GameCandy::setPosition(float x, float y) {
    Node::setPosition(x, y);
    if (companion_)
        companion_->setPosition(x, y);
}

void GameCandy::setVisible(bool visible) {
    Node::setVisible(visible);
    if (companion_)
        companion_->setVisible(visible);
}
