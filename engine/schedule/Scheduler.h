#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string_view>

namespace engine {

class Node;
class RefCounted;
class Trackable;
struct TimedTarget;

/// The owner of a timer. It converts implicitly from a pointer to any Trackable. A target's timers are
/// cancelled when it is destroyed, so a callback may capture its target by raw pointer. A reference-counted
/// target is retained while its callback runs. Always pass a node as a Node pointer: passed as a RefCounted,
/// it counts as a different target.
class TimerTarget {
public:
    TimerTarget(const Trackable* object) : object_(object) {}
    TimerTarget(const RefCounted* object);
    TimerTarget(const Node* node);

private:
    friend class Scheduler;

    const Trackable* object_;
    RefCounted* counted_ = nullptr;
    Node* node_ = nullptr;
};

/// Runs deferred callbacks: timers identified by (target, key), per-frame updates in order of priority, and
/// closures posted from other threads.
///
/// Pausing or resuming a target affects all its timers, including those added later. The `paused` arguments
/// only set the initial state of a target that has nothing scheduled yet. A node's timers run only while the
/// node is running. Anything scheduled during a frame first runs in the next frame.
///
/// Timing: a timer first fires after `delay` if that is above 0, and otherwise after one `interval`. It then
/// fires every `interval`. Leftover time carries over, so it may fire several times in one long frame. An
/// interval of 0 means every frame. A `repeat` of n means n + 1 calls. The callback receives the interval, or
/// the frame time if the interval is 0.
class Scheduler {
public:
    using Callback = std::function<void(float)>;
    static constexpr uint32_t repeatForever = 0xFFFFFFFEu;

    Scheduler();
    ~Scheduler();

    /// Starts the timer `key` of `target`. If that timer is already scheduled, it restarts with the new
    /// timing but keeps its old callback; to replace the callback, unschedule the key first. During a timer's
    /// last call its key is already free for reuse.
    void schedule(Callback callback, TimerTarget target, float interval, uint32_t repeat, float delay,
                  bool paused, std::string_view key);
    void schedule(Callback callback, TimerTarget target, float interval, bool paused, std::string_view key);

    /// Schedules a member function, using the function pointer itself as the key.
    template <typename T>
    void schedule(void (T::*method)(float), T* target, float interval, uint32_t repeat, float delay,
                  bool paused = false) {
        schedule([=](float dt) { (target->*method)(dt); }, target, interval, repeat, delay, paused,
                 keyOf(method));
    }
    template <typename T>
    void unschedule(void (T::*method)(float), T* target) {
        unschedule(keyOf(method), target);
    }
    template <typename T>
    bool isScheduled(void (T::*method)(float), const T* target) const {
        return isScheduled(keyOf(method), target);
    }

    /// Cancels a timer. Does nothing if there is no such timer. A timer's own callback may call this.
    void unschedule(std::string_view key, TimerTarget target);
    /// Cancels all timers of `target` and its per-frame update.
    void unscheduleAllForTarget(TimerTarget target);
    bool isScheduled(std::string_view key, TimerTarget target) const;

    /// Schedules an update on every frame; lower priorities run first. A target has at most one update, so
    /// scheduling it again changes only the priority and keeps the old callback.
    void scheduleUpdate(Node* target, int priority, bool paused);
    void scheduleUpdate(Callback callback, TimerTarget target, int priority, bool paused);
    void unscheduleUpdate(TimerTarget target);
    bool isUpdateScheduled(TimerTarget target) const;

    void pauseTarget(TimerTarget target);
    void resumeTarget(TimerTarget target);

    /// Returns the number of timers and per-frame updates that are scheduled and not paused.
    int countRunningCalls() const;

    /// Runs `closure` on the main thread in a later frame. Closures run in the order they were posted. Any
    /// thread may call this, even before the first frame.
    void performOnMainThread(std::function<void()> closure);

    /// The steps of a frame. The director calls them in this order, and advances the actions between
    /// the last two.
    void beginFrame();
    void runPostedClosures();
    void update(float dt);

private:
    template <typename Method>
    static std::string_view keyOf(const Method& method) {
        return {reinterpret_cast<const char*>(&method), sizeof method};
    }

    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace engine
