/*
 * Shows a row of cells as a horizontal table whose data source is this object. slideIn() replaces
 * the list and builds a new table, which gets the number, size and content of its cells from
 * cells_.
 */
#include "torvex_sdk/TorvexClass/TorvexAd/layer/AdStrip.h"

#include <cmath>

#include "engine/texture/SpriteFrameCache.h"

void loadIconSheets(const std::vector<IconCcbiPathData>& icons) {
    std::vector<std::string> sheets;
    for (const IconCcbiPathData& icon : icons)
        sheets.push_back(icon.plistPath);
    engine::SpriteFrameCache::getInstance()->addSpriteFramesWithFiles(sheets);
}

void AdStrip::slideIn(const engine::RefVector<engine::TableViewCell>& cells, float seconds) {
    if (table_)
        table_->removeFromParent();
    // This must come before reloadData(), which makes the table ask for the new cells. An empty
    // list still removes the old row.
    cells_ = cells;
    engine::Node* const frame = member("nodeSlide");
    if (!frame || cells_.empty())
        return;

    engine::TableView* const table = engine::TableView::create(this, frame->getContentSize());
    table->setDirection(engine::TableView::Direction::Horizontal);
    table->setDelegate(this);
    frame->addChild(table);
    table->reloadData();
    table_ = table;

    const float width = cellSizeForTable(table).width * static_cast<float>(cells_.size());
    // Three cells of width 100 start at offset -300, just outside the left edge, and then move to
    // 0.
    table->setContentOffset({-std::trunc(width), 0});
    table->setContentOffsetInDuration({0, 0}, seconds);
}

int64_t AdStrip::numberOfCellsInTableView(engine::TableView*) {
    return static_cast<int64_t>(cells_.size());
}

engine::Size AdStrip::cellSizeForTable(engine::TableView*) {
    return cells_.empty() ? engine::Size() : cells_.front()->getContentSize();
}

engine::TableViewCell* AdStrip::tableCellAtIndex(engine::TableView*, int64_t index) {
    return cells_.at(static_cast<size_t>(index));
}
