#pragma once

#include <cassert>
#include <cstddef>

#include "engine/base/Trackable.h"

namespace engine {

/// Points to a Trackable (a node, any other counted object, or a plain one) without keeping it alive. It
/// becomes null as soon as the object's destruction begins.
///
/// Create and read it on the main thread. Any thread may copy or destroy one, so a callback that travels
/// through a worker thread can capture it. T may be incomplete except where a WeakPtr is made from a T*.
template <typename T>
class WeakPtr {
public:
    WeakPtr() = default;
    WeakPtr(std::nullptr_t) {}
    WeakPtr(T* object) : object_(object), lifetime_(object ? object->getLifetimeId() : LifetimeId()) {}

    /// Returns the object, or null once it is destroyed. Store the result in a RefPtr before calling anything
    /// that may release a reference-counted object.
    T* get() const { return lifetime_.isAlive() ? object_ : nullptr; }

    /// Requires that the object is alive.
    T* operator->() const {
        assert(lifetime_.isAlive() && "the object is gone");
        return get();
    }
    explicit operator bool() const { return get() != nullptr; }

    friend bool operator==(const WeakPtr& a, const WeakPtr& b) { return a.get() == b.get(); }
    friend bool operator==(const WeakPtr& a, const T* b) { return a.get() == b; }
    friend bool operator==(const WeakPtr& a, std::nullptr_t) { return !a; }

private:
    T* object_ = nullptr;
    LifetimeId lifetime_;
};

}  // namespace engine
