/*
 * Builds the listener types on a base that stores a listener id and a general callback. Custom
 * listeners wrap their typed callback so that handle() can run it, while the input listeners leave
 * the base callback empty and have the dispatcher call their public members directly. Touch and
 * keyboard listeners get these members after create(), but the required one must be set before
 * registration, which checks for it.
 */
#include "engine/events/EventListener.h"

#include "engine/base/RefPtr.h"

namespace engine {

// These ids share the dispatcher's table with custom event names, so they are chosen not to collide.
const char* const EventListenerTouchOneByOne::listenerId = "engine input: touch";
const char* const EventListenerKeyboard::listenerId = "engine input: keyboard";
const char* const EventListenerAcceleration::listenerId = "engine input: acceleration";

EventListener* EventListener::create(const std::string& listenerId, Callback callback) {
    return engine::create<EventListener>(listenerId, std::move(callback));
}

bool EventListener::init(const std::string& listenerId, Callback callback) {
    listenerId_ = listenerId;
    callback_ = std::move(callback);
    return true;
}

void EventListener::handle(Event* event) {
    if (callback_)
        callback_(event);
}

EventListenerCustom* EventListenerCustom::create(const std::string& eventName,
                                                 std::function<void(EventCustom*)> callback) {
    Callback onEvent;
    // An empty callback is not wrapped, because the lambda around it would pass checkAvailable()
    // and then throw when called.
    if (callback)
        onEvent = [callback = std::move(callback)](Event* event) {
            // The cast is unchecked, so any event dispatched under this name must be an
            // EventCustom.
            callback(static_cast<EventCustom*>(event));
        };
    return engine::create<EventListenerCustom>(eventName, std::move(onEvent));
}

EventListenerTouchOneByOne* EventListenerTouchOneByOne::create() {
    return engine::create<EventListenerTouchOneByOne>();
}

bool EventListenerTouchOneByOne::init() {
    return EventListener::init(listenerId, nullptr);
}

EventListenerKeyboard* EventListenerKeyboard::create() {
    return engine::create<EventListenerKeyboard>();
}

bool EventListenerKeyboard::init() {
    return EventListener::init(listenerId, nullptr);
}

EventListenerAcceleration* EventListenerAcceleration::create(
    std::function<void(const Acceleration&, Event*)> callback) {
    auto* const listener = engine::create<EventListenerAcceleration>(listenerId, nullptr);
    listener->onAcceleration = std::move(callback);
    return listener;
}

}  // namespace engine
