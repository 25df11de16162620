#pragma once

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
struct Acceleration;

/// Brings events to their listeners, synchronously; a dispatch may happen inside another. Listeners may come
/// and go meanwhile: one that was removed hears nothing more. Main thread only.
///
/// Order: fixed priorities below 0 ascending, then listeners bound to nodes, topmost drawn first, then fixed
/// priorities above 0. Bound listeners hear only while their node runs; they sleep when it leaves and end
/// with it.
class EventDispatcher {
public:
    EventDispatcher();
    ~EventDispatcher();

    void addEventListenerWithSceneGraphPriority(EventListener* listener, Node* node);
    void addEventListenerWithFixedPriority(EventListener* listener, int priority);
    /// Priority 1. The handle lives while the listener is registered, longer if the caller retains it.
    EventListenerCustom* addCustomEventListener(const std::string& eventName,
                                                std::function<void(EventCustom*)> callback);

    /// Harmless for null and for a listener that is not, or no longer, registered.
    void removeEventListener(EventListener* listener);
    void removeEventListenersForTarget(Node* node);
    void removeCustomEventListeners(const std::string& eventName);

    void dispatchEvent(Event* event);
    void dispatchCustomEvent(const std::string& eventName, void* userData = nullptr);

    // What the platform delivers, already in world points.

    enum class TouchPhase { Began, Moved, Ended, Cancelled };
    void dispatchTouch(int touchId, TouchPhase phase, Vec2 worldPoint);
    /// Ends every touch that is down with "cancelled".
    void cancelAllTouches();
    void dispatchKeyReleased(int keyCode);
    void dispatchAcceleration(const Acceleration& acceleration);

private:
    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace engine
