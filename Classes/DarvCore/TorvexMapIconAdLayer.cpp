/*
 * Shows one ad icon per entry and opens the ad on a touch. The touch listener is set up once, when
 * the scene has been read, while onEnter() replaces the icon each time. The two meet in the
 * layer's visibility: onEnter() hides the layer when it has no icon, and the listener ignores
 * touches while it is hidden.
 */
#include "Classes/DarvCore/TorvexMapIconAdLayer.h"

#include <limits>

#include "Classes/DarvCore/IconAdScene.h"
#include "engine/app/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListener.h"
#include "engine/events/Touch.h"
#include "engine/texture/SpriteFrameCache.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexIconAdController.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/OrvAdLayerController.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/TorvexIconLayer.h"

TorvexMapIconAdLayer* TorvexMapIconAdLayer::Layer() {
    return dynamic_cast<TorvexMapIconAdLayer*>(
        readIconAdScene("TorvexMapIconAdLayer", engine::adopt(new TorvexMapIconAdLayerLoader())));
}

void TorvexMapIconAdLayer::onNodeLoaded(engine::Node* root, lumora::NodeLoader* loader) {
    AdScene::onNodeLoaded(root, loader);
    // Called here rather than in onEnter(), since every further entry would otherwise add another
    // node and listener.
    listenToTouches();
}

// The ad's own scene may take touches, too, so the taps belong to a node in front of it.
void TorvexMapIconAdLayer::listenToTouches() {
    engine::Node* const front = engine::Node::create();
    // The highest z order keeps this node in front of its siblings, and the listener's priority
    // follows the scene graph.
    addChild(front, std::numeric_limits<int>::max());
    auto* const listener = engine::EventListenerTouchOneByOne::create();
    listener->setSwallowTouches(true);
    listener->onTouchBegan = [this](engine::Touch* touch, engine::Event*) {
        const engine::Vec2 point = convertToNodeSpace(touch->getLocation());
        const engine::Size size = getContentSize();
        // The point is in the layer's own coordinates, so the layer's position and scale are
        // already accounted for. Returning false leaves the touch to whatever lies behind;
        // returning true swallows it. The ad opens as the finger goes down, without waiting for
        // its release.
        if (!isVisibleInTree() || point.x < 0 || point.x > size.width || point.y < 0 || point.y > size.height)
            return false;
        OrvAdLayerController::getInstance()->openIconAdLayer();
        return true;
    };
    engine::Director::getInstance()->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener,
                                                                                                  front);
}

void TorvexMapIconAdLayer::onEnter() {
    engine::Layer::onEnter();
    // Hidden first, so that the early return below leaves no icon from the previous entry on show.
    setVisible(false);
    const IconCcbiPathData data = TorvexIconAdController::getInstance()->getNextIconPath();
    if (data.plistPath.empty())
        return;
    // The sprite frames go into the cache before the icon's scene is read, so that the scene can
    // find them.
    engine::SpriteFrameCache::getInstance()->addSpriteFramesWithFile(data.plistPath);
    TorvexIconLayer* const icon = TorvexIconLayer::Layer(data.ccbiPath);
    setVisible(icon != nullptr);
    if (engine::Node* const frame = member("nodeIconAd"); icon && frame) {
        // The layer may enter many times, and without this the icons would pile up in the frame.
        // It happens only once the new icon exists.
        frame->removeAllChildren();
        icon->toParentLayer(frame);
    }
}
