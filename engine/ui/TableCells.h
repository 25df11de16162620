#pragma once

#include <cstdint>
#include <set>
#include <vector>

#include "engine/base/RefVector.h"
#include "engine/ui/ScrollArea.h"
#include "engine/ui/TableViewCell.h"

namespace engine {

/// The cells of a list in a scroll area: where each lies along the scrolling axis, which are in use, and
/// which wait to be used again. Only cells that can be seen are in use.
class TableCells {
public:
    /// 0: the first cell at the top; 1: at the bottom. Has no meaning for horizontal lists.
    enum class VerticalFillOrder { TopDown, BottomUp };

    /// What the table tells of its list.
    class Source {
    public:
        virtual int64_t countCells() = 0;
        virtual Size sizeOfCell(int64_t index) = 0;
        /// May be null, which leaves the place empty.
        virtual TableViewCell* makeCell(int64_t index) = 0;
        virtual void willRecycle(TableViewCell* /*cell*/) {}
        /// The view has scrolled; the cells follow now.
        virtual void beforeArranging() {}

    protected:
        ~Source() = default;
    };

    /// Both live longer than this object.
    TableCells(ScrollArea* view, Source* source) : view_(view), source_(source) {}

    /// False when it was so already.
    bool setFillOrder(VerticalFillOrder order);
    VerticalFillOrder getFillOrder() const { return fillOrder_; }
    /// Whether cells that leave the view lose their actions and timers.
    void setCleanup(bool cleanup) { cleanup_ = cleanup; }

    /// Asks for all sizes again.
    void updatePositions();
    /// Makes the container as long as the list, and scrolls to the start when the direction has changed.
    void updateContentSize();
    /// Scrolls to the start and asks for every cell anew.
    void reload();
    /// Recycles the cells that cannot be seen and asks for those that can.
    void arrange();

    /// Asks for the cell anew.
    void updateCell(int64_t index);
    /// The list has one more entry, at `index`.
    void insertCell(int64_t index);
    /// The list has lost the entry at `index`. The content keeps its size until the next update.
    void removeCell(int64_t index);

    /// The cell in use at that place, or null.
    TableViewCell* cellAt(int64_t index) const;
    /// The same by a point in the container's space.
    TableViewCell* cellAt(Vec2 point) const { return cellAt(indexFromOffset(point)); }
    bool hasCells() const { return !used_.empty(); }
    /// The cell that has waited longest, no longer waiting, or null. It lives until the end of the frame.
    TableViewCell* dequeue();
    /// Oldest first.
    RefVector<TableViewCell>& freed() { return freed_; }

    // Steps of the layout. An offset is a point in the container's space.

    /// Where the cell of that index begins, counted from the start of the list.
    Vec2 rawOffsetFromIndex(int64_t index) const;
    Vec2 offsetFromIndex(int64_t index) const;
    int64_t rawIndexFromOffset(Vec2 offset) const;
    /// -1 beside the list.
    int64_t indexFromOffset(Vec2 offset) const;
    void moveOutOfSight(TableViewCell* cell);
    void setIndexForCell(int64_t index, TableViewCell* cell);
    void addIfNecessary(TableViewCell* cell);

private:
    bool isHorizontal() const { return view_->getDirection() == ScrollArea::Direction::Horizontal; }
    bool isInList(int64_t index) const { return index >= 0 && index < source_->countCells(); }
    void sortUsed();
    void rebuildIndices();

    ScrollArea* view_;
    Source* source_;
    // Start of each cell along the axis, and the end of the last.
    std::vector<float> positions_;
    // Of the cells in use.
    std::set<int64_t> indices_;
    // By index, unless unsorted.
    RefVector<TableViewCell> used_;
    RefVector<TableViewCell> freed_;
    // At the last update of the content size; -1 before the first one.
    int direction_ = -1;
    VerticalFillOrder fillOrder_ = VerticalFillOrder::BottomUp;
    bool usedUnsorted_ = false;
    bool cleanup_ = true;
};

}  // namespace engine
