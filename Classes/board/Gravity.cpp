#include "Classes/board/Gravity.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Classes/board/BoardView.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/board/level/CtlSpawnRate.h"
#include "Classes/board/tiles/GameTile.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/game.h"
#include "Classes/pieces/GameCandy.h"
#include "Classes/pieces/controllers/CtlCandyFilbert.h"

using engine::Vec2;

namespace gravity {

namespace {

// In points and seconds.
constexpr float startSpeed = 490;
constexpr float acceleration = 1780;
constexpr float topSpeed = 1500;
/// How far a piece must be from the cell that it came from before that cell may be filled again.
constexpr float clearance = 22.5f;
constexpr float spawnFadeSeconds = 0.1f;

/// The heights of a landing bounce, one for each 60th of a second and up to the first 0, by the number of
/// cells that the piece has passed.
constexpr uint8_t BOUNCE_FRAMES[][15] = {
    {1, 2, 4, 4, 2, 1},
    {1, 3, 4, 6, 6, 4, 3, 1},
    {1, 4, 7, 9, 11, 9, 7, 4, 1},
    {2, 4, 6, 8, 10, 12, 14, 14, 12, 10, 7, 3},
    {2, 5, 7, 9, 11, 13, 16, 16, 13, 11, 9, 6, 3},
    {3, 7, 10, 13, 16, 18, 19, 19, 18, 15, 12, 8, 4},
    {3, 10, 13, 16, 19, 20, 23, 23, 20, 18, 15, 12, 4},
    {4, 7, 11, 14, 17, 20, 23, 23, 20, 17, 14, 8, 3},
    {6, 13, 16, 19, 22, 24, 22, 19, 16, 13, 6},
};

CtlGrid* gridAt(const Cell& cell) {
    return CtlGridMap::getInstance()->getCtlGrid(cell);
}

Vec2 centerOf(const Cell& cell) {
    return CtlGridMap::getInstance()->getGridPosition(cell);
}

bool hasMark(const CtlGrid& grid, uint32_t mark) {
    return (CtlLevelData::getInstance()->getTileAt(grid.getLogicPos()) & mark) != 0;
}

bool isEntrance(const CtlGrid* grid) {
    return grid && grid->getTile()->isPortalBegin();
}

/// Returns the portal whose exit is the cell, or null.
const s_portal* portalInto(const CtlGrid& grid) {
    return grid.getTile()->isPortalEnd();
}

/// Sets the state of the anchor cell and of the other cells of its piece.
void setStates(CtlGrid& anchor, GRID_STATE own, GRID_STATE others) {
    if (anchor.isBigCandy()) {
        for (CtlGrid* const grid : anchor.getCandy()->getCoveredGrids()) {
            if (grid != &anchor)
                grid->setState(others);
        }
    }
    anchor.setState(own);
}

// ---- Bouncing

void checkJumpMove(CtlGrid& grid, float dt) {
    constexpr float framesPerSecond = 60;
    constexpr int lastFrame = std::size(BOUNCE_FRAMES[0]) - 1;
    GameCandy* const candy = grid.getCandy();
    GameCandy::Fall& fall = candy->getFall();
    const auto& heights = BOUNCE_FRAMES[std::min<size_t>(fall.cells, std::size(BOUNCE_FRAMES) - 1)];
    const float seconds = std::exchange(fall.bounceSeconds, fall.bounceSeconds + dt);
    const int frame = std::min(static_cast<int>(std::lround(seconds * framesPerSecond)), lastFrame);
    if (frame > 0 && heights[frame - 1] == 0) {
        fall.cells = 0;
        setStates(grid, GRID_STATE_NORMAL, GRID_STATE_PART);
        // The board counts as still during a bounce, but a special piece glows only once it rests.
        if (candy->isSpeCandy())
            CtlGridMap::getInstance()->requestMoveCheck();
        candy->doDelayBeat();
        return;
    }
    if (!candy->hasJumpAnim())
        candy->setPosition(candy->getCellPosition() + Vec2(0, heights[frame]));
    else if (seconds == 0)
        candy->playJumpAnim();
}

// ---- Filling

void spawn(CtlGrid& grid) {
    const Cell cell = grid.getLogicPos();
    const int animal =
        hasMark(grid, TILE_ANIMAL_ENTRY) ? CtlCandyFilbert::getInstance()->checkNeedCreateFilbert() : -1;
    if (animal != -1) {
        game::_IG_TileMap->createCandy(cell, CANDY_TYPE_FILBERT, CANDY_COLOR_NONE, animal);
    } else {
        CtlSpawnRate::getInstance()->newDropLogic();
        CtlSpawnRate::getInstance()->spawnDropCandy(cell);
    }
    GameCandy* const candy = grid.getCandy();
    grid.setState(candy ? GRID_STATE_FALLING : GRID_STATE_EMPTY);
    if (candy) {
        candy->setPosition(centerOf(OrvUtil::up(cell)));
        candy->fadeInWithDuration(spawnFadeSeconds);
    }
}

/// Lets the piece of `source` start falling into `grid`.
void pull(CtlGrid& grid, CtlGrid& source) {
    GameCandy* const candy = source.getCandy();
    candy->getFall().bounceSeconds = 0;
    if (source.isBigCandy()) {
        // The block's top row is left behind, and the rest of its old cells are among the new ones.
        for (CtlGrid* const old : candy->getCoveredGrids()) {
            old->setCandy(nullptr);
            old->setState(GRID_STATE_LENT);
        }
        grid.setCandy(candy);
        for (CtlGrid* const covered : candy->getCoveredGrids()) {
            covered->setCandy(candy, true);
            covered->setState(GRID_STATE_FALLING);
        }
    } else {
        source.setCandy(nullptr);
        source.setState(GRID_STATE_LENT);
        grid.setCandy(candy);
        grid.setState(GRID_STATE_FALLING);
    }
    grid.setLendGrid(&source);
}

void checkNeedFill(CtlGrid& grid) {
    CtlGrid* const above = gridAt(OrvUtil::up(grid.getLogicPos()));
    if (isEntrance(above)) {
        grid.setState(GRID_STATE_EMPTY);
        return;
    }
    const s_portal* const portal = portalInto(grid);
    if (!portal && hasMark(grid, TILE_SPAWN)) {
        spawn(grid);
        return;
    }
    CtlGrid* const source = portal ? gridAt(portal->entrance) : above;
    if (!source || !source->canVerDrop() || (portal && source->isBigCandy())) {
        grid.setState(GRID_STATE_EMPTY);
    } else if (source->canDrop()) {
        pull(grid, *source);
        grid.setDropingUp(!portal || !portal->visible);
    } else {
        if (source->getState() == GRID_STATE_LENT)
            source->setState(GRID_STATE_WAITING);
        grid.setState(GRID_STATE_WAITING);
    }
}

// ---- Falling

/// Returns how far the piece falls in this frame.
float advance(GameCandy::Fall& fall, float dt) {
    const float speed = startSpeed + acceleration * fall.seconds;
    fall.seconds += dt;
    return speed < topSpeed ? speed * dt + acceleration * dt * dt / 2 : topSpeed * dt;
}

/// Shrinks and fades a piece in a portal. `size` is 1 outside the portal, and 0 at its mouth.
void showInPortal(GameCandy& candy, float size) {
    size = std::clamp(size, 0.0f, 1.0f);
    candy.setOpacity(static_cast<uint8_t>(size * 235 + 20));
    candy.setScale(size * 0.8f + 0.2f);
}

/// Returns where a piece on its way to a visible exit is drawn, if falling has brought it to `position`.
Vec2 passPortal(CtlGrid& exit, const s_portal& portal, Vec2 position) {
    constexpr int soundIntervalMs = 300;
    const Vec2 target = centerOf(exit.getLogicPos());
    if (!exit.getDropingUp()) {
        const Vec2 mouth = centerOf(portal.entrance) - Vec2(0, board::halfCell);
        if (position.y > mouth.y) {
            showInPortal(*exit.getCandy(), (position.y - mouth.y) / board::halfCell);
            return {mouth.x, position.y};
        }
        exit.setDropingUp(true);
        position = target + Vec2(0, board::halfCell);
    }
    showInPortal(*exit.getCandy(), 1 - (position.y - target.y) / board::halfCell);
    CtlAudioMgr::getInstance()->playEffect("sound_candy_portal.mp3", soundIntervalMs);
    return position;
}

/// Lets the cells that the piece of `grid` came from be filled again. They may have had their turn in this
/// frame, so unless the piece falls on, they wait: otherwise the board would seem still with a gap in it.
void releaseLendGrids(CtlGrid& grid, bool fallsOn) {
    const int side = grid.getCandy() ? grid.getCandy()->getSide() : 1;
    const Cell topLeft = grid.getLendGrid()->getLogicPos() - board::cellAt(0, side - 1);
    for (int column = 0; column < side; column++) {
        CtlGrid* const lent = gridAt(topLeft + board::cellAt(column, 0));
        if (lent && lent->getState() == GRID_STATE_LENT)
            lent->setState(fallsOn ? GRID_STATE_EMPTY : GRID_STATE_WAITING);
    }
    grid.setLendGrid(nullptr);
}

void land(CtlGrid& grid) {
    setStates(grid, GRID_STATE_LANDED, GRID_STATE_LANDED);
    grid.getCandy()->setPosition(centerOf(grid.getLogicPos()));
}

/// The piece has reached the centre of its cell, and goes on or lands.
void arrive(CtlGrid& grid) {
    GameCandy::Fall& fall = grid.getCandy()->getFall();
    const CtlGrid* const next = gridAt(OrvUtil::down(grid.getLogicPos()));
    // At the end of a column the piece keeps its speed, for the portal that may take it further.
    if (!next || isEntrance(&grid) || portalInto(*next)) {
        land(grid);
    } else if (next->needCheckFill() && !hasMark(*next, TILE_SPAWN) && grid.canVerDrop()) {
        setStates(grid, GRID_STATE_PASSING, GRID_STATE_PASSING);
        fall.cells++;
    } else {
        land(grid);
        fall.seconds = 0;
    }
}

void checkDropPosition(CtlGrid& grid, float dt) {
    GameCandy* const candy = grid.getCandy();
    const Vec2 target = centerOf(grid.getLogicPos());
    const float step = advance(candy->getFall(), dt);
    Vec2 position = candy->getPosition();
    position += Vec2(std::clamp(target.x - position.x, -step, step), -step);
    if (const s_portal* const portal = portalInto(grid); portal && portal->visible)
        position = passPortal(grid, *portal, position);
    candy->setPosition(position);

    const bool arrived = position.y <= target.y && grid.getDropingUp();
    if (const CtlGrid* const source = grid.getLendGrid()) {
        if (arrived || std::abs(position.y - centerOf(source->getLogicPos()).y) > clearance)
            releaseLendGrids(grid, !arrived);
    }
    if (arrived)
        arrive(grid);
}

// ---- Exits

void checkFilbertCollect(CtlGrid& grid) {
    if (grid.canBeat() && hasMark(grid, TILE_EXIT) && !grid.isTileLock())
        grid.getCandy()->collect();
}

}  // namespace

void step(CtlGrid& grid, float dt) {
    // Something may remove a piece without a hit while it falls or bounces.
    if (!grid.getCandy() && (grid.needJumpMove() || grid.needChangeDopPosition())) {
        grid.setState(GRID_STATE_EMPTY);
        if (grid.getLendGrid())
            releaseLendGrids(grid, false);
    }
    if (grid.needJumpMove())
        checkJumpMove(grid, dt);
    if (grid.needCheckFill())
        checkNeedFill(grid);
    if (grid.needChangeDopPosition())
        checkDropPosition(grid, dt);
    if (grid.getCandy())
        checkFilbertCollect(grid);
}

}  // namespace gravity
