/*
 * Shows a long list with few cells by reusing those that scroll out of sight. updatePositions()
 * sums the cell sizes, updateContentSize() fits the container to the sum, and arrange() searches
 * the positions for the first and last visible index, moves cells outside that range to freed_ and
 * requests the missing ones from the source, which can take old cells back through dequeue().
 * used_ and indices_ describe the same cells and have to change together. After a change of the
 * list, the positions have to be updated before the content size.
 */
#include "engine/ui/TableCells.h"

#include <algorithm>

namespace engine {

bool TableCells::setFillOrder(VerticalFillOrder order) {
    const bool changed = order != fillOrder_;
    fillOrder_ = order;
    return changed;
}

// ---- Positions

void TableCells::updatePositions() {
    const int64_t count = std::max<int64_t>(source_->countCells(), 0);
    // There is one entry more than there are cells: sizes of 50, 30 and 20 give 0, 50, 80 and 100,
    // so the end of each cell is the start of the next.
    positions_.assign(static_cast<size_t>(count) + 1, 0);
    float end = 0;
    for (int64_t i = 0; i < count; i++) {
        const Size size = source_->sizeOfCell(i);
        end += isHorizontal() ? size.width : size.height;
        positions_[static_cast<size_t>(i) + 1] = end;
    }
}

void TableCells::updateContentSize() {
    Size size;
    if (source_->countCells() > 0 && !positions_.empty()) {
        const Size& view = view_->getViewSize();
        const float length = positions_.back();
        size = isHorizontal() ? Size(length, view.height) : Size(view.width, length);
    }
    view_->setContentSize(size);

    const int direction = static_cast<int>(view_->getDirection());
    // reload() sets direction_ to -1, which matches no direction, so the offset is reset after a
    // reload as well.
    if (direction == direction_)
        return;
    direction_ = direction;
    view_->setContentOffset(isHorizontal() ? Vec2() : Vec2(0, view_->minContainerOffset().y));
}

Vec2 TableCells::rawOffsetFromIndex(int64_t index) const {
    const auto place = static_cast<size_t>(index);
    const float start = index >= 0 && place < positions_.size() ? positions_[place] : 0;
    return isHorizontal() ? Vec2(start, 0) : Vec2(0, start);
}

Vec2 TableCells::offsetFromIndex(int64_t index) const {
    Vec2 offset = rawOffsetFromIndex(index);
    // Positions count down from the top, but y is the height of the cell's lower edge: in content
    // 100 high, a cell of 50 at position 0 gets y = 50. In a horizontal list this aligns the cells
    // with the top edge.
    if (fillOrder_ == VerticalFillOrder::TopDown)
        offset.y = view_->getContentSize().height - offset.y - source_->sizeOfCell(index).height;
    return offset;
}

int64_t TableCells::rawIndexFromOffset(Vec2 offset) const {
    const float value = isHorizontal() ? offset.x : offset.y;
    int64_t low = 0;
    // The list may have changed since the positions were computed.
    int64_t high = std::min(source_->countCells(), static_cast<int64_t>(positions_.size()) - 1) - 1;
    // Both ends of a cell count as inside, so a value on a border goes to the cell that the search
    // meets first: with positions 0, 50, 80 and 100, both 50 and 80 give cell 1.
    while (low <= high) {
        const int64_t middle = low + (high - low) / 2;
        if (value < positions_[static_cast<size_t>(middle)])
            high = middle - 1;
        else if (value > positions_[static_cast<size_t>(middle) + 1])
            low = middle + 1;
        else
            return middle;
    }
    return low <= 0 ? 0 : -1;
}

int64_t TableCells::indexFromOffset(Vec2 offset) const {
    if (fillOrder_ == VerticalFillOrder::TopDown)
        offset.y = view_->getContentSize().height - offset.y;
    const int64_t index = rawIndexFromOffset(offset);
    return isInList(index) ? index : -1;
}

// ---- Cells

void TableCells::arrange() {
    const int64_t count = source_->countCells();
    if (count <= 0 || positions_.empty())
        return;
    sortUsed();
    source_->beforeArranging();

    const auto indexOr = [&](Vec2 offset) {
        const int64_t index = indexFromOffset(offset);
        return index == -1 ? count - 1 : index;
    };
    const Node* const container = view_->getContainer();
    const Size& view = view_->getViewSize();
    const Vec2 seen(view.width / container->getScaleX(), view.height / container->getScaleY());
    const Vec2 near = -view_->getContentOffset();
    const Vec2 far = near + seen;
    const bool topDown = fillOrder_ == VerticalFillOrder::TopDown;
    // In a top-down list the first visible cell is at the upper edge, which has the larger y.
    // Without zoom, content 500 high with cells of 50, in a view of 200 at offset -300, has its
    // edges at 500 and 300. These become positions 0 and 200 and give cells 0 and 4.
    const int64_t start = indexOr(topDown ? Vec2(near.x, far.y) : near);
    const int64_t end = indexOr(topDown ? Vec2(far.x, near.y) : far);

    while (!used_.empty() && used_.front()->getIndex() < start)
        moveOutOfSight(used_.front());
    // A last cell whose index is past the end of a shortened list stops this loop and stays in
    // use, where removeCell() can still find it.
    while (!used_.empty() && used_.back()->getIndex() > end && used_.back()->getIndex() < count)
        moveOutOfSight(used_.back());
    for (int64_t index = start; index <= end; index++) {
        // If the source returned null for an index, it is not in indices_ and is requested again
        // by the next arrange().
        if (!indices_.contains(index))
            updateCell(index);
    }
}

void TableCells::reload(bool cleanup) {
    direction_ = -1;
    const RefVector<TableViewCell> cells = used_;
    for (TableViewCell* cell : cells) {
        source_->willRecycle(cell);
        freed_.pushBack(cell);
        cell->reset();
        if (cell->getParent() == view_->getContainer())
            view_->getContainer()->removeChild(cell, cleanup);
    }
    indices_.clear();
    used_.clear();
    updatePositions();
    updateContentSize();
    view_->stopScrolling();
}

TableViewCell* TableCells::cellAt(int64_t index) const {
    if (!indices_.contains(index))
        return nullptr;
    for (TableViewCell* cell : used_) {
        if (cell->getIndex() == index)
            return cell;
    }
    return nullptr;
}

void TableCells::updateCell(int64_t index) {
    if (!isInList(index))
        return;
    // The old cell enters the reuse queue before makeCell() runs, so the source can already
    // dequeue it for the new one.
    if (TableViewCell* const old = cellAt(index))
        moveOutOfSight(old);
    const RefPtr<TableViewCell> cell(source_->makeCell(index));
    if (!cell)
        return;
    setIndexForCell(index, cell.get());
    addIfNecessary(cell.get());
}

void TableCells::insertCell(int64_t index) {
    if (!isInList(index))
        return;
    // The list already contains the new entry. Inserting at 4 turns cells 3, 4 and 5 into 3, 5 and
    // 6, and once indices_ is rebuilt, updateCell() finds no cell at 4 that it would recycle.
    for (TableViewCell* cell : used_) {
        if (cell->getIndex() >= index)
            cell->setIndex(cell->getIndex() + 1);
    }
    rebuildIndices();
    updatePositions();
    updateContentSize();
    // In a top-down list, y depends on the content height, so cells before the new entry have to
    // move too, and only after updateContentSize().
    for (TableViewCell* cell : used_)
        setIndexForCell(cell->getIndex(), cell);
    updateCell(index);
}

void TableCells::removeCell(int64_t index) {
    // The last entry's index is past the end of the list by now.
    TableViewCell* const removed = cellAt(index);
    if (!removed)
        return;
    moveOutOfSight(removed);
    updatePositions();
    for (TableViewCell* cell : used_) {
        if (cell->getIndex() > index)
            setIndexForCell(cell->getIndex() - 1, cell);
    }
    rebuildIndices();
}

TableViewCell* TableCells::dequeue() {
    if (freed_.empty())
        return nullptr;
    TableViewCell* const cell = freed_.front();
    // freed_ may hold the last reference, so the autorelease pool gets one before the cell is
    // erased there.
    cell->retain();
    cell->autorelease();
    freed_.eraseAt(0);
    return cell;
}

void TableCells::moveOutOfSight(TableViewCell* cell) {
    const RefPtr<TableViewCell> holder(cell);
    source_->willRecycle(cell);
    freed_.pushBack(cell);
    used_.eraseObject(cell);
    usedUnsorted_ = true;
    indices_.erase(cell->getIndex());
    cell->reset();
    if (cell->getParent() == view_->getContainer())
        view_->getContainer()->removeChild(cell, cleanup_);
}

void TableCells::setIndexForCell(int64_t index, TableViewCell* cell) {
    cell->setAnchorPoint({0, 0});
    cell->setPosition(offsetFromIndex(index));
    cell->setIndex(index);
}

void TableCells::addIfNecessary(TableViewCell* cell) {
    if (cell->getParent() != view_->getContainer())
        view_->getContainer()->addChild(cell);
    // A source may keep its cells itself instead of taking them from the queue.
    freed_.eraseObject(cell);
    used_.pushBack(cell);
    indices_.insert(cell->getIndex());
    // Cells are appended as they appear, so scrolling back can put cell 2 behind 3 and 4.
    // arrange() trims used_ from both ends and therefore sorts it first.
    usedUnsorted_ = true;
}

void TableCells::sortUsed() {
    if (!usedUnsorted_)
        return;
    usedUnsorted_ = false;
    used_.stableSort(
        [](const TableViewCell* a, const TableViewCell* b) { return a->getIndex() < b->getIndex(); });
}

void TableCells::rebuildIndices() {
    indices_.clear();
    for (const TableViewCell* cell : used_)
        indices_.insert(cell->getIndex());
}

}  // namespace engine
