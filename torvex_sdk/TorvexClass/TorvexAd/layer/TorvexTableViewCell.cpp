/*
 * Reads a cell from its scene and puts an app's icon into the node "nodeIconAd". Layer() makes the
 * cell and setContent() then fills it through TorvexIconLayer. The cell's own first sequence
 * starts when it enters the scene.
 */
#include "torvex_sdk/TorvexClass/TorvexAd/layer/TorvexTableViewCell.h"

#include "engine/base/RefPtr.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/TorvexIconLayer.h"

TorvexTableViewCell::TorvexTableViewCell() : AdScene{"nodeIconAd"} {}

TorvexTableViewCell* TorvexTableViewCell::create() {
    return engine::create<TorvexTableViewCell>();
}

TorvexTableViewCell* TorvexTableViewCell::Layer() {
    return dynamic_cast<TorvexTableViewCell*>(readAdScene("TorvexTableViewCell.ccbi", "TorvexTableViewCell",
                                                          engine::adopt(new TorvexTableViewCellLoader())));
}

void TorvexTableViewCell::setContent(const std::string& ccbiPath) {
    TorvexIconLayer* const icon = TorvexIconLayer::Layer(ccbiPath);
    // Without the frame, the icon is not added anywhere and goes with the release pool.
    if (icon && member("nodeIconAd"))
        icon->toParentLayer(member("nodeIconAd"));
}

void TorvexTableViewCell::onEnter() {
    TableViewCell::onEnter();
    playFirstSequence(this);
}
