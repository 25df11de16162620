#pragma once

#include <cstdint>
#include <set>
#include <vector>

#include "engine/base/RefVector.h"
#include "engine/ui/ScrollArea.h"
#include "engine/ui/TableViewCell.h"

namespace engine {

/// Manages the cells of a list in a scroll area: their positions along the scrolling axis, the cells in use,
/// and the cells waiting for reuse. Only visible cells are in use.
class TableCells {
public:
    /// Whether the first cell is at the top (0) or at the bottom (1). Not meaningful for horizontal lists.
    enum class VerticalFillOrder { TopDown, BottomUp };

    /// Interface through which the table provides its list.
    class Source {
    public:
        virtual int64_t countCells() = 0;
        virtual Size sizeOfCell(int64_t index) = 0;
        /// Returns the cell for `index`, or null to leave that position empty.
        virtual TableViewCell* makeCell(int64_t index) = 0;
        virtual void willRecycle(TableViewCell* /*cell*/) {}
        /// Called after the view has scrolled, before the cells are rearranged.
        virtual void beforeArranging() {}

    protected:
        ~Source() = default;
    };

    /// `view` and `source` must outlive this object.
    TableCells(ScrollArea* view, Source* source) : view_(view), source_(source) {}

    /// Sets the fill order. Returns true if it changed.
    bool setFillOrder(VerticalFillOrder order);
    VerticalFillOrder getFillOrder() const { return fillOrder_; }
    /// Sets whether cells that are scrolled out of view have their actions and timers stopped. By default
    /// they do. Otherwise these pause until the cell is shown again.
    void setCleanup(bool cleanup) { cleanup_ = cleanup; }

    /// Recomputes the cell positions from the sizes that the source reports.
    void updatePositions();
    /// Resizes the container to fit the list, and scrolls to the start if the direction has changed.
    void updateContentSize();
    /// Recycles all cells, recomputes the layout and resets the scroll offset. arrange() then requests new
    /// cells. If `cleanup` is true, the actions and timers of the old ones are stopped.
    void reload(bool cleanup);
    /// Recycles the cells that are no longer visible and requests those that have become visible.
    void arrange();

    /// Requests the cell at `index` from the source again.
    void updateCell(int64_t index);
    /// Updates the cells after an entry was inserted into the list at `index`.
    void insertCell(int64_t index);
    /// Updates the cells after the entry at `index` was removed from the list. The content keeps its size
    /// until updateContentSize(). Does nothing if that cell is not in use.
    void removeCell(int64_t index);

    /// Returns the cell in use at `index`, or null.
    TableViewCell* cellAt(int64_t index) const;
    /// Returns the cell in use at a point in the container's space, or null.
    TableViewCell* cellAt(Vec2 point) const { return cellAt(indexFromOffset(point)); }
    bool hasCells() const { return !used_.empty(); }
    /// Removes the oldest cell from the reuse queue and returns it, or returns null if the queue is empty.
    /// The cell stays alive until the end of the frame.
    TableViewCell* dequeue();
    /// Returns the reuse queue, oldest cell first.
    RefVector<TableViewCell>& freed() { return freed_; }

    // An offset is a point in the container's space.

    /// Returns where the cell at `index` belongs, whether or not it is in use.
    Vec2 offsetFromIndex(int64_t index) const;
    /// Returns the index of the cell at `offset`: 0 before the start of the list, and -1 past its end or if
    /// it is empty.
    int64_t indexFromOffset(Vec2 offset) const;

private:
    /// Returns the offset at which a cell begins, measured from the start of the list.
    Vec2 rawOffsetFromIndex(int64_t index) const;
    int64_t rawIndexFromOffset(Vec2 offset) const;
    void moveOutOfSight(TableViewCell* cell);
    void setIndexForCell(int64_t index, TableViewCell* cell);
    void addIfNecessary(TableViewCell* cell);
    bool isHorizontal() const { return view_->getDirection() == ScrollArea::Direction::Horizontal; }
    bool isInList(int64_t index) const { return index >= 0 && index < source_->countCells(); }
    void sortUsed();
    void rebuildIndices();

    ScrollArea* view_;
    Source* source_;
    // The start of each cell along the axis, followed by the end of the last cell.
    std::vector<float> positions_;
    // The indices of the cells in use.
    std::set<int64_t> indices_;
    // Sorted by index, unless `usedUnsorted_` is set.
    RefVector<TableViewCell> used_;
    RefVector<TableViewCell> freed_;
    // The scrolling direction at the last updateContentSize(); -1 before the first call and after reload().
    int direction_ = -1;
    VerticalFillOrder fillOrder_ = VerticalFillOrder::BottomUp;
    bool usedUnsorted_ = false;
    bool cleanup_ = true;
};

}  // namespace engine
