#pragma once

#include <functional>
#include <string>

#include "engine/base/RefCounted.h"
#include "engine/events/Event.h"

namespace engine {

class Node;
class Touch;

/// Hears events of one id. It is registered with the dispatcher once at a time.
class EventListener : public RefCounted {
public:
    using Callback = std::function<void(Event*)>;

    /// A listener for the event class with that id; owned by the release pool.
    static EventListener* create(const std::string& listenerId, Callback callback);

    bool init(const std::string& listenerId, Callback callback);

    const std::string& getListenerId() const { return listenerId_; }
    virtual bool checkAvailable() const { return callback_ != nullptr; }
    /// A fresh, unregistered listener with the same callback; null where a kind cannot be copied.
    virtual EventListener* clone() const { return nullptr; }

    virtual void handle(Event* event);

private:
    friend class EventDispatcher;

    std::string listenerId_;
    Callback callback_;
    // Set while the listener is registered: the dispatcher unregisters it before its owner is destroyed.
    Trackable* owner_ = nullptr;
    // The owner again, when the listener has scene graph priority.
    Node* node_ = nullptr;
    int fixedPriority_ = 0;
};

/// Hears a custom event by its name.
class EventListenerCustom : public EventListener {
public:
    static EventListenerCustom* create(const std::string& eventName,
                                       std::function<void(EventCustom*)> callback);
};

/// Hears each touch on its own. Only a touch whose onTouchBegan answered true brings the other calls, and is
/// hidden from the listeners below when swallowing is on. A touch that was taken is cancelled as soon as the
/// listener's node is paused or leaves the scene. Removing the listener drops its touches without a call.
class EventListenerTouchOneByOne : public EventListener {
public:
    static const char* const listenerId;

    static EventListenerTouchOneByOne* create();
    bool init();

    std::function<bool(Touch*, Event*)> onTouchBegan;
    std::function<void(Touch*, Event*)> onTouchMoved;
    std::function<void(Touch*, Event*)> onTouchEnded;
    std::function<void(Touch*, Event*)> onTouchCancelled;

    /// May change while registered. Off at first.
    void setSwallowTouches(bool swallow) { swallow_ = swallow; }
    bool isSwallowTouches() const { return swallow_; }

    bool checkAvailable() const override { return onTouchBegan != nullptr; }

private:
    bool swallow_ = false;
};

/// Hears released keys, topmost layer first; stopPropagation() hides the key from the rest.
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
