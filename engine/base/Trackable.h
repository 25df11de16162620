#pragma once

#include <cstdint>
#include <functional>

namespace engine {

/// Identifies the lifetime of one Trackable. It is plain data that any thread may copy, and it stays safe to
/// test after the object is destroyed. Use it through WeakPtr.
struct LifetimeId {
    /// Index into the table of tracked objects; 0 means no object.
    uint32_t slot = 0;
    /// Distinguishes the objects that reuse the same slot.
    uint32_t generation = 0;

    /// Returns true until the object's destruction begins. Main thread only.
    bool isAlive() const;
};

/// An object whose lifetime is tracked: when it is destroyed, its timers and event listeners are cancelled
/// and the WeakPtrs to it become null. Every RefCounted is one. A plain object (a controller, a booster, a
/// service) derives from it, or has one as a member to own some callbacks for a shorter time.
///
/// It costs nothing until the first timer, listener or WeakPtr. From then on the object must be destroyed on
/// the main thread.
class Trackable {
public:
    Trackable() = default;
    Trackable(const Trackable&) = delete;
    Trackable& operator=(const Trackable&) = delete;
    virtual ~Trackable() { endLifetime(); }

    /// Returns the id that WeakPtrs to this object hold. Main thread only.
    LifetimeId getLifetimeId() const;

    /// Registers `cleanup` to run once, when this object's lifetime ends. `key` is any address that names it
    /// for removeCleanup(). This is how the scheduler and the event dispatcher cancel what the object owns.
    void addCleanup(const void* key, std::function<void()> cleanup) const;
    /// Drops the cleanup registered under `key` without running it. Does nothing when there is none.
    void removeCleanup(const void* key) const;

protected:
    /// Nulls the WeakPtrs and runs the cleanups. RefCounted calls it before any destructor runs. A plain
    /// object whose destructor dispatches an event that it listens to itself must call it first.
    void endLifetime() {
        if (slot_ != 0)
            releaseSlot();
    }

private:
    void releaseSlot();

    mutable uint32_t slot_ = 0;
};

}  // namespace engine
