/*
 * Builds a cell from its scene file and hangs an app's icon into the frame node. Layer() comes
 * first, then setContent(); when the "close" animation ends, the cell takes itself out of its
 * parent.
 */
#include "Classes/DarvCore/TorvexGameOverIconAdCell.h"

#include <string_view>

#include "Classes/DarvCore/IconAdScene.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/TorvexIconLayer.h"

TorvexGameOverIconAdCell* TorvexGameOverIconAdCell::create() {
    return engine::create<TorvexGameOverIconAdCell>();
}

TorvexGameOverIconAdCell* TorvexGameOverIconAdCell::Layer() {
    return dynamic_cast<TorvexGameOverIconAdCell*>(
        readIconAdScene("TorvexGameOverIconAdCell", engine::adopt(new TorvexGameOverIconAdCellLoader())));
}

void TorvexGameOverIconAdCell::setContent(const std::string& ccbiPath) {
    // Loaded before anything is touched, so a failure leaves the cell as it was.
    TorvexIconLayer* const icon = TorvexIconLayer::Layer(ccbiPath);
    if (!icon)
        return;
    setVisible(true);
    if (engine::Node* const frame = member("nodeIconAd"))
        icon->toParentLayer(frame);
}

void TorvexGameOverIconAdCell::completedAnimationSequenceNamed(const char* name, int, int) {
    if (std::string_view(name) == "close")
        removeFromParent();
}
