#include "Classes/UI/map/CustomTableView.h"

#include <cmath>

#include "Classes/UI/map/IG_LevelNormal.h"
#include "Classes/UI/map/LyMap.h"
#include "Classes/game/game.h"
#include "engine/label/Label.h"

using engine::Vec2;

namespace {

/// The farthest that a finger may move along each axis, in points, and still tap a level.
constexpr float tapReach = 50;
/// How far the touch area is shifted below a label, in the label's own space, so that it covers the button.
constexpr float touchAreaDrop = 101;

bool isOnLabel(const engine::Label& label, Vec2 worldPoint) {
    return engine::Rect({0, -touchAreaDrop}, label.getContentSize())
        .containsPoint(label.convertToNodeSpace(worldPoint));
}

/// Returns the button of the lowest level whose label holds both points, or null.
IG_LevelNormal* findTappedButton(const LyMap& map, Vec2 down, Vec2 up) {
    for (int level = 1; level <= game::_game_level_len; level++) {
        IG_LevelNormal* const button = map.getLevelButton(level);
        const engine::Label* const label = map.getLevelLabel(level);
        if (button && label && isOnLabel(*label, down) && isOnLabel(*label, up))
            return button;
    }
    return nullptr;
}

}  // namespace

int CustomTableView::_tableviewcount = 0;

CustomTableView* CustomTableView::create(TableViewDataSourceSmooth* source, const Size& viewSize,
                                         engine::Node* container) {
    return engine::createWith<CustomTableView>(&CustomTableView::initWithDataSource, source, viewSize,
                                               container);
}

CustomTableView::CustomTableView() {
    ++_tableviewcount;
}

CustomTableView::~CustomTableView() {
    --_tableviewcount;
}

CustomTableView::Cell* CustomTableView::dequeueCell(int kind) {
    for (Cell* cell : getFreedCells()) {
        if (cell->getTag() == kind) {
            cell->retain();
            cell->autorelease();
            getFreedCells().eraseObject(cell);
            return cell;
        }
    }
    return nullptr;
}

void CustomTableView::onTouchEnded(engine::Touch* touch, engine::Event* event) {
    const Vec2 down = touch->getStartLocation();
    const Vec2 up = touch->getLocation();
    const Vec2 moved = up - down;
    if (game::_lyMap && !hasCaughtGlide() && std::abs(moved.x) <= tapReach && std::abs(moved.y) <= tapReach) {
        if (IG_LevelNormal* const button = findTappedButton(*game::_lyMap.get(), down, up))
            button->onPlay();
    }
    TableViewSmooth::onTouchEnded(touch, event);
}
