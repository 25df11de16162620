/*
 * Builds the row of other apps inside an open ad and lets the player switch to one of them.
 * Layer() reads the scene and calls setContent(), which makes the cells and hands them to
 * slideIn(). Each cell carries the index and id of its ad, from which tableCellTouched() finds the
 * ad to open.
 */
#include "torvex_sdk/TorvexClass/TorvexAd/layer/TorvexTableViewLayer.h"

#include "engine/base/RefPtr.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/OrvAdLayerController.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/TorvexTableViewCell.h"

namespace {

constexpr float slideSeconds = 0.3f;

/// Returns a cell for every icon of the current placement but that of the open ad. An app's second ad in the
/// list has no icon of its own, so that none is left out while it is open.
engine::RefVector<engine::TableViewCell> makeCells() {
    engine::RefVector<engine::TableViewCell> cells;
    const OrvAdLayerController& controller = *OrvAdLayerController::getInstance();
    TorvexAd* const ad = controller.getTorvexAd();
    if (!ad)
        return cells;
    ad->updateIconCcbiPathArray();
    const std::vector<IconCcbiPathData>& icons = ad->getIconCcbiPathArray();
    // A single icon gives no row, even if it is not that of the open ad.
    if (icons.size() < 2)
        return cells;
    // The sheets must be loaded before the loop, because setContent() reads scenes that take their
    // pictures from them.
    loadIconSheets(icons);
    for (const IconCcbiPathData& icon : icons) {
        if (icon.index == controller.getCurAdIndex())
            continue;
        TorvexTableViewCell* const cell = TorvexTableViewCell::Layer();
        if (!cell)
            continue;
        cell->setContent(icon.ccbiPath);
        cell->setTag(icon.index);
        cell->setName(ad->getApp(icon.index).adsId);
        cells.pushBack(cell);
    }
    return cells;
}

}  // namespace

TorvexTableViewLayer* TorvexTableViewLayer::create() {
    return engine::create<TorvexTableViewLayer>();
}

TorvexTableViewLayer* TorvexTableViewLayer::Layer() {
    auto* const layer =
        dynamic_cast<TorvexTableViewLayer*>(readAdScene("TorvexTableViewLayer.ccbi", "TorvexTableViewLayer",
                                                        engine::adopt(new TorvexTableViewLayerLoader())));
    if (layer)
        layer->setContent();
    return layer;
}

void TorvexTableViewLayer::setContent() {
    const engine::RefVector<engine::TableViewCell> cells = makeCells();
    setVisible(!cells.empty());
    // This is called even without cells, because it also removes the previous row.
    slideIn(cells, slideSeconds);
}

void TorvexTableViewLayer::onEnter() {
    engine::Layer::onEnter();
    playFirstSequence(this);
}

void TorvexTableViewLayer::tableCellTouched(engine::TableView*, engine::TableViewCell* cell) {
    OrvAdLayerController* const controller = OrvAdLayerController::getInstance();
    // The list may have changed since the cells were made, so the ad is looked up by its id, along
    // with its former index.
    if (const TorvexAd* const ad = controller->getTorvexAd())
        controller->changeInterstitialAdIndexLayer(ad->findAd(cell->getName(), cell->getTag()));
}
