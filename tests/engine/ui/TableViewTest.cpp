/*
 * Checks that a table makes cells just for what it shows, reuses them while scrolling and reports
 * taps by index. The fixture is both data source and delegate: the table asks it for the count,
 * the size and the cells, and the fixture counts the cells it makes and records the indices
 * touched. A test that changes the count must do so before it tells the table, which asks for the
 * new count.
 */
#include "engine/ui/TableView.h"

#include "engine/ui/ControlButton.h"
#include "tests/engine/EngineTest.h"

namespace engine {
namespace {

/// Cells of 100 x 50 in a view of 100 x 200. Cells are tagged in the order of their creation.
class TableViewTest : public EngineTest, public TableViewDataSource, public TableViewDelegate {
protected:
    TableViewTest() {
        // The members below already have their first values here, so a count of 20 is ready if the
        // table asks at once.
        table = TableView::create(this, {100, 200});
        table->setDelegate(this);
        scene->addChild(table.get());
    }

    int64_t numberOfCellsInTableView(TableView*) override { return count; }
    Size cellSizeForTable(TableView*) override { return {100, 50}; }
    TableViewCell* tableCellAtIndex(TableView*, int64_t) override {
        // Asks for a waiting cell before making one, so the number made shows how well cells are
        // reused.
        if (TableViewCell* const old = table->dequeueCell())
            return old;
        TableViewCell* const cell = TableViewCell::create();
        cell->setTag(++made);
        return cell;
    }
    void scrollViewDidScroll(ScrollView*) override {}
    void scrollViewDidZoom(ScrollView*) override {}
    void tableCellTouched(TableView*, TableViewCell* cell) override { touched.push_back(cell->getIndex()); }

    // Lists the indices that have a cell at the moment, in rising order.
    std::vector<int64_t> shown() const {
        std::vector<int64_t> indices;
        for (int64_t i = 0; i < count; i++) {
            if (table->cellAtIndex(i))
                indices.push_back(i);
        }
        return indices;
    }

    int64_t count = 20;
    int made = 0;
    std::vector<int64_t> touched;
    RefPtr<TableView> table;
};

TEST_F(TableViewTest, OnlyVisibleCellsExistAndTheyComeBack) {
    table->setVerticalFillOrder(TableView::VerticalFillOrder::TopDown);
    table->reloadData();
    // The content is 20 * 50 = 1000 high, and the first of a list filled from the top begins at
    // 1000 - 50.
    EXPECT_EQ(table->cellAtIndex(0)->getPositionY(), 950);
    EXPECT_TRUE(table->cellAtIndex(3));
    // Cells 0 to 3 fill the view of 200. Index 6 is far enough away to leave the table a spare
    // cell or two.
    EXPECT_FALSE(table->cellAtIndex(6));
    // Goes through the list in steps smaller than a cell and ends at -20, where cell 19 is still
    // partly visible.
    for (float y = -800; y <= 0; y += 30)
        table->setContentOffset({0, y});
    EXPECT_TRUE(table->cellAtIndex(19));
    EXPECT_FALSE(table->cellAtIndex(10));
    // Four or five cells are visible at a time, so 8 leaves room for spares but not for one cell
    // per entry.
    EXPECT_LE(made, 8);
    table->reloadData();
    EXPECT_TRUE(table->cellAtIndex(0)) << "a new list starts at its top";
}

TEST_F(TableViewTest, HorizontalListsStartAtTheLeft) {
    table->setDirection(ScrollArea::Direction::Horizontal);
    table->setViewSize({250, 50});
    table->reloadData();
    EXPECT_EQ(table->getContentSize(), Size(2000, 50));
    // A width of 250 shows two cells of 100 and half of the third.
    EXPECT_EQ(shown(), (std::vector<int64_t>{0, 1, 2}));
    EXPECT_EQ(table->cellAtIndex(2)->getPositionX(), 200);
}

TEST_F(TableViewTest, OnlyTapsOnAVisibleCellTellIt) {
    table->reloadData();
    table->setContentOffset({0, 0});
    // By default index 0 is at the bottom, so y = 120 at offset 0 belongs to cell 120 / 50 = 2.
    tap({50, 120});
    touch(Touch::Began, {50, 120});
    // A move of 30 points makes this a drag. The tap after it is above the view, and the last
    // touch ends in a hidden scene, so one entry remains.
    touch(Touch::Moved, {50, 150});
    touch(Touch::Ended, {50, 150});
    tap({50, 500});
    touch(Touch::Began, {50, 120});
    scene->setVisible(false);
    touch(Touch::Ended, {50, 120});
    EXPECT_EQ(touched, std::vector<int64_t>{2});
}

TEST_F(TableViewTest, AFingerThatStopsTheGlideIsNoTap) {
    table->reloadData();
    table->setContentOffset({0, 0});
    const RefPtr<ControlButton> button = ControlButton::create();
    button->setPreferredSize({100, 2000});
    int presses = 0;
    button->addTarget(
        scene.get(), [&](RefCounted*, int) { presses++; }, ControlEvent::touchUpInside);
    // The first round catches the glide over bare cells, the second over a button that covers
    // them. In both, the tap must stop the content and do nothing else.
    for (const bool covered : {false, true}) {
        touch(Touch::Began, {50, 190});
        touch(Touch::Moved, {50, 150});
        step();
        touch(Touch::Ended, {50, 150});
        step(3);
        if (covered)
            table->addChild(button.get());
        const Vec2 offset = table->getContentOffset();
        tap({50, 120});
        step(10);
        EXPECT_EQ(table->getContentOffset(), offset);
        EXPECT_TRUE(touched.empty());
        EXPECT_EQ(presses, 0);
    }
    // The same tap on content at rest does press the button, so it was the glide that held it back
    // before.
    tap({50, 120});
    EXPECT_EQ(presses, 1) << "it rests now";
}

TEST_F(TableViewTest, ACellRecycledUnderTheFingerIsNotTouched) {
    table->reloadData();
    touch(Touch::Began, {50, 120});
    // Scrolling takes the touched cell away from its index while the finger is down, and it may
    // now stand for another. Reporting that one would be a tap the player never made.
    table->setContentOffset({0, 0});
    touch(Touch::Ended, {50, 120});
    EXPECT_TRUE(touched.empty());
}

TEST_F(TableViewTest, InsertedAndRemovedEntriesMoveTheOthers) {
    count = 3;
    table->reloadData();
    const Node* const second = table->cellAtIndex(1);
    const Node* const third = table->cellAtIndex(2);

    count = 4;
    // The new entry pushes the old index 1 up to 2, so its cell moves from y = 50 to 100 and is
    // kept rather than made again.
    table->insertCellAtIndex(1);
    EXPECT_EQ(table->cellAtIndex(2), second);
    EXPECT_EQ(second->getPositionY(), 100);
    EXPECT_EQ(shown(), (std::vector<int64_t>{0, 1, 2, 3}));

    count = 3;
    table->removeCellAtIndex(2);
    // The third cell had moved to index 3 and now closes the gap at 2. The count of children shows
    // that the removed cell left the container.
    EXPECT_EQ(table->cellAtIndex(2), third);
    EXPECT_EQ(third->getPositionY(), 100);
    EXPECT_EQ(table->getContainer()->getChildrenCount(), 3u);

    count = 2;
    table->removeCellAtIndex(2);
    EXPECT_EQ(table->getContainer()->getChildrenCount(), 2u) << "the last entry";
}

TEST_F(TableViewTest, TheSameCellMayStandForTheSameIndexEachTime) {
    struct Fixed : TableViewDataSource {
        int64_t numberOfCellsInTableView(TableView*) override { return int64_t(cells.size()); }
        Size cellSizeForTable(TableView*) override { return {100, 150}; }
        // Hands out its own cell for each index and never takes a waiting one, so a cell may be
        // shown again while the table still keeps it for reuse.
        TableViewCell* tableCellAtIndex(TableView*, int64_t index) override {
            return cells.at(size_t(index));
        }
        RefVector<TableViewCell> cells;
    } source;
    for (int i = 0; i < 5; i++)
        source.cells.pushBack(TableViewCell::create());
    table->setDataSource(&source);
    table->reloadData();
    // Five cells of 150 are 750 high, which gives offsets from 200 - 750 = -550 to 0. The jumps
    // take cells away and bring the same ones back.
    for (const float y : {-550.0f, -300.0f, 0.0f, -200.0f, -550.0f, 0.0f}) {
        table->setContentOffset({0, y});
        step();
    }
    EXPECT_EQ(table->cellAtIndex(0), source.cells.at(0));
    EXPECT_EQ(table->cellAtIndex(1), source.cells.at(1));
    EXPECT_EQ(source.cells.at(1)->getPositionY(), 150);
    // At offset 0 the view of 200 shows cell 0 and a part of cell 1; neither may be in the
    // container twice.
    EXPECT_EQ(table->getContainer()->getChildrenCount(), 2u);
    // Empties the store of waiting cells. One that still had a parent would be visible and offered
    // for reuse at the same time.
    while (const TableViewCell* const waiting = table->dequeueCell())
        EXPECT_FALSE(waiting->getParent()) << "nobody may reuse a cell that is shown";
    // The source is a local object and ends before the table does.
    table->setDataSource(nullptr);
}

TEST_F(TableViewTest, KeepsADataSourceThatNobodyElseHolds) {
    struct Counted : RefCounted {
        explicit Counted(bool* alive) : alive(alive) { *alive = true; }
        ~Counted() override { *alive = false; }
        bool* alive;
    };
    bool alive = false;
    // The temporary pointer lets go at the end of this statement, so from then on the table alone
    // keeps the object alive.
    table->keep(adopt(new Counted(&alive)).get());
    EXPECT_TRUE(alive);
    table->removeFromParent();
    table = nullptr;
    step();
    EXPECT_FALSE(alive);
}

}  // namespace
}  // namespace engine
