#pragma once

#include <any>
#include <cstdint>
#include <string>
#include <utility>

#include "engine/base/RefCounted.h"

namespace engine {

class Node;

/// The base class of events. An event is valid only during its dispatch, so listeners must copy any data that
/// they want to keep.
class Event {
public:
    /// Creates an event for the listeners with that id. Each event class needs an id of its own.
    explicit Event(std::string listenerId) : listenerId_(std::move(listenerId)) {}
    virtual ~Event() = default;

    const std::string& getListenerId() const { return listenerId_; }

    /// Prevents the remaining listeners from receiving this event.
    void stopPropagation() { stopped_ = true; }
    bool isStopped() const { return stopped_; }

    /// Returns the node of the listener that is being called, or null if that listener has no node.
    Node* getCurrentTarget() const { return currentTarget_; }

private:
    friend class EventDispatcher;

    std::string listenerId_;
    Node* currentTarget_ = nullptr;
    bool stopped_ = false;
};

/// An event identified by name. Its user data is a pointer, which is valid only during the dispatch.
class EventCustom : public Event {
public:
    EventCustom(const std::string& name, std::any userData) : Event(name), userData_(std::move(userData)) {}

    /// Returns the user data, or null if the sender has passed none or a pointer to another type. The app's
    /// Java side can send a text under any name.
    template <typename T>
    T* getUserData() const {
        T* const* const data = std::any_cast<T*>(&userData_);
        return data ? *data : nullptr;
    }

private:
    std::any userData_;
};

/// The back and menu keys of the phone. The codes are the engine's own.
struct KeyCode {
    static constexpr int back = 6;
    static constexpr int menu = 18;
};

/// An accelerometer reading: metres per second squared along each device axis, and the sensor's
/// timestamp in seconds.
struct Acceleration {
    double x = 0;
    double y = 0;
    double z = 0;
    double timestamp = 0;
};

}  // namespace engine
