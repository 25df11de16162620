/*
 * Turns a layer's input switches into event listeners that forward to its virtual handlers. The
 * listener fields double as the on/off state, so enabling an input twice registers one listener.
 * Each listener captures the layer as a raw pointer and is registered with it as the scene graph
 * node.
 */
#include "engine/scene/Layer.h"

#include "engine/app/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListener.h"

namespace engine {
namespace {

EventDispatcher* dispatcher() {
    return Director::getInstance()->getEventDispatcher();
}

// The field is cleared last, because until then its reference keeps the listener alive for the
// dispatcher.
void stopListening(RefPtr<EventListener>& listener) {
    dispatcher()->removeEventListener(listener.get());
    listener = nullptr;
}

}  // namespace

Layer* Layer::create() {
    return engine::create<Layer>();
}

Layer::Layer() {
    // With the anchor ignored for positioning, the position refers to the bottom left corner,
    // while scale and rotation still act around the centre.
    setAnchorPoint({0.5f, 0.5f});
    setIgnoreAnchorPointForPosition(true);
}

Layer::~Layer() = default;

bool Layer::init() {
    setContentSize(Director::getInstance()->getWinSize());
    return true;
}

void Layer::setTouchEnabled(bool enabled) {
    if (enabled == (touchListener_ != nullptr))
        return;
    if (!enabled) {
        stopListening(touchListener_);
        return;
    }
    auto* const listener = EventListenerTouchOneByOne::create();
    // The setting may have been changed while touch input was off, when there was no listener to
    // receive it.
    listener->setSwallowTouches(swallowsTouches_);
    listener->onTouchBegan = [this](Touch* touch, Event* event) { return onTouchBegan(touch, event); };
    listener->onTouchMoved = [this](Touch* touch, Event* event) { onTouchMoved(touch, event); };
    listener->onTouchEnded = [this](Touch* touch, Event* event) { onTouchEnded(touch, event); };
    listener->onTouchCancelled = [this](Touch* touch, Event* event) { onTouchCancelled(touch, event); };
    touchListener_ = listener;
    dispatcher()->addEventListenerWithSceneGraphPriority(listener, this);
}

void Layer::setSwallowsTouches(bool swallow) {
    swallowsTouches_ = swallow;
    // The cast gives null while touch input is off; then only the stored setting changes, and
    // setTouchEnabled() applies it later.
    if (auto* const listener = dynamic_cast<EventListenerTouchOneByOne*>(touchListener_.get()))
        listener->setSwallowTouches(swallow);
}

void Layer::setKeyboardEnabled(bool enabled) {
    if (enabled == isKeyboardEnabled())
        return;
    if (!enabled) {
        stopListening(keyListener_);
        return;
    }
    auto* const listener = EventListenerKeyboard::create();
    listener->onKeyReleased = [this](int keyCode, Event* event) { onKeyReleased(keyCode, event); };
    keyListener_ = listener;
    dispatcher()->addEventListenerWithSceneGraphPriority(listener, this);
}

void Layer::setAccelerometerEnabled(bool enabled) {
    if (enabled == isAccelerometerEnabled())
        return;
    if (!enabled) {
        stopListening(accelerometerListener_);
        return;
    }
    accelerometerListener_ = EventListenerAcceleration::create(
        [this](const Acceleration& acceleration, Event* event) { onAcceleration(acceleration, event); });
    dispatcher()->addEventListenerWithSceneGraphPriority(accelerometerListener_.get(), this);
}

// Unless overridden, this claims whatever touch arrives, so with swallowing on, an enabled layer
// blocks the listeners below it.
bool Layer::onTouchBegan(Touch*, Event*) {
    return true;
}

void Layer::onTouchMoved(Touch*, Event*) {}

void Layer::onTouchEnded(Touch*, Event*) {}

void Layer::onTouchCancelled(Touch*, Event*) {}

void Layer::onKeyReleased(int, Event*) {}

void Layer::onAcceleration(const Acceleration&, Event*) {}

}  // namespace engine
