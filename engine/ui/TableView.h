#pragma once

#include "engine/ui/ScrollView.h"
#include "engine/ui/TableCells.h"

namespace engine {

class TableView;

class TableViewDelegate : public ScrollViewDelegate {
public:
    /// A tap on a cell.
    virtual void tableCellTouched(TableView* table, TableViewCell* cell) = 0;
};

/// Tells a table what it lists.
class TableViewDataSource {
public:
    virtual ~TableViewDataSource() = default;
    virtual int64_t numberOfCellsInTableView(TableView* table) = 0;
    virtual Size tableCellSizeForIndex(TableView* table, int64_t /*index*/) {
        return cellSizeForTable(table);
    }
    virtual Size cellSizeForTable(TableView* /*table*/) { return {}; }
    /// A new cell, or one that TableView::dequeueCell() hands out.
    virtual TableViewCell* tableCellAtIndex(TableView* table, int64_t index) = 0;
};

/// A scroll view that lists cells along one axis and only has those that can be seen. Vertical at first, the
/// first cell at the bottom; reloadData() fills it.
class TableView : public ScrollView, private TableCells::Source {
public:
    using VerticalFillOrder = TableCells::VerticalFillOrder;

    // The data source is asked nothing before the first reloadData().

    static TableView* create();
    static TableView* create(TableViewDataSource* dataSource, const Size& viewSize,
                             Node* container = nullptr);
    bool initWithViewSize(const Size& viewSize, Node* container = nullptr) override;

    /// Neither is retained.
    void setDataSource(TableViewDataSource* dataSource) { dataSource_ = dataSource; }
    TableViewDataSource* getDataSource() const { return dataSource_; }
    void setDelegate(TableViewDelegate* delegate);
    TableViewDelegate* getDelegate() const { return delegate_; }
    /// Has the table hold an object until it dies: a data source or delegate that nobody else holds.
    void keep(RefCounted* object) { kept_ = object; }

    /// A change reloads the table.
    void setVerticalFillOrder(VerticalFillOrder order);
    VerticalFillOrder getVerticalFillOrder() const { return cells_.getFillOrder(); }

    void reloadData();
    /// The shown cell of that index, or null.
    TableViewCell* cellAtIndex(int64_t index) const { return cells_.cellAt(index); }
    void updateCellAtIndex(int64_t index) { cells_.updateCell(index); }
    void insertCellAtIndex(int64_t index) { cells_.insertCell(index); }
    void removeCellAtIndex(int64_t index) { cells_.removeCell(index); }
    /// A cell that left the view, without a parent, or null. It lives until the end of the frame.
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
};

}  // namespace engine
