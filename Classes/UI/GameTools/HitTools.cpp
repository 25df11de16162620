#include "Classes/UI/GameTools/HitTools.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "Classes/UI/level/LyGame.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/tiles/GameTile.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/game.h"
#include "Classes/pieces/GameCandy.h"
#include "Classes/pieces/TypeLists.h"
#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"
#include "engine/actions/ActionTransform.h"

using namespace engine;

namespace {

// ---- Finding cells

/// Returns the level's cells that pass the test, row by row from the top left.
template <typename Test>
std::vector<Cell> cellsWhere(Test test) {
    std::vector<Cell> cells;
    for (const CtlGrid& grid : CtlGridMap::getInstance()->getGrids()) {
        if (test(grid.getLogicPos()))
            cells.push_back(grid.getLogicPos());
    }
    return cells;
}

/// Returns the level's cells in the line through `cell`, from the left or from the top.
std::vector<Cell> lineThrough(const Cell& cell, const Cell& direction) {
    return cellsWhere([&](const Cell& other) { return (other - cell).cross(direction) == 0; });
}

/// Returns whether a hit on the cell would achieve anything, and would spare the small animals.
bool isHittable(const Cell& cell) {
    const CtlGrid* const grid = CtlGridMap::getInstance()->getCtlGrid(cell);
    // Only the level's puzzle pieces fill and clear a puzzle slot.
    const TileObj* const cover = grid->getTile()->getFirtTileObj();
    if (cover && cover->getType() == TILE_TYPE_PUZZLE)
        return false;
    const GameCandy* const candy = grid->getCandy();
    if (!candy)
        return grid->isTileLock() || grid->getTile()->getPaperNum() > 0;
    return candy->getType() != CANDY_TYPE_FILBERT && !candy->waitsInVain() &&
           (grid->isTileLock() || !candy->ignoresHits());
}

std::vector<Cell> keepHittable(std::vector<Cell> cells) {
    std::erase_if(cells, std::not_fn(isHittable));
    return cells;
}

/// Returns the cell's piece if it is of a type that the straw takes, and otherwise null.
const GameCandy* findDrinkable(const Cell& cell) {
    const GameCandy* const candy = CtlGridMap::getInstance()->getCandy(cell);
    const auto& types = BOOST_STRAW_MATH_CANDY_TYPE_ARRAY;
    return candy && std::count(std::begin(types), std::end(types), candy->getType()) > 0 ? candy : nullptr;
}

// ---- Effects

Vec2 centerOf(const Cell& cell) {
    return CtlGridMap::getInstance()->getGridPosition(cell);
}

/// Adds a scene to the boosters' effect layer, plays its timeline and returns it. It is an empty layer if the
/// file cannot be read.
QCoreLayer* addEffect(const char* file, const char* timeline, const Vec2& position, int zOrder = 0) {
    QCoreLayer* const effect = createFadingScene(file);
    effect->setPosition(position);
    game::_lyGame->getLyEfxTools()->addChild(effect, zOrder);
    effect->iPlayAnim(timeline);
    return effect;
}

/// Works like addEffect(), but returns the timeline's duration, after which the scene is removed.
float playEffect(const char* file, const char* timeline, const Vec2& position, int zOrder = 0) {
    QCoreLayer* const effect = addEffect(file, timeline, position, zOrder);
    const float seconds = effect->iAnimTime(timeline);
    effect->runAction(Sequence::create({DelayTime::create(seconds), RemoveSelf::create()}));
    return seconds;
}

}  // namespace

bool HitTool::accepts(const Cell& cell) const {
    return !findCells(cell).empty();
}

void HitTool::onProcess(const Cell& cell) {
    markFired();
    liftShade();
    fire(cell);
    onUseFinish();
}

void HitTool::strike() const {
    beatCandyByBoost();
    unblockInput();
}

// ---- The fork

std::vector<Cell> SingleTool::findCells(const Cell& cell) const {
    return keepHittable({cell});
}

void SingleTool::fire(const Cell& cell) {
    constexpr float hitDelay = 0.55f;
    constexpr float riseSeconds = 0.4f;
    constexpr float pauseSeconds = 0.01f;
    constexpr float leaveSeconds = 0.34f;
    constexpr float swoopDepth = 200;
    constexpr float exitX = 800;
    const Vec2 target = centerOf(cell);
    const float low = target.y - swoopDepth;
    QQplaySoundEffect("sound_boost_out_fork_show.mp3");
    addEffect("efxBoostFork.lumora", "huxi", {0, low})
        ->runAction(Sequence::create({MoveTo::create(riseSeconds, target), DelayTime::create(pauseSeconds),
                                      MoveTo::create(leaveSeconds, {exitX, low}), RemoveSelf::create()}));
    after(hitDelay, "SCHEDULE_BOOST_FORK2", [this] {
        QQplaySoundEffect("sound_boost_out_fork.mp3");
        game::_lyGame->tilemapShake();
        strike();
    });
}

// ---- The bee

std::vector<Cell> LineTool::findCells(const Cell& cell) const {
    return keepHittable(lineThrough(cell, kind_.direction));
}

void LineTool::fire(const Cell& cell) {
    constexpr float hitDelay = 2.7f;
    constexpr int zOrder = 9;
    QQplaySoundEffect(kind_.sound);
    const Vec2 start = centerOf(lineThrough(cell, kind_.direction).front());
    const float seconds = playEffect(kind_.scene, "loop", start, zOrder);
    after(hitDelay, "SCHEDULE_ONCE_BEELOOP", [this, seconds] {
        beatCandyByBoost();
        after(std::max(seconds - hitDelay, 0.0f), "startBeeLoop_in", unblockInput);
    });
}

// ---- The straw

bool SameColorTool::accepts(const Cell& cell) const {
    const GameCandy* const candy = findDrinkable(cell);
    return candy && !candy->isLock();
}

std::vector<Cell> SameColorTool::findCells(const Cell& cell) const {
    return cellsWhere([color = findDrinkable(cell)->getColor()](const Cell& other) {
        const GameCandy* const candy = findDrinkable(other);
        return candy && candy->getColor() == color;
    });
}

void SameColorTool::fire(const Cell& /*cell*/) {
    constexpr float shakeDelay = 1;
    QQplaySoundEffect("sound_boost_in_straw.mp3");
    const float seconds = playEffect("efxBoostStraw.lumora", "huxi", {board::width / 2, board::height / 2});
    // After the hit, other pieces would be in the listed cells.
    if (seconds > shakeDelay)
        after(shakeDelay, "SCHEDULEONCE_STRAW_CANDY_SHAKE_NEW", [this] { shakePieces(); });
    after(seconds, "STRAW_HUXI", [this] { strike(); });
}

void SameColorTool::shakePieces() const {
    constexpr float secondsApart = 0.1f;
    float delay = 0;
    for (const Cell& cell : getCells()) {
        // A locked piece survives the hit, and would never stop trembling.
        GameCandy* const candy = CtlGridMap::getInstance()->getCandy(cell);
        if (candy && !candy->isSpeCandy() && !candy->isLock()) {
            candy->runAction(Sequence::create(
                {DelayTime::create(delay), CallFunc::create([candy] { candy->setWaitForDeadForSpe(); })}));
        }
        delay += secondsApart;
    }
}

// ---- The bomb

std::vector<Cell> BigBoomTool::findCells(const Cell& cell) const {
    constexpr float reach = 3;
    return keepHittable(cellsWhere([&](const Cell& other) {
        return std::abs(other.x - cell.x) <= reach && std::abs(other.y - cell.y) <= reach;
    }));
}

void BigBoomTool::fire(const Cell& cell) {
    constexpr float hitDelay = 1;
    constexpr float shakeDelay = 1.05f;
    QQplaySoundEffect("sound_boost_in_power.mp3");
    playEffect("efxBoostPower.lumora", "huxi", centerOf(cell));
    after(hitDelay, "SCHEDULE_BOOST_CHERRY_ONCE", [this] {
        QQplaySoundEffect("sound_die_candy_5x5.mp3");
        strike();
    });
    after(shakeDelay, "SCHEDULEONCE_CHERRY_COOM", [] { game::_lyGame->tilemapShake(); });
}

// ---- The cross

std::vector<Cell> XCrossTool::findCells(const Cell& cell) const {
    std::vector<Cell> cells = lineThrough(cell, {1, 0});
    const std::vector<Cell> column = lineThrough(cell, {0, 1});
    cells.insert(cells.end(), column.begin(), column.end());
    return keepHittable(cells);
}

void XCrossTool::fire(const Cell& cell) {
    constexpr float soundDelay = 1.47f;
    after(soundDelay, "SCHEDULE_ONCE_XCROSS_AUDIO", [] { QQplaySoundEffect("sound_boost_in_honey.mp3"); });
    after(playEffect("efxBoostCrossX.lumora", "huxi", centerOf(cell)), "tCrossX_huxi", [this] { strike(); });
}
