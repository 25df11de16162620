#pragma once

#include "engine/ui/ScrollView.h"
#include "engine/ui/TableCells.h"

namespace engine {

class TableView;

class TableViewDelegate : public ScrollViewDelegate {
public:
    /// Called when a cell is tapped.
    virtual void tableCellTouched(TableView* table, TableViewCell* cell) = 0;
};

/// Provides a table's cells, their number and their sizes.
class TableViewDataSource {
public:
    virtual ~TableViewDataSource() = default;
    virtual int64_t numberOfCellsInTableView(TableView* table) = 0;
    virtual Size tableCellSizeForIndex(TableView* table, int64_t /*index*/) {
        return cellSizeForTable(table);
    }
    virtual Size cellSizeForTable(TableView* /*table*/) { return {}; }
    /// Returns the cell for `index`: either a new one or one reused from TableView::dequeueCell().
    virtual TableViewCell* tableCellAtIndex(TableView* table, int64_t index) = 0;
};

/// A scroll view that lists cells along one axis and keeps only the visible ones in the scene. The actions
/// and timers of the others pause. By default it is vertical, with the first cell at the bottom. Call
/// reloadData() to fill it.
class TableView : public ScrollView, private TableCells::Source {
public:
    using VerticalFillOrder = TableCells::VerticalFillOrder;

    /// Does not query the data source; call reloadData() for that.
    static TableView* create(TableViewDataSource* dataSource, const Size& viewSize,
                             Node* container = nullptr);
    bool initWithViewSize(const Size& viewSize, Node* container = nullptr) override;

    /// Sets the data source. The table owns neither its data source nor its delegate.
    void setDataSource(TableViewDataSource* dataSource) { dataSource_ = dataSource; }
    TableViewDataSource* getDataSource() const { return dataSource_; }
    void setDelegate(TableViewDelegate* delegate);
    TableViewDelegate* getDelegate() const { return delegate_; }
    /// Retains one object until the table is destroyed or keep() is called again. Use it for a data source or
    /// delegate that has no other owner.
    void keep(RefCounted* object) { kept_ = object; }

    /// Sets the fill order. If the order changes while cells are shown, reloads the table.
    void setVerticalFillOrder(VerticalFillOrder order);
    VerticalFillOrder getVerticalFillOrder() const { return cells_.getFillOrder(); }

    void reloadData();
    /// Returns the cell at `index`, or null if it is not currently shown.
    TableViewCell* cellAtIndex(int64_t index) const { return cells_.cellAt(index); }
    void updateCellAtIndex(int64_t index) { cells_.updateCell(index); }
    void insertCellAtIndex(int64_t index) { cells_.insertCell(index); }
    void removeCellAtIndex(int64_t index) { cells_.removeCell(index); }
    /// Returns a recycled cell without a parent, or null if there is none. It stays alive until the end of
    /// the frame. Its look, actions and timers are still those that it had for its earlier entry.
    TableViewCell* dequeueCell() { return cells_.dequeue(); }

    bool onTouchBegan(Touch* touch, Event* event) override;
    void onTouchMoved(Touch* touch, Event* event) override;
    void onTouchEnded(Touch* touch, Event* event) override;
    void onTouchCancelled(Touch* touch, Event* event) override;

protected:
    void didScroll() override;

private:
    int64_t countCells() override;
    Size sizeOfCell(int64_t index) override;
    TableViewCell* makeCell(int64_t index) override;

    TableCells cells_{this, this};
    TableViewDataSource* dataSource_ = nullptr;
    TableViewDelegate* delegate_ = nullptr;
    RefPtr<RefCounted> kept_;
    RefPtr<TableViewCell> touchedCell_;
    int64_t touchedIndex_ = TableViewCell::noIndex;
};

}  // namespace engine
