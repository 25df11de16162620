/*
 * Rebuilds the strip on each entry: the placement refreshes its icon list, the icons' sheets are
 * loaded, one cell is made per icon, and slideIn() receives the cells with a duration. Each cell
 * carries its app's index and id, which a later tap uses to look up the ad. The placement is
 * fetched from the controller each time rather than stored, and its absence is tolerated in both
 * places.
 */
#include "Classes/DarvCore/TorvexGameOverIconAdLayer.h"

#include <string_view>

#include "Classes/DarvCore/IconAdScene.h"
#include "Classes/DarvCore/TorvexGameOverIconAdCell.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexAd.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexTableViewAdController.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/OrvAdLayerController.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"

TorvexGameOverIconAdLayer* TorvexGameOverIconAdLayer::Layer() {
    return dynamic_cast<TorvexGameOverIconAdLayer*>(
        readIconAdScene("TorvexGameOverIconAdLayer", engine::adopt(new TorvexGameOverIconAdLayerLoader())));
}

void TorvexGameOverIconAdLayer::onEnter() {
    engine::Layer::onEnter();
    setContent();
}

void TorvexGameOverIconAdLayer::setContent() {
    TorvexAd* const placement = TorvexTableViewAdController::getInstance()->getTorvex();
    if (!placement)
        return;
    // Must run before the list is read, or the strip would show the icons of an earlier update.
    placement->updateIconCcbiPathArray();
    const std::vector<IconCcbiPathData>& icons = placement->getIconCcbiPathArray();
    setVisible(!icons.empty());
    loadIconSheets(icons);

    engine::RefVector<engine::TableViewCell> cells;
    // The more apps there are, the longer the strip slides.
    float seconds = 0;
    for (const IconCcbiPathData& icon : icons) {
        TorvexGameOverIconAdCell* const cell = TorvexGameOverIconAdCell::Layer();
        // A cell that cannot be built is left out and adds no time; the remaining apps still
        // appear.
        if (!cell)
            continue;
        cell->setContent(icon.ccbiPath);
        // tableCellTouched() passes this tag and name to findAd(), so both must be set before the
        // cell can be tapped.
        cell->setTag(icon.index);
        cell->setName(placement->getApp(icon.index).adsId);
        cells.pushBack(cell);
        // The size already counts the new cell, so each one adds less than the one before: 0.3,
        // 0.15, then 0.1, which makes 0.55 seconds for three cells.
        seconds += 0.3f / static_cast<float>(cells.size());
    }
    slideIn(cells, seconds);
}

void TorvexGameOverIconAdLayer::tableCellTouched(engine::TableView*, engine::TableViewCell* cell) {
    if (const TorvexAd* const placement = TorvexTableViewAdController::getInstance()->getTorvex())
        OrvAdLayerController::getInstance()->openTableViewAdLayer(
            placement->findAd(cell->getName(), cell->getTag()));
}

lumora::ControlSelector TorvexGameOverIconAdLayer::onResolveORVCCControlSelector(engine::RefCounted*,
                                                                                 const char* name) {
    // The name must match the one in the scene file. Null means that this layer has no handler for
    // it.
    if (std::string_view(name) != "onUrlClick")
        return nullptr;
    return static_cast<lumora::ControlSelector>(&TorvexGameOverIconAdLayer::onUrlClick);
}

void TorvexGameOverIconAdLayer::onUrlClick(engine::RefCounted*, int) {
    TorvexTool::getInstance()->openTorvexCpiUrl();
}

void TorvexGameOverIconAdLayer::completedAnimationSequenceNamed(const char* name, int, int) {
    // Other sequences leave the strip in place. Removal may release the last reference, so nothing
    // may use the layer after it.
    if (std::string_view(name) == "close")
        removeFromParent();
}
