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

/// The owner of a timer; converts from a pointer to any Trackable. Its timers are cancelled when it is
/// destroyed, so a callback may capture its target by raw pointer. A counted target is retained while its
/// callback runs. Pass a node as a node every time: as a RefCounted it would be a second target.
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

/// Calls things later: timers told apart by (target, key), per-frame updates in order of priority, and
/// closures handed over from other threads.
///
/// A target is paused or goes on as a whole, its later timers included. Timers whose target is a node run
/// only while that node is running. What is scheduled in a frame runs from the next frame on.
///
/// Timing: the first call comes after `delay` when that is above 0, else after one `interval`; then every
/// `interval`, remainders carried, several calls in one long frame. An interval of 0 means every frame.
/// Repeat n means n + 1 calls. The callback gets the interval, or the frame time when the interval is 0.
class Scheduler {
public:
    using Callback = std::function<void(float)>;
    static constexpr uint32_t repeatForever = 0xFFFFFFFEu;

    Scheduler();
    ~Scheduler();

    /// Arms the timer `key` of `target`. One that is still pending keeps its callback and takes the new
    /// times, its delay beginning anew: whoever needs the new callback cancels the key first. Inside the last
    /// call of a timer its key is free again.
    void schedule(Callback callback, TimerTarget target, float interval, uint32_t repeat, float delay,
                  bool paused, std::string_view key);
    void schedule(Callback callback, TimerTarget target, float interval, bool paused, std::string_view key);

    /// The same for a member function that stands for its own key.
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

    /// Quiet when there is no such timer. Works inside the timer's own callback.
    void unschedule(std::string_view key, TimerTarget target);
    /// Timers and the per-frame update of the target.
    void unscheduleAllForTarget(TimerTarget target);
    bool isScheduled(std::string_view key, TimerTarget target) const;

    /// Per-frame calls, ascending priority. Scheduling twice still calls once, with the newer priority.
    void scheduleUpdate(Node* target, int priority, bool paused);
    void scheduleUpdate(Callback callback, TimerTarget target, int priority, bool paused);
    void unscheduleUpdate(TimerTarget target);

    void pauseTarget(TimerTarget target);
    void resumeTarget(TimerTarget target);

    /// Runs `closure` on the main thread in a later frame, first in first out. Any thread may call this, also
    /// before the first frame.
    void performOnMainThread(std::function<void()> closure);

    /// One step of the frame each; the director calls them in this order, actions between the last two.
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
