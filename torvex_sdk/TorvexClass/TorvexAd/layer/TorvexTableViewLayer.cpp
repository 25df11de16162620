#include "torvex_sdk/TorvexClass/TorvexAd/layer/TorvexTableViewLayer.h"

#include <cmath>

#include "engine/base/RefPtr.h"
#include "engine/texture/SpriteFrameCache.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/OrvAdLayerController.h"

namespace {

constexpr float slideSeconds = 0.3f;

}  // namespace

TorvexTableViewLayer::TorvexTableViewLayer() : AdScene{"nodeSlide"} {}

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
    makeCells();
    setVisible(!cells_.empty());
    if (!cells_.empty() && member("nodeSlide"))
        slideIn();
}

void TorvexTableViewLayer::makeCells() {
    const OrvAdLayerController& controller = *OrvAdLayerController::getInstance();
    TorvexAd* const ad = controller.getTorvexAd();
    if (!ad)
        return;
    ad->updateIconCcbiPathArray();
    const std::vector<IconCcbiPathData>& icons = ad->getIconCcbiPathArray();
    if (icons.size() < 2)
        return;
    for (const IconCcbiPathData& icon : icons) {
        if (icon.index == controller.getCurAdIndex())
            continue;
        TorvexTableViewCell* const cell = TorvexTableViewCell::Layer();
        if (!cell)
            continue;
        engine::SpriteFrameCache::getInstance()->addSpriteFramesWithFile(icon.plistPath);
        cell->setContent(icon.ccbiPath);
        cell->setTag(icon.index);
        cells_.pushBack(cell);
    }
}

void TorvexTableViewLayer::slideIn() {
    engine::Node* const frame = member("nodeSlide");
    engine::TableView* const table = engine::TableView::create(this, frame->getContentSize());
    table->setDirection(engine::TableView::Direction::Horizontal);
    table->setDelegate(this);
    frame->addChild(table);
    table->reloadData();

    const float width = cellSizeForTable(table).width * static_cast<float>(cells_.size());
    table->setContentOffset({-std::trunc(width), 0});
    table->setContentOffsetInDuration({0, 0}, slideSeconds);
}

void TorvexTableViewLayer::onEnter() {
    engine::Layer::onEnter();
    playFirstSequence(this);
}

int64_t TorvexTableViewLayer::numberOfCellsInTableView(engine::TableView*) {
    return static_cast<int64_t>(cells_.size());
}

engine::Size TorvexTableViewLayer::cellSizeForTable(engine::TableView*) {
    return cells_.front()->getContentSize();
}

engine::TableViewCell* TorvexTableViewLayer::tableCellAtIndex(engine::TableView*, int64_t index) {
    return cells_.at(static_cast<size_t>(index));
}

void TorvexTableViewLayer::tableCellTouched(engine::TableView*, engine::TableViewCell* cell) {
    OrvAdLayerController::getInstance()->changeInterstitialAdIndexLayer(cell->getTag());
}
