#pragma once

#include <vector>

#include "engine/base/RefVector.h"
#include "engine/base/WeakPtr.h"
#include "engine/ui/TableView.h"
#include "torvex_sdk/TorvexClass/TorvexAd/IconCcbiPathData.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/AdScene.h"

/// Loads the sprite sheets of several icons with their pictures. A scene that shows an icon needs its sheet.
void loadIconSheets(const std::vector<IconCcbiPathData>& icons);

/// The root of a scene with a row of apps that slides in from the left. The scene has a frame for the row,
/// the node "nodeSlide". A subclass makes the cells and decides what a tap on one does.
class AdStrip : public AdScene, public engine::TableViewDataSource, public engine::TableViewDelegate {
public:
    int64_t numberOfCellsInTableView(engine::TableView* table) override;
    engine::Size cellSizeForTable(engine::TableView* table) override;
    engine::TableViewCell* tableCellAtIndex(engine::TableView* table, int64_t index) override;
    void scrollViewDidScroll(engine::ScrollView* /*view*/) override {}
    void scrollViewDidZoom(engine::ScrollView* /*view*/) override {}

protected:
    AdStrip() : AdScene{"nodeSlide"} {}

    /// Shows these cells, all as large as the first, in place of the previous ones. There may be none.
    void slideIn(const engine::RefVector<engine::TableViewCell>& cells, float seconds);

private:
    engine::RefVector<engine::TableViewCell> cells_;
    engine::WeakPtr<engine::TableView> table_;
};
