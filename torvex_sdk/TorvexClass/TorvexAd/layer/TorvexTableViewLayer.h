#pragma once

#include "engine/base/RefVector.h"
#include "engine/scene/Layer.h"
#include "engine/ui/TableView.h"
#include "lumora/loaders/LayerLoader.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/AdScene.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/TorvexTableViewCell.h"

/// The strip in a full-screen house ad that shows the other apps of its placement. A tap on one opens its ad.
class TorvexTableViewLayer : public engine::Layer,
                             public AdScene,
                             public engine::TableViewDataSource,
                             public engine::TableViewDelegate {
public:
    static TorvexTableViewLayer* create();
    /// Returns a strip owned by the release pool, or null if its scene cannot be read. It is hidden if there
    /// are no other apps.
    static TorvexTableViewLayer* Layer();

    TorvexTableViewLayer();

    void onEnter() override;

    int64_t numberOfCellsInTableView(engine::TableView* table) override;
    engine::Size cellSizeForTable(engine::TableView* table) override;
    engine::TableViewCell* tableCellAtIndex(engine::TableView* table, int64_t index) override;
    void tableCellTouched(engine::TableView* table, engine::TableViewCell* cell) override;
    void scrollViewDidScroll(engine::ScrollView* /*view*/) override {}
    void scrollViewDidZoom(engine::ScrollView* /*view*/) override {}

private:
    void setContent();
    void makeCells();
    void slideIn();

    engine::RefVector<TorvexTableViewCell> cells_;
};

class TorvexTableViewLayerLoader : public lumora::LoaderOf<TorvexTableViewLayer, lumora::LayerLoader> {};
