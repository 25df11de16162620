#pragma once

#include "engine_ext/ui/TableViewSmooth.h"

/// The table of the map's pages. It reuses pages by their kind, and turns a tap on a level's number label
/// into a press of that level's button.
class CustomTableView : public TableViewSmooth {
public:
    /// These create a table, owned by the release pool. The data source is not retained, and is asked for
    /// cells before the call returns.
    static CustomTableView* create() { return create(nullptr, {}); }
    static CustomTableView* create(TableViewDataSourceSmooth* source, const Size& viewSize,
                                   engine::Node* container = nullptr);

    CustomTableView();

    /// Takes the oldest cell whose tag is `kind` out of the reuse queue, or returns null if there is none.
    /// The release pool keeps the cell alive until the end of the frame.
    Cell* dequeueCell(int kind);

    void onTouchEnded(engine::Touch* touch, engine::Event* event) override;

    /// The number of live tables.
    static int _tableviewcount;

protected:
    ~CustomTableView() override;
};
