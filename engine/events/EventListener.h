#pragma once

#include <functional>
#include <string>

#include "engine/base/RefCounted.h"
#include "engine/events/Event.h"

namespace engine {

class Node;
class Touch;

/// Receives the events with one listener id. It cannot be registered again while it is registered.
class EventListener : public RefCounted {
public:
    using Callback = std::function<void(Event*)>;

    /// Creates a listener for events with that id. The release pool owns it.
    static EventListener* create(const std::string& listenerId, Callback callback);

    bool init(const std::string& listenerId, Callback callback);

    const std::string& getListenerId() const { return listenerId_; }
    virtual bool checkAvailable() const { return callback_ != nullptr; }
    /// Returns a new, unregistered listener with the same callback, or null if this type cannot be copied.
    virtual EventListener* clone() const { return nullptr; }

    virtual void handle(Event* event);

private:
    friend class EventDispatcher;

    std::string listenerId_;
    Callback callback_;
    // Set while the listener is registered: the dispatcher unregisters it before its owner is destroyed.
    Trackable* owner_ = nullptr;
    // The owner as a node if the listener has scene graph priority; otherwise null.
    Node* node_ = nullptr;
    int fixedPriority_ = 0;
};

/// Receives the custom events with a given name.
class EventListenerCustom : public EventListener {
public:
    static EventListenerCustom* create(const std::string& eventName,
                                       std::function<void(EventCustom*)> callback);
};

/// Receives touches one at a time. Returning true from onTouchBegan claims the touch. Only a claimed touch
/// triggers the other callbacks, and it is hidden from the listeners below if swallowing is on. A claimed
/// touch is cancelled as soon as the listener's node is paused or leaves the scene. Removing the listener
/// drops its touches without a callback.
class EventListenerTouchOneByOne : public EventListener {
public:
    static const char* const listenerId;

    static EventListenerTouchOneByOne* create();
    bool init();

    std::function<bool(Touch*, Event*)> onTouchBegan;
    std::function<void(Touch*, Event*)> onTouchMoved;
    std::function<void(Touch*, Event*)> onTouchEnded;
    std::function<void(Touch*, Event*)> onTouchCancelled;

    /// Sets whether claimed touches are hidden from the listeners below. Off by default. It may be changed
    /// while the listener is registered.
    void setSwallowTouches(bool swallow) { swallow_ = swallow; }
    bool isSwallowTouches() const { return swallow_; }

    bool checkAvailable() const override { return onTouchBegan != nullptr; }

private:
    bool swallow_ = false;
};

/// Receives key releases, topmost layer first. stopPropagation() hides the key from the remaining listeners.
class EventListenerKeyboard : public EventListener {
public:
    static const char* const listenerId;

    static EventListenerKeyboard* create();
    bool init();

    std::function<void(int keyCode, Event*)> onKeyReleased;

    bool checkAvailable() const override { return onKeyReleased != nullptr; }
};

class EventListenerAcceleration : public EventListener {
public:
    static const char* const listenerId;

    static EventListenerAcceleration* create(std::function<void(const Acceleration&, Event*)> callback);

    std::function<void(const Acceleration&, Event*)> onAcceleration;

    bool checkAvailable() const override { return onAcceleration != nullptr; }
};

}  // namespace engine
