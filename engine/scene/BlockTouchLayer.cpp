/*
 * Claims touches through a listener of its own, separate from the one that Layer manages in
 * setTouchEnabled().
 */
#include "engine/scene/BlockTouchLayer.h"

#include "engine/app/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListener.h"

namespace engine {

BlockTouchLayer* BlockTouchLayer::create() {
    return engine::create<BlockTouchLayer>();
}

bool BlockTouchLayer::init() {
    if (!Layer::init())
        return false;
    auto* const listener = EventListenerTouchOneByOne::create();
    listener->setSwallowTouches(true);
    // Visibility is checked anew for each touch, so hiding an ancestor lets the next one through.
    listener->onTouchBegan = [this](Touch*, Event*) { return isVisibleInTree(); };
    Director::getInstance()->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener, this);
    return true;
}

}  // namespace engine
