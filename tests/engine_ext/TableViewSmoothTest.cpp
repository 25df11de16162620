/*
 * Checks a table that shows only the cells in view, recycles those that leave and reports taps.
 * The fixture is both data source and delegate: the table's length and cell sizes come from
 * `heights`, and each notice is appended to `events`, so one string shows which cells were told
 * what and in which order. Content grows upwards by default, so the highest index is at the top
 * and a touch at height y meets the content at y minus the offset.
 */
#include "engine_ext/ui/TableViewSmooth.h"

#include "engine/actions/ActionCompound.h"
#include "tests/engine/EngineTest.h"

namespace engine {
namespace {

/// A 100 x 300 table at the origin, with cells 100 high. Its delegate calls are recorded as a letter
/// and an index.
class TableViewSmoothTest : public EngineTest,
                            public TableViewDataSourceSmooth,
                            public TableViewDelegateSmooth {
protected:
    // Not part of the constructor, so that a test can change `heights` before the table first asks
    // for them.
    void open() {
        table = TableViewSmooth::create(this, {100, 300});
        table->setTableDelegate(this);
        scene->addChild(table.get());
    }

    Size tableCellSizeForIndex(TableViewSmooth*, int64_t index) override {
        return {100, heights.at(size_t(index))};
    }
    // The index is ignored: all cells are alike, and the table itself gives a recycled cell its
    // new index.
    TableViewCell* tableCellAtIndex(TableViewSmooth* asking, int64_t) override {
        TableViewCell* const old = asking->dequeueCell();
        return old ? old : TableViewCell::create();
    }
    int64_t numberOfCellsInTableView(TableViewSmooth*) override { return int64_t(heights.size()); }

    void scrollViewDidScroll(ScrollViewSmooth*) override { scrolls++; }
    void scrollViewDidZoom(ScrollViewSmooth*) override {}
    void tableCellTouched(TableViewSmooth*, TableViewCell* cell) override { tell('t', cell); }
    void tableCellTouchedHandle(TableViewSmooth*, TableViewCell* cell, engine::Touch*) override {
        tell('T', cell);
    }
    void tableCellHighlight(TableViewSmooth*, TableViewCell* cell) override { tell('h', cell); }
    void tableCellUnhighlight(TableViewSmooth*, TableViewCell* cell) override { tell('u', cell); }
    // Writes the index that the cell has at this moment, which shows when a cell was recycled
    // during a touch.
    void tell(char what, const TableViewCell* cell) {
        events += what;
        events += std::to_string(cell->getIndex()) + " ";
    }

    std::vector<int64_t> shown() const {
        std::vector<int64_t> indices;
        for (size_t i = 0; i < heights.size(); i++) {
            if (table->cellAtIndex(int64_t(i)))
                indices.push_back(int64_t(i));
        }
        return indices;
    }

    std::vector<float> heights = std::vector<float>(10, 100);
    RefPtr<TableViewSmooth> table;
    std::string events;
    int scrolls = 0;
};

using Indices = std::vector<int64_t>;

TEST_F(TableViewSmoothTest, StartsAtTheTopAndRecyclesWhatLeaves) {
    open();
    EXPECT_EQ(table->getContentSize(), Size(100, 1000));
    EXPECT_EQ(table->getContentOffset(), Vec2(0, -700));
    EXPECT_EQ(shown(), (Indices{7, 8, 9}));
    const RefPtr<TableViewCell> ninth = table->cellAtIndex(9);
    // The view now shows 450 to 750 of the content, so cells 4 and 7 are partly visible and 8 and
    // 9 have left.
    table->setContentOffset({0, -450});
    EXPECT_EQ(shown(), (Indices{4, 5, 6, 7}));
    EXPECT_EQ(table->cellAtIndex(4), ninth) << "the first to leave";
    table->reloadData();
    EXPECT_EQ(table->getContentOffset(), Vec2(0, -700));
}

TEST_F(TableViewSmoothTest, CellsOutOfViewDoNothingUnlessTheyAreToGoOn) {
    open();
    for (const bool clean : {true, false}) {
        // Decides only about cells that scroll out of view. Reloading stops the actions of shown
        // cells in both cases.
        table->setOutSightClean(clean);
        const RefPtr<TableViewCell> cell = table->cellAtIndex(9);
        cell->runAction(DelayTime::create(9));
        table->setContentOffset({0, -450});
        EXPECT_EQ(cell->getNumberOfRunningActions(), clean ? 0u : 1u);
        const RefPtr<TableViewCell> shown = table->cellAtIndex(7);
        shown->runAction(DelayTime::create(9));
        table->reloadData();
        EXPECT_EQ(shown->getNumberOfRunningActions(), 0u);
    }
}

TEST_F(TableViewSmoothTest, ReloadingEndsTheScrolling) {
    open();
    for (const bool animated : {false, true}) {
        if (animated)
            table->setContentOffset({0, 0}, true);
        else
            table->startInertiaScroll({0, 500});
        step(5);
        table->reloadData();
        step(5);
        EXPECT_EQ(table->getContentOffset(), Vec2(0, -700)) << animated;
    }
}

TEST_F(TableViewSmoothTest, PlacesFollowTheSizes) {
    heights = {100, 50, 100};
    open();
    EXPECT_EQ(table->getContentSize().height, 250);
    EXPECT_EQ(table->cellAtIndex(2)->getPositionY(), 150);
    // The order now counts from the top of the 250 points: cell 0 starts at 250 - 100 = 150 and
    // cell 1 at 150 - 50 = 100.
    table->setVerticalFillOrder(TableViewSmooth::VerticalFillOrder::TopDown);
    EXPECT_EQ(table->cellAtIndex(0)->getPositionY(), 150);
    EXPECT_EQ(table->cellAtIndex(1)->getPositionY(), 100);
    EXPECT_EQ(table->_indexFromOffset({0, 120}), 1);
    EXPECT_EQ(table->_indexFromOffset({0, -1}), -1);
}

TEST_F(TableViewSmoothTest, TellsOfTapsUnlessTheFingerScrolls) {
    open();
    // With the offset at -700, height 150 is 850 in the content, which is cell 8.
    tap({50, 150});
    EXPECT_EQ(events, "h8 u8 t8 ");
    events.clear();
    touch(Touch::Began, {50, 150});
    touch(Touch::Moved, {50, 170});
    touch(Touch::Ended, {50, 170});
    EXPECT_EQ(events, "h8 u8 ");
}

TEST_F(TableViewSmoothTest, AFingerThatStopsTheGlideIsNoTap) {
    open();
    table->setContentOffset({0, 0});
    // The first tap only stops the glide and tells nothing. The second finds cell 2 under the
    // finger, so the table stopped between -50 and -150.
    table->startInertiaScroll({0, -500});
    step(10);
    tap({50, 150});
    EXPECT_EQ(events, "");
    tap({50, 150});
    EXPECT_EQ(events, "h2 u2 t2 ") << "it rests now";

    events.clear();
    table->startInertiaScroll({0, -500});
    // After 150 steps the glide is formally still running but hardly moves any more, so a tap
    // counts as one on a resting table.
    step(150);
    EXPECT_TRUE(table->isAutoScrolling());
    tap({50, 150});
    EXPECT_EQ(events, "h5 u5 t5 ") << "nobody sees the last points";
}

TEST_F(TableViewSmoothTest, TheHandleNoticeAllowsFiftyPoints) {
    open();
    table->setTouchedHandleEnabled(true);
    // From 40 to 90 are exactly 50 points, which still brings the additional notice; 50.5 are too
    // many. No movement is sent in between, so the table does not scroll and the plain notice
    // comes both times.
    struct {
        float end;
        const char* events;
    } const cases[] = {{90, "h8 u8 t8 T8 "}, {90.5f, "h8 u8 t8 "}};
    for (const auto& [end, expected] : cases) {
        events.clear();
        touch(Touch::Began, {40, 150});
        touch(Touch::Ended, {end, 150});
        EXPECT_EQ(events, expected) << end;
    }
}

TEST_F(TableViewSmoothTest, AFingerThatTheTableRefusesTouchesNoCell) {
    open();
    // The last argument tells the fingers apart. Finger 1 highlights cell 8 and loses it by
    // scrolling. Finger 2 comes during that drag and must not highlight cell 9.
    touch(Touch::Began, {50, 150}, 1);
    touch(Touch::Moved, {50, 170}, 1);
    touch(Touch::Began, {50, 250}, 2);
    touch(Touch::Ended, {50, 170}, 1);
    EXPECT_EQ(events, "h8 u8 ");
}

TEST_F(TableViewSmoothTest, ACellRecycledUnderTheFingerIsNotTouched) {
    open();
    // The finger goes down on cell 7, at 700 + 50 = 750. At -1000 no cell is in view, so its cell
    // has no index and reports -1. At -50 the same cell object has become cell 2. It is
    // unhighlighted in both cases, but no tap is told, as it would name the wrong entry.
    struct {
        float offset;
        const char* events;
    } const cases[] = {{-1000, "h7 u-1 "}, {-50, "h7 u2 "}};
    for (const auto& [offset, expected] : cases) {
        table->reloadData();
        events.clear();
        touch(Touch::Began, {50, 50});
        table->setContentOffset({0, offset});
        touch(Touch::Ended, {50, 50});
        EXPECT_EQ(events, expected) << offset;
    }
}

TEST_F(TableViewSmoothTest, ACellNeverStaysHighlighted) {
    open();
    touch(Touch::Began, {98, 150});
    touch(Touch::Ended, {102, 150});
    EXPECT_EQ(events, "h8 u8 ") << "released outside";
    events.clear();
    touch(Touch::Began, {50, 150});
    scene->setVisible(false);
    touch(Touch::Ended, {50, 150});
    EXPECT_EQ(events, "h8 u8 ") << "released while hidden";
    events.clear();
    scene->setVisible(true);
    touch(Touch::Began, {50, 150});
    // The highlight must go at once, since the end of this touch will no longer reach the table.
    table->setTouchEnabled(false);
    EXPECT_EQ(events, "h8 u8 ") << "touch switched off";
}

TEST_F(TableViewSmoothTest, AHiddenTableForgetsItsTouch) {
    open();
    touch(Touch::Began, {50, 150});
    table->setVisible(false);
    touch(Touch::Ended, {50, 150});
    table->setVisible(true);
    events.clear();
    tap({50, 250});
    EXPECT_EQ(events, "h9 u9 t9 ");
}

TEST_F(TableViewSmoothTest, CellsAppearWhileAFingerRestsOnAnAnimatedTable) {
    open();
    table->setContentOffsetInDuration({0, 0}, 0.5f);
    touch(Touch::Began, {50, 150});
    step(20);
    // The content point under the finger, which began at 850. Below 700 there was no cell at the
    // start, so one found there was added during the animation.
    const Vec2 seen = -table->getContentOffset() + Vec2(0, 150);
    EXPECT_LT(seen.y, 700);
    EXPECT_TRUE(table->cellAtIndex(table->_indexFromOffset(seen)));
}

TEST_F(TableViewSmoothTest, RemovedEntriesLeaveNoHoleAndNoDouble) {
    heights = {100, 100, 100};
    open();
    const Node* const last = table->cellAtIndex(2);
    // The data source shrinks first, so that whatever the table asks during the removal already
    // describes two entries.
    heights.pop_back();
    table->removeCellAtIndex(1);
    EXPECT_EQ(table->cellAtIndex(1), last);
    EXPECT_EQ(last->getPositionY(), 100);
    EXPECT_EQ(table->getContentSize().height, 300);
    table->setContentOffset({0, 0});
    EXPECT_EQ(shown(), (Indices{0, 1}));
    // A cell left behind in the container would be drawn twice without showing up in `shown`.
    EXPECT_EQ(table->getContainer()->getChildrenCount(), 2u);
}

TEST_F(TableViewSmoothTest, WithoutADataSourceItIsEmpty) {
    table = TableViewSmooth::create();
    table->reloadData();
    table->setContentOffset({0, 10});
    table->insertCellAtIndex(0);
    EXPECT_EQ(table->getContentSize(), Size());
    EXPECT_EQ(table->dequeueCell(), nullptr);
}

}  // namespace
}  // namespace engine
