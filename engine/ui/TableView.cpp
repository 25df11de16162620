#include "engine/ui/TableView.h"

namespace engine {

TableView* TableView::create(TableViewDataSource* dataSource, const Size& viewSize, Node* container) {
    auto* const table = createWith<TableView>(&TableView::initWithViewSize, viewSize, container);
    if (table)
        table->setDataSource(dataSource);
    return table;
}

bool TableView::initWithViewSize(const Size& viewSize, Node* container) {
    if (!ScrollView::initWithViewSize(viewSize, container))
        return false;
    setDirection(Direction::Vertical);
    cells_.setCleanup(false);
    return true;
}

void TableView::setDelegate(TableViewDelegate* delegate) {
    delegate_ = delegate;
    ScrollView::setDelegate(delegate);
}

void TableView::setVerticalFillOrder(VerticalFillOrder order) {
    if (cells_.setFillOrder(order) && cells_.hasCells())
        reloadData();
}

void TableView::reloadData() {
    touchedCell_ = nullptr;
    cells_.reload(false);
    cells_.arrange();
}

void TableView::didScroll() {
    cells_.arrange();
    ScrollView::didScroll();
}

int64_t TableView::countCells() {
    return dataSource_ ? dataSource_->numberOfCellsInTableView(this) : 0;
}

Size TableView::sizeOfCell(int64_t index) {
    return dataSource_ ? dataSource_->tableCellSizeForIndex(this, index) : Size();
}

TableViewCell* TableView::makeCell(int64_t index) {
    return dataSource_->tableCellAtIndex(this, index);
}

bool TableView::onTouchBegan(Touch* touch, Event* event) {
    if (!ScrollView::onTouchBegan(touch, event))
        return false;
    touchedCell_ = getTouchCount() == 1 && !hasCaughtGlide()
                       ? cells_.cellAt(getContainer()->convertToNodeSpace(touch->getLocation()))
                       : nullptr;
    touchedIndex_ = touchedCell_ ? touchedCell_->getIndex() : TableViewCell::noIndex;
    return true;
}

void TableView::onTouchMoved(Touch* touch, Event* event) {
    ScrollView::onTouchMoved(touch, event);
    if (isTouchMoved())
        touchedCell_ = nullptr;
}

void TableView::onTouchEnded(Touch* touch, Event* event) {
    const RefPtr<TableViewCell> cell = std::exchange(touchedCell_, nullptr);
    ScrollView::onTouchEnded(touch, event);
    // A cell that was recycled during the touch no longer shows the entry that was touched.
    if (cell && cell->getIndex() == touchedIndex_ && delegate_ && isVisibleInTree() &&
        getViewRect().containsPoint(touch->getLocation()))
        delegate_->tableCellTouched(this, cell.get());
}

void TableView::onTouchCancelled(Touch* touch, Event* event) {
    ScrollView::onTouchCancelled(touch, event);
    touchedCell_ = nullptr;
}

}  // namespace engine
