#pragma once

#include "engine/ui/TableCells.h"
#include "engine_ext/ui/ScrollViewSmooth.h"

class TableViewSmooth;

class TableViewDelegateSmooth : public ScrollViewDelegateSmooth {
public:
    using Cell = engine::TableViewCell;

    /// A finger was lifted that had landed on the cell and not scrolled, and the cell has kept its index.
    virtual void tableCellTouched(TableViewSmooth* table, Cell* cell) = 0;
    /// Follows it with the touch, when the table's touched-handle switch is on and the finger has hardly
    /// moved.
    virtual void tableCellTouchedHandle(TableViewSmooth* /*table*/, Cell* /*cell*/,
                                        engine::Touch* /*touch*/) {}
    /// A finger landed on the cell; then it scrolled or left.
    virtual void tableCellHighlight(TableViewSmooth* /*table*/, Cell* /*cell*/) {}
    virtual void tableCellUnhighlight(TableViewSmooth* /*table*/, Cell* /*cell*/) {}
    virtual void tableCellWillRecycle(TableViewSmooth* /*table*/, Cell* /*cell*/) {}
};

/// Tells a table what it lists.
class TableViewDataSourceSmooth {
public:
    virtual ~TableViewDataSourceSmooth() = default;
    virtual engine::Size tableCellSizeForIndex(TableViewSmooth* table, int64_t /*index*/) {
        return cellSizeForTable(table);
    }
    virtual engine::Size cellSizeForTable(TableViewSmooth* /*table*/) { return {}; }
    /// A new cell, or one that dequeueCell() hands out.
    virtual engine::TableViewCell* tableCellAtIndex(TableViewSmooth* table, int64_t index) = 0;
    virtual int64_t numberOfCellsInTableView(TableViewSmooth* table) = 0;
};

/// A smooth scroll view that lists cells along one axis and only has those that can be seen. Cells that leave
/// the view wait to be used again. Vertical and filled from the bottom at first.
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

    /// Neither is retained.
    void setDataSource(TableViewDataSourceSmooth* dataSource) { dataSource_ = dataSource; }
    TableViewDataSourceSmooth* getDataSource() const { return dataSource_; }
    void setTableDelegate(TableViewDelegateSmooth* delegate) { tableDelegate_ = delegate; }
    TableViewDelegateSmooth* getTableDelegate() const { return tableDelegate_; }

    /// A change reloads a table that shows cells.
    void setVerticalFillOrder(VerticalFillOrder order);
    VerticalFillOrder getVerticalFillOrder() const { return cells_.getFillOrder(); }
    /// Whether cells that leave the view lose their actions and timers. On at first.
    void setOutSightClean(bool clean) { cells_.setCleanup(clean); }
    void setTouchedHandleEnabled(bool enabled) { touchedHandle_ = enabled; }

    /// Recycles all cells, scrolls to the start and asks for everything anew.
    void reloadData();
    /// The shown cell of that index, or null.
    Cell* cellAtIndex(int64_t index) const { return cells_.cellAt(index); }
    void updateCellAtIndex(int64_t index) { cells_.updateCell(index); }
    void insertCellAtIndex(int64_t index) { cells_.insertCell(index); }
    void removeCellAtIndex(int64_t index) { cells_.removeCell(index); }
    /// The cell that has waited longest, or null. It lives until the end of the frame.
    Cell* dequeueCell() { return cells_.dequeue(); }

    // ---- Steps of the layout. An offset is a point in the container's space.

    void _updateCellPositions() { cells_.updatePositions(); }
    void _updateContentSize() { cells_.updateContentSize(); }
    Vec2 __offsetFromIndex(int64_t index) const { return cells_.rawOffsetFromIndex(index); }
    Vec2 _offsetFromIndex(int64_t index) const { return cells_.offsetFromIndex(index); }
    int64_t __indexFromOffset(Vec2 offset) const { return cells_.rawIndexFromOffset(offset); }
    int64_t _indexFromOffset(Vec2 offset) const { return cells_.indexFromOffset(offset); }
    void _moveCellOutOfSight(Cell* cell) { cells_.moveOutOfSight(cell); }
    void _setIndexForCell(int64_t index, Cell* cell) { cells_.setIndexForCell(index, cell); }
    void _addCellIfNecessary(Cell* cell) { cells_.addIfNecessary(cell); }

    void scrollViewDidScroll(ScrollViewSmooth* view) override;
    void scrollViewDidZoom(ScrollViewSmooth* /*view*/) override {}

    bool onTouchBegan(engine::Touch* touch, engine::Event* event) override;
    void onTouchMoved(engine::Touch* touch, engine::Event* event) override;
    void onTouchEnded(engine::Touch* touch, engine::Event* event) override;
    void onTouchCancelled(engine::Touch* touch, engine::Event* event) override;

protected:
    ~TableViewSmooth() override;

    /// The cells that wait to be used again, oldest first. Subclasses may take out any of them.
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
    // Under the only finger, until that scrolls.
    engine::RefPtr<Cell> touchedCell_;
    int64_t touchedIndex_ = -1;
    Vec2 touchBegan_;
    bool touchedHandle_ = false;
};
