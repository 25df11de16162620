/*
 * Loads scroll views and table views through property tables. A new table view gets a
 * TableViewDataSource, which collects embedded scene roots and hands them out as cell contents.
 * Settings that move the cells, and newly appended nodes, call reloadData() to bring the cells up
 * to date. TableViewLoader registers its table after ScrollViewLoader's, so its container,
 * contentSize and direction entries take precedence, while names it lacks, such as bounces, are
 * still looked up in the scroll view's table.
 */
#include "lumora/loaders/ScrollLoaders.h"

#include "engine/base/RefVector.h"
#include "engine/ui/TableView.h"
#include "lumora/loaders/PropertyTable.h"

namespace lumora {
namespace {

using namespace kind;
using engine::Node;
using engine::ScrollView;
using engine::Size;
using engine::TableView;
using engine::TableViewCell;

/// Wraps a setter that changes where the cells are, since these may be stored before it.
template <typename Class, typename Value>
auto thenReload(void (Class::*setter)(Value)) {
    // The value is taken generically and cast, so that a stored integer also fits a setter with an
    // enum parameter.
    return [setter](TableView& table, const auto& value) {
        (table.*setter)(static_cast<Value>(value));
        table.reloadData();
    };
}

}  // namespace

/// Shows a node in each cell.
class TableViewLoader::TableViewDataSource : public engine::RefCounted, public engine::TableViewDataSource {
public:
    /// Appends the nodes, skipping null entries.
    void append(const std::vector<Node*>& nodes) {
        for (Node* const node : nodes) {
            if (node)
                nodes_.pushBack(node);
        }
    }

    int64_t numberOfCellsInTableView(TableView* /*table*/) override { return 3; }
    Size cellSizeForTable(TableView* /*table*/) override { return {50, 50}; }

    TableViewCell* tableCellAtIndex(TableView* table, int64_t index) override {
        TableViewCell* cell = table->dequeueCell();
        if (!cell)
            cell = TableViewCell::create();
        // A reused cell may still hold the node of another index. The node is detached without
        // cleanup because it can be shown again later.
        cell->removeAllChildrenWithCleanup(false);
        // With two nodes, indexes 0 and 1 show a node and index 2 gives an empty cell.
        if (static_cast<size_t>(index) < nodes_.size()) {
            Node* const node = nodes_.at(static_cast<size_t>(index));
            // The node may still sit in another cell, for instance after a reload, and it must
            // leave that parent before it can be added here.
            node->removeFromParentAndCleanup(false);
            cell->addChild(node);
        }
        return cell;
    }

private:
    // The position in this list is the index of the cell that shows the node.
    engine::RefVector<Node> nodes_;
};

ScrollViewLoader::ScrollViewLoader() {
    static const PropertiesOf<ScrollView> properties{
        {size, "contentSize", &ScrollView::setViewSize},
        {orvFile, "container",
         [](ScrollView& view, Node* container) {
             view.setContainer(container);
             // This comes second so that it runs with the new container in place.
             view.updateInset();
         }},
        {integerLabeled, "direction", &ScrollView::setDirection},
        {check, "clipsToBounds", &ScrollView::setClippingToBounds},
        {check, "bounces", &ScrollView::setBounceable},
        {floatValue, "scale", [](ScrollView& view, float scale) { view.setScale(scale); }},
    };
    use(properties);
}

TableViewLoader::TableViewLoader() {
    // The ignored container entry ends the search in this table. Without it, ScrollViewLoader's
    // entry would call setContainer() on the table view.
    static const PropertiesOf<TableView> properties{
        {orvFile, "container", ignored},
        {size, "contentSize", thenReload(&TableView::setViewSize)},
        {integerLabeled, "direction", thenReload(&TableView::setDirection)},
        {tableviewOrvFile, "tableviewOrvFile",
         [](TableView& table, const std::vector<Node*>& roots) {
             // If the table has a data source of another class, or none, the cast gives null and
             // the roots are not used.
             if (auto* const list = dynamic_cast<TableViewDataSource*>(table.getDataSource())) {
                 list->append(roots);
                 table.reloadData();
             }
         }},
        {integerLabeled, "vordering", &TableView::setVerticalFillOrder},
    };
    use(properties);
}

Node* TableViewLoader::createNode(Node* /*parent*/, ORVReader* /*reader*/) {
    const auto list = engine::adopt(new TableViewDataSource());
    TableView* const table = TableView::create(list.get(), {200, 200});
    // The local holder ends with this function, so the data source is handed to the table before
    // returning.
    table->keep(list.get());
    return table;
}

}  // namespace lumora
