// The board's input and its frame. The other files of the class build the level, and animate its start and
// its end.

#include "Classes/UI/board/IG_TileMap.h"

#include <iterator>

#include "Classes/UI/GameTools/CtlToolsEfx.h"
#include "Classes/UI/tutorial/TutorialNode.h"
#include "Classes/board/CtlGameGuide.h"
#include "Classes/board/CtlGameInput.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/outline/Game9PalacesConstruct.h"
#include "Classes/game/game.h"
#include "Classes/pieces/GameCandy.h"
#include "engine/app/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListener.h"
#include "engine/events/Touch.h"

using namespace engine;

namespace {

// One row describes a layer twice over: the member to look for in the scene file, and the z-order
// to use whether it is found or has to be created.
struct LayerInfo {
    const char* member;
    int zOrder;
};

/// By LayerId. The layers of CtlLyCandy go between them, from 9 up and from 196 to 199.
constexpr LayerInfo layerInfos[] = {
    {"lyEdge", 0},          {"lyBoxBottom1", 3},    {"lyBoxBottom2", 4},    {"lyCandyNormal", 5},
    {"lyBox1", 6},          {"lyBox2", 7},          {"lySnow1", 8},         {"lySnow2", 9},
    {"lyCandyConnect", 91}, {"lyCandyHVB", 92},     {"lyCandyRainbow", 93}, {"lyCandyTop", 200},
    {"lyCandyLock", 201},   {"lyCandyPuzzle", 202}, {"lyStaticObjOO", 203}, {"lyStaticObj", 204},
    {"lyTouch", 206},
};

// Takes a point in the coordinates of the touch layer. It tests the full board extent, which may
// include places without a grid.
bool isOverBoard(const Vec2& point) {
    return Rect(0, 0, board::width, board::height).containsPoint(point);
}

}  // namespace

IG_TileMap* IG_TileMap::Layer() {
    return dynamic_cast<IG_TileMap*>(
        read("IG_TileMap.lumora", {{"IG_TileMap", adopt(new IG_TileMapLoader())}}));
}

IG_TileMap::IG_TileMap() {
    game::_IG_TileMap = this;
    // This is how a level continues after its guide: lyGameTipFinish() shows the guide and
    // returns, and the guide's exit event leads to showBoost().
    Director::getInstance()->getEventDispatcher()->addCustomEventListener(
        EVENT_GUIDE_EXIT, this, [this](EventCustom*) { showBoost(); });
}

IG_TileMap::~IG_TileMap() = default;

// ---- Layers

void IG_TileMap::onNodeLoaded(Node* /*node*/, lumora::NodeLoader* /*loader*/) {
    // The table is indexed by LayerId, so a new id without a row must not compile.
    static_assert(std::size(layerInfos) == layerCount);
    for (size_t id = 0; id < layerCount; id++) {
        const auto [member, zOrder] = layerInfos[id];
        Node* const layer = getMember<Node>(member);
        // A layer missing from the scene file is created, so after the loop each entry of layers_
        // is set and can be used without a null check.
        layers_[id] = layer ? layer : addLayer(zOrder);
        // The edge layer keeps the z-order from the scene file if it was found there.
        if (id != edge)
            layers_[id]->setLocalZOrder(zOrder);
    }
    // Must follow the loop, because the listener is attached to layers_[touch].
    listenToTouches();
}

// ---- The frame

void IG_TileMap::startUpdate() {
    scheduleUpdate();
    CtlGameInput::getInstance()->enableInput(true, INPUT_CONTROL_GAME_FIRST_START);
}

void IG_TileMap::update(float dt) {
    // Runs only after startUpdate() has scheduled it, so the rules stand still during the enter
    // animation and the guide.
    CtlGridMap::getInstance()->update(dt);
}

// ---- Input

void IG_TileMap::listenToTouches() {
    Node* const layer = layers_[touch].get();
    const auto pointOf = [layer](const Touch* finger) {
        return layer->convertToNodeSpace(finger->getLocation());
    };
    auto* const listener = EventListenerTouchOneByOne::create();
    listener->setSwallowTouches(true);
    listener->onTouchBegan = [this, pointOf](Touch* finger, Event*) {
        return onBoardTouched(pointOf(finger));
    };
    listener->onTouchMoved = [this, pointOf](Touch* finger, Event*) { onBoardDragged(pointOf(finger)); };
    listener->onTouchEnded = [this, pointOf](Touch* finger, Event*) { onBoardReleased(pointOf(finger)); };
    listener->onTouchCancelled = [](Touch*, Event*) { CtlToolsEfx::getInstance()->cancelToolUsing(); };
    Director::getInstance()->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener, layer);
}

bool IG_TileMap::onBoardTouched(const Vec2& point) {
    // Returning false gives up the whole touch: this finger then causes no drag or release calls.
    if (!CtlGameInput::getInstance()->canInput() || !isOverBoard(point))
        return false;
    if (getState() == State::AimingBooster)
        CtlToolsEfx::getInstance()->onBoostGestureBegin(point);
    else
        tapConsumed_ = false;
    return true;
}

void IG_TileMap::onBoardDragged(const Vec2& point) {
    if (CtlGameInput::getInstance()->canInput() && getState() == State::AimingBooster)
        CtlToolsEfx::getInstance()->onBoostGestureMove(point);
}

void IG_TileMap::onBoardReleased(const Vec2& point) {
    // Something may have blocked input since the finger came down.
    if (!CtlGameInput::getInstance()->canInput() || !isOverBoard(point)) {
        // Also ends an aimed booster whose finger was lifted outside the board.
        CtlToolsEfx::getInstance()->cancelToolUsing();
    } else if (getState() == State::AimingBooster) {
        CtlToolsEfx::getInstance()->onBoostGestureLeave(point);
    } else if (getState() == State::Playing && !tapConsumed_) {
        onTilemapGestureEnd(point);
    }
}

void IG_TileMap::onTilemapGestureEnd(const Vec2& point) {
    const Cell cell = findCell(point);
    // A release between cells leaves tapConsumed_ unset, so another finger can still make the tap.
    if (cell == board::noCell)
        return;
    // Recorded even if the tap makes no move, since the quit wave starts from here.
    tappedCell_ = cell;
    tapConsumed_ = true;

    // Evaluated before the event is sent, so the check below does not depend on what the listeners
    // do to the tutorial.
    const bool guided = game::_tutorial && game::_tutorial->isTouchGuideCandy(cell);
    if (guided)
        Director::getInstance()->getEventDispatcher()->dispatchCustomEvent(EVENT_TOTORIAL_NEXTSTEP);
    const CtlGrid* const grid = CtlGridMap::getInstance()->getCtlGrid(cell);
    // findCell() knows only the geometry, so there may be no grid here. During a tutorial, taps on
    // cells it does not point at are ignored.
    if (!grid || (game::_tutorial && !guided))
        return;
    if (grid->beTouching()) {
        playTouchMoveNormal(cell);
    } else if (grid->getCandy() && !game::_tutorial) {
        // A piece that cannot be played shakes as an answer to the tap.
        grid->getCandy()->candyShake(cell);
    }
}

void IG_TileMap::playTouchMoveNormal(const Cell& cell) {
    CtlGridMap::getInstance()->stopTip();
    CtlGridMap::getInstance()->checkMerge(cell);
}

Rect IG_TileMap::getCandyRect(const Cell& cell) {
    const Vec2 center = CtlGridMap::getInstance()->getGridPosition(cell);
    return {center.x - board::halfCell, center.y - board::halfCell, board::cellSize, board::cellSize};
}

// On a border, the lower row and the left column win.
Cell IG_TileMap::findCell(const Vec2& point) const {
    // Rows are scanned from the bottom up and columns from the left, and the first hit wins. A
    // point on the border of rows 4 and 5 thus gives row 5.
    for (int row = maxY_; row >= minY_; row--) {
        for (int column = minX_; column <= maxX_; column++) {
            if (getCandyRect(board::cellAt(column, row)).containsPoint(point))
                return board::cellAt(column, row);
        }
    }
    return board::noCell;
}

Cell IG_TileMap::getCandyPos(const Vec2& point) const {
    for (const CtlGrid& grid : CtlGridMap::getInstance()->getGrids()) {
        // The hit is tested against the cell of the grid, but the result is the piece's own cell.
        // The two can differ for a piece that covers several cells.
        if (grid.getCandy() && getCandyRect(grid.getLogicPos()).containsPoint(point))
            return grid.getCandy()->getLogicPos();
    }
    return board::noCell;
}
