/*
 * Joins a smooth scroll view to the cell layout in cells_ and to the app's data source and table
 * delegate. The table is its own scroll delegate, so a scroll reaches scrollViewDidScroll(), which
 * has cells_ arrange itself. cells_ in turn calls back through the private Source overrides for
 * the count, sizes, new cells and recycling. A touch goes through the base class as well, while
 * touchedCell_ remembers the highlighted cell until the touch scrolls, ends or is cancelled.
 */
#include "engine_ext/ui/TableViewSmooth.h"

#include <cmath>
#include <utility>

using engine::RefPtr;
using engine::Size;
using engine::TableViewCell;
using engine::Touch;
using engine::Vec2;

namespace {

// The farthest a touch may move along each axis, in points, and still trigger tableCellTouchedHandle().
constexpr float handleReach = 50;

}  // namespace

TableViewSmooth* TableViewSmooth::create() {
    return create(nullptr, {});
}

TableViewSmooth* TableViewSmooth::create(TableViewDataSourceSmooth* dataSource, const Size& viewSize,
                                         engine::Node* container) {
    return engine::createWith<TableViewSmooth>(&TableViewSmooth::initWithDataSource, dataSource, viewSize,
                                               container);
}

TableViewSmooth::~TableViewSmooth() = default;

bool TableViewSmooth::initWithViewSize(const Size& viewSize, engine::Node* container) {
    if (!ScrollViewSmooth::initWithViewSize(viewSize, container))
        return false;
    setDirection(Direction::Vertical);
    // Arranging depends on this: another scroll delegate would take the calls that make cells_
    // follow the scroll position. Apps listen through tableDelegate_ instead.
    setDelegate(this);
    return true;
}

bool TableViewSmooth::initWithDataSource(TableViewDataSourceSmooth* dataSource, const Size& viewSize,
                                         engine::Node* container) {
    if (!initWithViewSize(viewSize, container))
        return false;
    // Must come before the layout, which asks the data source for the count and sizes.
    setDataSource(dataSource);
    _updateCellPositions();
    _updateContentSize();
    return true;
}

void TableViewSmooth::setVerticalFillOrder(VerticalFillOrder order) {
    // setFillOrder() stands first in the condition so that the order is stored even when there are
    // no cells to reload.
    if (cells_.setFillOrder(order) && cells_.hasCells())
        reloadData();
}

void TableViewSmooth::reloadData() {
    cells_.reload(true);
    if (countCells() > 0)
        scrollViewDidScroll(this);
}

void TableViewSmooth::scrollViewDidScroll(ScrollViewSmooth* /*view*/) {
    cells_.arrange();
}

void TableViewSmooth::beforeArranging() {
    if (tableDelegate_)
        tableDelegate_->scrollViewDidScroll(this);
}

int64_t TableViewSmooth::countCells() {
    return dataSource_ ? dataSource_->numberOfCellsInTableView(this) : 0;
}

Size TableViewSmooth::sizeOfCell(int64_t index) {
    return dataSource_ ? dataSource_->tableCellSizeForIndex(this, index) : Size();
}

TableViewCell* TableViewSmooth::makeCell(int64_t index) {
    // Needs a data source, unlike the two methods above. Without one countCells() returns 0, so no
    // index is valid.
    return dataSource_->tableCellAtIndex(this, index);
}

void TableViewSmooth::willRecycle(Cell* cell) {
    if (tableDelegate_)
        tableDelegate_->tableCellWillRecycle(this, cell);
}

// ---- Touches

void TableViewSmooth::setTouchEnabled(bool enabled) {
    ScrollViewSmooth::setTouchEnabled(enabled);
    if (!enabled)
        unhighlightTouchedCell();
}

bool TableViewSmooth::onTouchBegan(Touch* touch, engine::Event* event) {
    if (!ScrollViewSmooth::onTouchBegan(touch, event))
        return false;
    if (touchedHandle_)
        touchBegan_ = touch->getLocation();
    // With a second finger, or a touch that caught a glide, the touch cannot become a tap.
    // touchedCell_ is left null, so onTouchEnded() reports nothing, but the touch is still
    // accepted.
    if (getTouchCount() != 1 || hasCaughtGlide()) {
        unhighlightTouchedCell();
        return true;
    }
    touchedCell_ = cells_.cellAt(getContainer()->convertToNodeSpace(touch->getLocation()));
    // The index is kept beside the cell because a cell object can be reused for another entry
    // while the finger is down.
    touchedIndex_ = touchedCell_ ? touchedCell_->getIndex() : -1;
    if (touchedCell_ && tableDelegate_)
        tableDelegate_->tableCellHighlight(this, touchedCell_.get());
    return true;
}

void TableViewSmooth::onTouchMoved(Touch* touch, engine::Event* event) {
    ScrollViewSmooth::onTouchMoved(touch, event);
    if (isTouchMoved())
        unhighlightTouchedCell();
}

void TableViewSmooth::onTouchEnded(Touch* touch, engine::Event* event) {
    // This reference keeps the cell alive through the callbacks below, after touchedCell_ has been
    // cleared.
    const RefPtr<Cell> cell = touchedCell_;
    // If the cell was recycled during the touch, it no longer shows the entry that was touched.
    const bool isTap = cell && cell->getIndex() == touchedIndex_ && isVisibleInTree() &&
                       getViewRect().containsPoint(touch->getLocation());
    unhighlightTouchedCell();
    if (isTap)
        tellTouched(cell.get(), touch);
    ScrollViewSmooth::onTouchEnded(touch, event);
}

void TableViewSmooth::tellTouched(Cell* cell, Touch* touch) {
    if (!tableDelegate_)
        return;
    tableDelegate_->tableCellTouched(this, cell);
    const Vec2 moved = touch->getLocation() - touchBegan_;
    // The delegate is tested again because tableCellTouched() runs app code that may have unset
    // it. The limit applies to each axis by itself: a move of (50, -50) passes, (51, 0) does not.
    if (touchedHandle_ && tableDelegate_ && std::abs(moved.x) <= handleReach &&
        std::abs(moved.y) <= handleReach)
        tableDelegate_->tableCellTouchedHandle(this, cell, touch);
}

void TableViewSmooth::onTouchCancelled(Touch* touch, engine::Event* event) {
    ScrollViewSmooth::onTouchCancelled(touch, event);
    unhighlightTouchedCell();
}

void TableViewSmooth::unhighlightTouchedCell() {
    // Clearing the field before the callback means that a nested call finds null, so a cell is
    // unhighlighted only once.
    const RefPtr<Cell> cell = std::exchange(touchedCell_, nullptr);
    if (cell && tableDelegate_)
        tableDelegate_->tableCellUnhighlight(this, cell.get());
}
