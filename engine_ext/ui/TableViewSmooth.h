#pragma once

#include "engine/ui/TableCells.h"
#include "engine_ext/ui/ScrollViewSmooth.h"

class TableViewSmooth;

class TableViewDelegateSmooth : public ScrollViewDelegateSmooth {
public:
    using Cell = engine::TableViewCell;

    /// Called when a cell is tapped: the touch began on the cell and ended without scrolling, and the cell
    /// still has the same index.
    virtual void tableCellTouched(TableViewSmooth* table, Cell* cell) = 0;
    /// Called after tableCellTouched(), with the touch, if setTouchedHandleEnabled() is on and the finger
    /// has barely moved.
    virtual void tableCellTouchedHandle(TableViewSmooth* /*table*/, Cell* /*cell*/,
                                        engine::Touch* /*touch*/) {}
    /// These are called when a touch begins on a cell, and when that touch starts scrolling or ends, wherever
    /// it ends.
    virtual void tableCellHighlight(TableViewSmooth* /*table*/, Cell* /*cell*/) {}
    virtual void tableCellUnhighlight(TableViewSmooth* /*table*/, Cell* /*cell*/) {}
    virtual void tableCellWillRecycle(TableViewSmooth* /*table*/, Cell* /*cell*/) {}
};

/// Supplies a table's cells, their sizes and their count.
class TableViewDataSourceSmooth {
public:
    virtual ~TableViewDataSourceSmooth() = default;
    virtual engine::Size tableCellSizeForIndex(TableViewSmooth* table, int64_t /*index*/) {
        return cellSizeForTable(table);
    }
    virtual engine::Size cellSizeForTable(TableViewSmooth* /*table*/) { return {}; }
    /// Returns the cell for `index`: either a new one or a recycled one from dequeueCell().
    virtual engine::TableViewCell* tableCellAtIndex(TableViewSmooth* table, int64_t index) = 0;
    virtual int64_t numberOfCellsInTableView(TableViewSmooth* table) = 0;
};

/// A smooth scroll view that lays out cells along one axis and keeps only the visible ones as children. Cells
/// that scroll out of view are queued for reuse. By default it is vertical and fills from the bottom.
class TableViewSmooth : public ScrollViewSmooth,
                        public ScrollViewDelegateSmooth,
                        private engine::TableCells::Source {
public:
    using Cell = engine::TableViewCell;
    using VerticalFillOrder = engine::TableCells::VerticalFillOrder;

    static TableViewSmooth* create();
    static TableViewSmooth* create(TableViewDataSourceSmooth* dataSource, const Size& viewSize,
                                   engine::Node* container = nullptr);
    bool initWithViewSize(const Size& viewSize, engine::Node* container = nullptr) override;
    /// Initializes the view and lays out the cells of the data source, which is asked for the visible ones.
    bool initWithDataSource(TableViewDataSourceSmooth* dataSource, const Size& viewSize,
                            engine::Node* container);

    /// The data source and the delegate are not retained.
    void setDataSource(TableViewDataSourceSmooth* dataSource) { dataSource_ = dataSource; }
    TableViewDataSourceSmooth* getDataSource() const { return dataSource_; }
    void setTableDelegate(TableViewDelegateSmooth* delegate) { tableDelegate_ = delegate; }

    /// Sets the fill order. If the order changes while cells are shown, the table is reloaded.
    void setVerticalFillOrder(VerticalFillOrder order);
    VerticalFillOrder getVerticalFillOrder() const { return cells_.getFillOrder(); }
    /// Sets whether a cell's actions and timers are stopped when it is scrolled out of view. The default is
    /// true. A reload always stops them.
    void setOutSightClean(bool clean) { cells_.setCleanup(clean); }
    void setTouchedHandleEnabled(bool enabled) { touchedHandle_ = enabled; }

    /// Recycles all cells, scrolls to the start and requests everything from the data source again.
    void reloadData();
    /// Returns the cell at `index`, or null if that cell is not currently shown.
    Cell* cellAtIndex(int64_t index) const { return cells_.cellAt(index); }
    void updateCellAtIndex(int64_t index) { cells_.updateCell(index); }
    void insertCellAtIndex(int64_t index) { cells_.insertCell(index); }
    void removeCellAtIndex(int64_t index) { cells_.removeCell(index); }
    /// Removes the oldest cell from the reuse queue and returns it, or returns null if the queue is empty.
    /// The release pool keeps the cell alive until the end of the frame.
    Cell* dequeueCell() { return cells_.dequeue(); }

    // ---- Layout. An offset is a point in the container's space.

    /// Recomputes the cell positions from the sizes that the data source reports.
    void _updateCellPositions() { cells_.updatePositions(); }
    /// Resizes the container to fit the list.
    void _updateContentSize() { cells_.updateContentSize(); }
    /// Returns where the cell at `index` belongs, whether or not it is currently shown.
    Vec2 _offsetFromIndex(int64_t index) const { return cells_.offsetFromIndex(index); }
    /// Returns the index of the cell at `offset`: 0 before the start of the list, and -1 past its end or if
    /// it is empty.
    int64_t _indexFromOffset(Vec2 offset) const { return cells_.indexFromOffset(offset); }

    void scrollViewDidScroll(ScrollViewSmooth* view) override;
    void scrollViewDidZoom(ScrollViewSmooth* /*view*/) override {}

    void setTouchEnabled(bool enabled) override;
    bool onTouchBegan(engine::Touch* touch, engine::Event* event) override;
    void onTouchMoved(engine::Touch* touch, engine::Event* event) override;
    void onTouchEnded(engine::Touch* touch, engine::Event* event) override;
    void onTouchCancelled(engine::Touch* touch, engine::Event* event) override;

protected:
    ~TableViewSmooth() override;

    /// Returns the reuse queue, oldest cell first. Subclasses may remove any cell from it.
    engine::RefVector<Cell>& getFreedCells() { return cells_.freed(); }

private:
    int64_t countCells() override;
    Size sizeOfCell(int64_t index) override;
    Cell* makeCell(int64_t index) override;
    void willRecycle(Cell* cell) override;
    void beforeArranging() override;

    void unhighlightTouchedCell();
    void tellTouched(Cell* cell, engine::Touch* touch);

    engine::TableCells cells_{this, this};
    TableViewDataSourceSmooth* dataSource_ = nullptr;
    TableViewDelegateSmooth* tableDelegate_ = nullptr;
    // The cell under a single touch. It is cleared when the touch starts scrolling.
    engine::RefPtr<Cell> touchedCell_;
    int64_t touchedIndex_ = -1;
    Vec2 touchBegan_;
    bool touchedHandle_ = false;
};
