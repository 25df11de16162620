#pragma once

#include <any>
#include <functional>
#include <memory>
#include <string>

#include "engine/math/Geometry.h"

namespace engine {

class Event;
class EventCustom;
class EventListener;
class EventListenerCustom;
class Node;
class Trackable;
struct Acceleration;

/// Delivers events to their listeners synchronously. Dispatches may be nested, and listeners may be added and
/// removed during one; a removed listener is not called again. Main thread only.
///
/// Every listener has an owner and is removed when the owner is destroyed, so its callback may capture the
/// owner by raw pointer. A reference-counted owner is retained while the callback runs.
///
/// Listeners are called in this order: those with a negative fixed priority, lowest first; those with scene
/// graph priority, topmost node first; and those with any other fixed priority, lowest first.
class EventDispatcher {
public:
    EventDispatcher();
    ~EventDispatcher();

    /// Registers and retains `listener`, with `node` as its owner. It is called only while the node is
    /// running and not paused.
    void addEventListenerWithSceneGraphPriority(EventListener* listener, Node* node);
    /// Registers and retains `listener`. It is called as long as `owner` lives, in the scene or not.
    void addEventListenerWithFixedPriority(EventListener* listener, int priority, Trackable* owner);
    /// Registers `callback` with the fixed priority 1. Returns the listener, which the dispatcher owns; only
    /// a caller that wants to remove it before `owner` is destroyed needs it.
    EventListenerCustom* addCustomEventListener(const std::string& eventName, Trackable* owner,
                                                std::function<void(EventCustom*)> callback);

    /// Unregisters and releases `listener`. Does nothing if it is null or not registered.
    void removeEventListener(EventListener* listener);
    /// Removes every listener that `owner` owns.
    void removeEventListenersForTarget(const Trackable* owner);
    void removeCustomEventListeners(const std::string& eventName);
    /// Returns the number of listeners that are registered.
    int countListeners() const;

    void dispatchEvent(Event* event);
    /// Dispatches an EventCustom. `userData` is a pointer to any type that is not const.
    void dispatchCustomEvent(const std::string& eventName, std::any userData = {});

    // Input from the platform. Touch positions are already converted to world points.

    enum class TouchPhase { Began, Moved, Ended, Cancelled };
    void dispatchTouch(int touchId, TouchPhase phase, Vec2 worldPoint);
    /// Cancels every touch in progress.
    void cancelAllTouches();
    /// Cancels the touches that the node's listeners have claimed; other listeners keep theirs. Node calls
    /// this when it is paused or leaves the scene.
    void cancelTouchesOf(const Node* node);
    void dispatchKeyReleased(int keyCode);
    void dispatchAcceleration(const Acceleration& acceleration);

private:
    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace engine
