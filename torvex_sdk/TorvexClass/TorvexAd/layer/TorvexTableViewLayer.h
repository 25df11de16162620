#pragma once

#include "engine/scene/Layer.h"
#include "lumora/loaders/LayerLoader.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/AdStrip.h"

/// The strip in a full-screen house ad that shows the other apps of its placement. A tap on one opens its ad.
class TorvexTableViewLayer : public engine::Layer, public AdStrip {
public:
    static TorvexTableViewLayer* create();
    /// Returns a strip owned by the release pool, or null if its scene cannot be read. It is hidden if there
    /// are no other apps.
    static TorvexTableViewLayer* Layer();

    void onEnter() override;

    void tableCellTouched(engine::TableView* table, engine::TableViewCell* cell) override;

private:
    void setContent();
};

class TorvexTableViewLayerLoader : public lumora::LoaderOf<TorvexTableViewLayer, lumora::LayerLoader> {};
