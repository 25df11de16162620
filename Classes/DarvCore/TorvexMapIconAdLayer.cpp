#include "Classes/DarvCore/TorvexMapIconAdLayer.h"

#include "Classes/DarvCore/IconAdScene.h"
#include "engine/app/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListener.h"
#include "engine/events/Touch.h"
#include "engine/texture/SpriteFrameCache.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexIconAdController.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/OrvAdLayerController.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/TorvexIconLayer.h"

TorvexMapIconAdLayer* TorvexMapIconAdLayer::Layer() {
    return dynamic_cast<TorvexMapIconAdLayer*>(
        readIconAdScene("TorvexMapIconAdLayer", engine::adopt(new TorvexMapIconAdLayerLoader())));
}

void TorvexMapIconAdLayer::onNodeLoaded(engine::Node* root, lumora::NodeLoader* loader) {
    AdScene::onNodeLoaded(root, loader);
    listenToTouches();
}

// The icon takes its taps before everything else on the map.
void TorvexMapIconAdLayer::listenToTouches() {
    constexpr int firstOfAll = -999999;
    auto* const listener = engine::EventListenerTouchOneByOne::create();
    listener->setSwallowTouches(true);
    listener->onTouchBegan = [this](engine::Touch* touch, engine::Event*) {
        const engine::Vec2 point = convertToNodeSpace(touch->getLocation());
        const engine::Size size = getContentSize();
        if (!isVisibleInTree() || point.x < 0 || point.x > size.width || point.y < 0 || point.y > size.height)
            return false;
        // A house ad that is open lies above the icon. One that is still opening must not be opened twice.
        const ad::OpenAd& houseAd = ad::AdUtils::shared()->getHouseAd();
        if (houseAd.coversGame())
            return !houseAd.isOpen();
        OrvAdLayerController::getInstance()->openIconAdLayer();
        return true;
    };
    engine::Director::getInstance()->getEventDispatcher()->addEventListenerWithFixedPriority(
        listener, firstOfAll, this);
}

void TorvexMapIconAdLayer::onEnter() {
    engine::Layer::onEnter();
    setVisible(false);
    const IconCcbiPathData data = TorvexIconAdController::getInstance()->getNextIconPath();
    if (data.plistPath.empty())
        return;
    engine::SpriteFrameCache::getInstance()->addSpriteFramesWithFile(data.plistPath);
    TorvexIconLayer* const icon = TorvexIconLayer::Layer(data.ccbiPath);
    setVisible(icon != nullptr);
    if (engine::Node* const frame = member("nodeIconAd"); icon && frame) {
        frame->removeAllChildren();
        icon->toParentLayer(frame);
    }
}
