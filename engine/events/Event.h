#pragma once

#include <cstdint>
#include <string>

#include "engine/base/RefCounted.h"

namespace engine {

class Node;

/// One thing that happened. It lives during its dispatch; listeners that keep something copy it.
class Event {
public:
    /// The listener id tells the kinds apart; a new event class brings an id of its own.
    explicit Event(std::string listenerId) : listenerId_(std::move(listenerId)) {}
    virtual ~Event() = default;

    const std::string& getListenerId() const { return listenerId_; }

    /// No further listener hears this event.
    void stopPropagation() { stopped_ = true; }
    bool isStopped() const { return stopped_; }

    /// The node of the listener that is being called, or null for listeners without a node.
    Node* getCurrentTarget() const { return currentTarget_; }

private:
    friend class EventDispatcher;

    std::string listenerId_;
    Node* currentTarget_ = nullptr;
    bool stopped_ = false;
};

/// An event told apart by name, with data that is valid only during the dispatch.
class EventCustom : public Event {
public:
    EventCustom(const std::string& name, void* userData) : Event(name), userData_(userData) {}

    const std::string& getEventName() const { return getListenerId(); }
    void* getUserData() const { return userData_; }

private:
    void* userData_;
};

/// The back and menu keys of the phone. The codes are the engine's own.
struct KeyCode {
    static constexpr int back = 6;
    static constexpr int menu = 18;
};

/// Metres per second squared along each axis of the device, and the sensor's time in seconds.
struct Acceleration {
    double x = 0;
    double y = 0;
    double z = 0;
    double timestamp = 0;
};

}  // namespace engine
