/*
 * Pins a layer to the safe area by storing the rectangle and using it in place of whatever size or
 * position is set.
 */
#include "engine_ext/ui/OrvSafeAreaLayer.h"

#include "engine/app/Director.h"
#include "engine/app/View.h"

OrvSafeAreaLayer* OrvSafeAreaLayer::create() {
    return engine::create<OrvSafeAreaLayer>();
}

bool OrvSafeAreaLayer::init() {
    applySafeArea(engine::Director::getInstance()->getView()->getSafeAreaRect());
    return true;
}

void OrvSafeAreaLayer::applySafeArea(const engine::Rect& area) {
    // Store this first, because setContentSize() ignores its argument and reads the stored
    // rectangle.
    area_ = area;
    setContentSize(area.size);
    setPosition(area.origin);
}

void OrvSafeAreaLayer::setContentSize(const engine::Size& /*size*/) {
    Layer::setContentSize(area_.size);
}

void OrvSafeAreaLayer::setPosition(float /*x*/, float /*y*/) {
    Layer::setPosition(area_.origin.x, area_.origin.y);
}
