#include "engine/scene/BlockTouchLayer.h"

#include "engine/app/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListener.h"

namespace engine {
namespace {

bool isShown(const Node* node) {
    while (node && node->isVisible())
        node = node->getParent();
    return node == nullptr;
}

}  // namespace

BlockTouchLayer* BlockTouchLayer::create() {
    return engine::create<BlockTouchLayer>();
}

bool BlockTouchLayer::init() {
    if (!Layer::init())
        return false;
    auto* const listener = EventListenerTouchOneByOne::create();
    listener->setSwallowTouches(true);
    listener->onTouchBegan = [this](Touch*, Event*) { return isShown(this); };
    Director::getInstance()->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener, this);
    return true;
}

}  // namespace engine
