// How the board appears at the start of a level and dissolves after a win, and the springs below its exits.

#include <algorithm>
#include <cmath>

#include "Classes/UI/GameTools/IG_GameTools.h"
#include "Classes/UI/board/IG_TileMap.h"
#include "Classes/UI/level/LyGame.h"
#include "Classes/UI/tutorial/TutorialNode.h"
#include "Classes/board/CtlGameGuide.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/board/outline/Game9PalacesConstruct.h"
#include "Classes/board/tiles/CtlTileObjPuzzle.h"
#include "Classes/board/tiles/GameTile.h"
#include "Classes/effects/visual/shaders/CaptureNode.h"
#include "Classes/effects/visual/shaders/Ripple.h"
#include "Classes/game/DelayedStep.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/game.h"
#include "Classes/pieces/Figure.h"
#include "Classes/pieces/GameCandy.h"
#include "engine/actions/ActionColor.h"

using namespace engine;

namespace {

// In seconds.
constexpr float enterWavePerCell = 0.065f;
constexpr float quitWavePerCell = 0.1f;
constexpr float outlineEnterDelay = 0.5f;
constexpr float outlineQuitDelay = 0.3f;
// Shared by the tile backgrounds and by the start of the rules in a drop level, so both happen at
// the same moment.
constexpr float backgroundDelay = 1;
constexpr float roadFadeSeconds = 0.5f;
constexpr float rippleSeconds = 1;
constexpr float guideDelay = 0.3f;

constexpr float rippleVelocity = 0.3f;
constexpr int tutorialZOrder = 99999;
constexpr int springZOrder = 117;

/// Returns the distance between two places in whole cells along each axis.
float getWaveDistance(const Cell& origin, const Cell& cell) {
    // From (1, 1) to (4, 5) this is hypot(3, 4) = 5. Truncation treats both sides of a centre
    // between two cells alike: 3.5 - 0 and 3.5 - 7 both count as 3.
    return std::hypot(std::trunc(origin.x - cell.x), std::trunc(origin.y - cell.y));
}

// Returns the distance to the farthest grid, or 0 if the map has none. Times the seconds per cell,
// it is the delay of the last cell in a wave.
float getWaveReach(const Cell& origin) {
    float reach = 0;
    for (const CtlGrid& grid : CtlGridMap::getInstance()->getGrids())
        reach = std::max(reach, getWaveDistance(origin, grid.getLogicPos()));
    return reach;
}

Figure* createSpring() {
    Figure* const spring = Figure::create("spring", "spring", 1.5f);
    // Picks one of two idle animations at random. It ignores its argument, which is why the first
    // call below can pass an empty name.
    const auto idle = [](const std::string&) { return "normal_" + std::to_string(OrvUtil::randomInt(1, 2)); };
    spring->followWith(spring, idle);
    spring->play(idle({}));
    spring->setScale(0.75f);
    // Starts invisible, for doRoadFadeAction() to fade in.
    spring->setOpacity(0);
    return spring;
}

}  // namespace

// ---- Springs

void IG_TileMap::initDropRoad() {
    // Stays noCell in a level without exits.
    game::_dropPos = board::noCell;
    CtlGridMap* const map = CtlGridMap::getInstance();
    const std::span<CtlGrid> grids = map->getGrids();
    for (const CtlGrid& grid : grids) {
        const int column = static_cast<int>(grid.getLogicPos().x);
        // Several exits in one column share a spring, so a column that already has one is skipped.
        if (!(CtlLevelData::getInstance()->getTileAt(grid.getLogicPos()) & TILE_EXIT) || dropRoads_[column])
            continue;
        // The cell of the last grid, whichever column the exit is in.
        game::_dropPos = grids.back().getLogicPos();
        Figure* const spring = createSpring();
        // One row below the lowest row of the board.
        spring->setPosition(map->getGridPosition(board::cellAt(column, maxY_ + 1)));
        // The layer keeps the spring alive; dropRoads_ holds only weak pointers.
        getLyStaticObj()->addChild(spring, springZOrder);
        dropRoads_[column] = spring;
    }
}

void IG_TileMap::doRoadFadeAction(float delay, bool fadeIn) {
    // Springs and tutorial are looked up when the delay is over, so those that have gone by then
    // are skipped.
    const auto fade = [this, fadeIn] {
        for (const WeakPtr<Figure>& spring : dropRoads_) {
            if (spring)
                spring->runAction(FadeTo::create(roadFadeSeconds, fadeIn ? 255 : 0));
        }
        if (fadeIn && game::_tutorial)
            game::_tutorial->fadeIn();
    };
    runAfter(this, delay, "SCHEDULE_ONCE_DOROADFADE", fade);
}

// ---- The start

float IG_TileMap::doEnterAction() {
    if (TutorialNode::containGuide(game::_lvId))
        game::_lyGame->addChild(TutorialNode::create(game::_lvId), tutorialZOrder);
    for (const RefPtr<Game9PalacesConstruct>& outline : outlines_) {
        if (outline)
            outline->playInAni(outlineEnterDelay);
    }
    doEnterActionBg(backgroundDelay);
    CtlTileObjPuzzle::getInstance()->playInAnim();

    for (const CtlGrid& grid : CtlGridMap::getInstance()->getGrids()) {
        // A cell 3 columns and 4 rows from the origin starts after 5 * 0.065 = 0.325 s.
        const float delay = getWaveDistance(tappedCell_, grid.getLogicPos()) * enterWavePerCell;
        if (GameCandy* const candy = grid.getCandy()) {
            candy->playInAni(delay);
            // A large piece may reach out from under the slots.
            if (grid.isTilePuzzle() && candy->getSide() == 1)
                candy->setVisible(false);
        }
        grid.getTile()->playInAni(delay);
    }
    // The delay of the last cell, without the length of its own animation. The springs start to
    // fade in at that moment.
    const float seconds = getWaveReach(tappedCell_) * enterWavePerCell;
    doRoadFadeAction(seconds, true);
    if (CtlLevelData::getInstance()->isDropLevel())
        runAfter(this, backgroundDelay, "SCHEDULE_ONCE_START_DROPS", [this] { startUpdate(); });
    return seconds;
}

void IG_TileMap::doEnterActionBg(float delay) {
    const auto draw = [](float) {
        // The grids are fetched when the timer fires, not when it is set.
        for (const CtlGrid& grid : CtlGridMap::getInstance()->getGrids())
            grid.getTile()->drawBg();
    };
    scheduleOnce(draw, delay, "SCHEDULE_ONCE_DOBGENTER");
}

void IG_TileMap::lyGameTipFinish() {
    // With a guide, showBoost() is not called here but by the listener for EVENT_GUIDE_EXIT.
    if (CtlGameGuide::getInstance()->findGuide(game::_lvId)) {
        scheduleOnce([](float) { CtlGameGuide::getInstance()->showGuideCCB(); }, guideDelay,
                     "SCHEDULE_ONCE_GAMETIP_START");
    } else {
        showBoost();
    }
}

void IG_TileMap::showBoost() {
    // Reached both directly and after a guide. A level listed in GAME_GUIDE_INFO starts its rules
    // here; any other shows the tools first.
    const auto isOfLevel = [](const s_guide_info& guide) { return guide.levelId == game::_lvId; };
    if (std::any_of(GAME_GUIDE_INFO.begin(), GAME_GUIDE_INFO.end(), isOfLevel))
        startUpdate();
    else if (game::ig_GameTools)
        game::ig_GameTools->showOutTools();
}

// ---- The end

float IG_TileMap::doQuitAction() {
    for (const RefPtr<Game9PalacesConstruct>& outline : outlines_) {
        if (outline)
            outline->playOutAni(outlineQuitDelay);
    }
    // The wave starts at the last tapped cell if that is now without a piece. Otherwise it starts
    // at the middle of the board, with a ripple: columns 0 to 8 and rows 0 to 6 give (4, 3).
    Cell center = tappedCell_;
    if (CtlGridMap::getInstance()->getCandy(tappedCell_)) {
        center = board::cellAt(minX_ + maxX_, minY_ + maxY_) / 2;
        playRipple(center);
    }
    // From (4, 3), a corner cell at (0, 0) is 5 away, which makes 5 * 0.1 = 0.5 s. As on entering,
    // this covers the delay and not the animation that follows.
    const float seconds = getWaveReach(center) * quitWavePerCell;
    doRoadFadeAction(seconds, false);
    return seconds;
}

void IG_TileMap::playRipple(const Cell& center) {
    // The ripple is drawn by the capture node and not by the candy layer, so the position is
    // converted to world space.
    const Vec2 position =
        getLyCandyNormal()->convertToWorldSpace(CtlGridMap::getInstance()->getGridPosition(center));
    if (CaptureNode* const capture = game::_lyGame->getCaptureNode())
        capture->addChildEffect(Ripple::createRipple(position, rippleVelocity, rippleSeconds, 1));
    // Hides the whole board when the ripple's time is over, even if there is no capture node to
    // show the ripple.
    scheduleOnce([this](float) { setVisible(false); }, rippleSeconds, "SCHEDULE_ONCE_SHOCKWAVE");
}
