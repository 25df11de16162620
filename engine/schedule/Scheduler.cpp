#include "engine/schedule/Scheduler.h"

#include <algorithm>
#include <cmath>
#include <mutex>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/Log.h"
#include "engine/base/RefPtr.h"
#include "engine/scene/Node.h"

namespace engine {
namespace {

// Frame times have rounding errors, so a timer fires when it is within this many seconds of being due.
// Intervals shorter than this mean every frame.
constexpr double tolerance = 1e-5;

// The base of timers and per-frame updates. A call is owned by its target, and is in the scheduler's active
// list while that target is not paused.
struct Call : RefCounted {
    // Null once cancelled.
    TimedTarget* target = nullptr;
    Scheduler::Callback callback;
    uint64_t firstFrame = 0;
    int callsInProgress = 0;
    bool listed = false;
};

struct Timer : Call {
    std::string key;
    double elapsed = 0;
    // The value of `elapsed`, in seconds, at which the timer fires next.
    double due = 0;
    double interval = 0;
    uint32_t repeat = 0;
    // How many times the timer has been started or restarted.
    uint32_t armings = 0;
};

struct FrameCall : Call {
    int priority = 0;
    // Keeps calls of equal priority in the order they were scheduled.
    uint64_t arrival = 0;
};

}  // namespace

// Everything that is scheduled for one target.
struct TimedTarget {
    TimerTarget identity;
    bool paused;
    std::vector<RefPtr<Timer>> timers;
    RefPtr<FrameCall> frameCall;
};

TimerTarget::TimerTarget(const RefCounted* object)
    : object_(object), counted_(const_cast<RefCounted*>(object)) {}

TimerTarget::TimerTarget(const Node* node)
    : object_(node), counted_(const_cast<Node*>(node)), node_(const_cast<Node*>(node)) {}

struct Scheduler::State {
    TimedTarget* find(const TimerTarget& target) const;
    TimedTarget& findOrAdd(const TimerTarget& target, bool paused);
    void removeIfIdle(TimedTarget* record);

    Timer* findTimer(std::string_view key, const TimerTarget& target) const;
    void removeTimer(Timer& timer);
    void removeFrameCall(TimedTarget& record);
    void removeAll(const TimerTarget& target);
    void wake(TimedTarget& record);

    void advance(Timer& timer, float dt);
    void run(Timer& timer, float argument, bool isLast);

    uint64_t firstFrameOfNewCalls() const { return inFrame ? frame + 1 : frame; }

    // The records of all targets except nodes. A node points to its own record and cancels it in
    // its destructor.
    std::unordered_map<const Trackable*, TimedTarget*> records;

    // The active lists, iterated once per frame. Cancelled and paused calls are dropped before each pass. New
    // calls are appended, beyond the end of a pass in progress.
    std::vector<RefPtr<Timer>> timers;
    std::vector<RefPtr<FrameCall>> frameCalls;
    bool frameCallsUnsorted = false;
    uint64_t arrivals = 0;

    uint64_t frame = 0;
    bool inFrame = false;

    std::mutex closuresMutex;
    std::vector<std::function<void()>> closures;
    // The closures that were posted before the current frame began.
    std::vector<std::function<void()>> closuresOfFrame;
};

namespace {

template <typename T>
void enlist(std::vector<RefPtr<T>>& list, T* call) {
    if (call->listed)
        return;
    call->listed = true;
    list.emplace_back(call);
}

// Drops the calls that are cancelled or paused.
template <typename T>
void dropIdle(std::vector<RefPtr<T>>& list) {
    std::erase_if(list, [](const RefPtr<T>& call) {
        call->listed = call->target && !call->target->paused;
        return !call->listed;
    });
}

// Detaches a call from its target and returns its callback. Destroying a callback can run arbitrary code, so
// the caller must keep it until the scheduler's state is consistent again. A callback that is currently
// running is not returned; it is destroyed when it finishes.
Scheduler::Callback detach(Call& call) {
    call.target = nullptr;
    return call.callsInProgress > 0 ? Scheduler::Callback() : std::exchange(call.callback, nullptr);
}

// Keeps a call and its callback alive while it runs, even if the callback cancels it.
class CallInProgress {
public:
    explicit CallInProgress(Call& call) : call_(&call) { call.callsInProgress++; }
    ~CallInProgress() {
        if (--call_->callsInProgress == 0 && !call_->target)
            const Scheduler::Callback done = std::exchange(call_->callback, nullptr);
    }
    CallInProgress(const CallInProgress&) = delete;
    CallInProgress& operator=(const CallInProgress&) = delete;

private:
    RefPtr<Call> call_;
};

}  // namespace

Scheduler::Scheduler() : state_(std::make_unique<State>()) {}

Scheduler::~Scheduler() {
    while (!state_->records.empty())
        unscheduleAllForTarget(state_->records.begin()->second->identity);
}

TimedTarget* Scheduler::State::find(const TimerTarget& target) const {
    if (target.node_)
        return target.node_->timed_;
    const auto found = records.find(target.object_);
    return found == records.end() ? nullptr : found->second;
}

TimedTarget& Scheduler::State::findOrAdd(const TimerTarget& target, bool paused) {
    if (TimedTarget* const record = find(target))
        return *record;
    if (target.node_)
        paused = paused || !target.node_->isAwake();
    auto* const record = new TimedTarget{target, paused, {}, {}};
    if (target.node_) {
        target.node_->timed_ = record;
    } else {
        records.emplace(target.object_, record);
        target.object_->addCleanup(record, [this, target] { removeAll(target); });
    }
    return *record;
}

void Scheduler::State::removeIfIdle(TimedTarget* record) {
    if (!record->timers.empty() || record->frameCall)
        return;
    if (record->identity.node_) {
        record->identity.node_->timed_ = nullptr;
    } else {
        records.erase(record->identity.object_);
        record->identity.object_->removeCleanup(record);
    }
    delete record;
}

Timer* Scheduler::State::findTimer(std::string_view key, const TimerTarget& target) const {
    if (const TimedTarget* const record = find(target)) {
        for (const RefPtr<Timer>& timer : record->timers) {
            if (timer->key == key)
                return timer.get();
        }
    }
    return nullptr;
}

void Scheduler::State::removeTimer(Timer& timer) {
    const RefPtr<Timer> holder(&timer);
    TimedTarget* const record = timer.target;
    const Callback callback = detach(timer);
    record->timers.erase(std::find(record->timers.begin(), record->timers.end(), holder));
    removeIfIdle(record);
}

void Scheduler::State::removeFrameCall(TimedTarget& record) {
    if (!record.frameCall)
        return;
    const Callback callback = detach(*record.frameCall);
    record.frameCall = nullptr;
    removeIfIdle(&record);
}

void Scheduler::State::removeAll(const TimerTarget& target) {
    while (TimedTarget* const record = find(target)) {
        if (record->timers.empty())
            removeFrameCall(*record);
        else
            removeTimer(*record->timers.back());
    }
}

void Scheduler::State::wake(TimedTarget& record) {
    for (const RefPtr<Timer>& timer : record.timers)
        enlist(timers, timer.get());
    if (record.frameCall && !record.frameCall->listed) {
        enlist(frameCalls, record.frameCall.get());
        frameCallsUnsorted = true;
    }
}

void Scheduler::schedule(Callback callback, TimerTarget target, float interval, bool paused,
                         std::string_view key) {
    schedule(std::move(callback), target, interval, repeatForever, 0, paused, key);
}

void Scheduler::schedule(Callback callback, TimerTarget target, float interval, uint32_t repeat, float delay,
                         bool paused, std::string_view key) {
    if (!callback || !target.object_) {
        log("Scheduler: a timer needs a callback and a target");
        return;
    }
    Timer* timer = state_->findTimer(key, target);
    if (!timer) {
        TimedTarget& record = state_->findOrAdd(target, paused);
        const RefPtr<Timer> fresh = adopt(new Timer());
        timer = fresh.get();
        timer->target = &record;
        timer->callback = std::move(callback);
        timer->key = key;
        record.timers.push_back(fresh);
        if (!record.paused)
            enlist(state_->timers, timer);
    }
    timer->armings++;
    timer->firstFrame = state_->firstFrameOfNewCalls();
    timer->interval = interval <= tolerance ? 0 : interval;
    timer->repeat = repeat;
    timer->elapsed = 0;
    // A timer whose delay is NaN never fires.
    timer->due = delay > 0 || std::isnan(delay) ? delay : timer->interval;
}

void Scheduler::unschedule(std::string_view key, TimerTarget target) {
    if (Timer* const timer = state_->findTimer(key, target))
        state_->removeTimer(*timer);
}

void Scheduler::unscheduleAllForTarget(TimerTarget target) {
    state_->removeAll(target);
}

bool Scheduler::isScheduled(std::string_view key, TimerTarget target) const {
    return state_->findTimer(key, target) != nullptr;
}

void Scheduler::scheduleUpdate(Node* target, int priority, bool paused) {
    if (target)
        scheduleUpdate([target](float dt) { target->update(dt); }, target, priority, paused);
}

void Scheduler::scheduleUpdate(Callback callback, TimerTarget target, int priority, bool paused) {
    if (!callback || !target.object_) {
        log("Scheduler: a per-frame call needs a callback and a target");
        return;
    }
    TimedTarget& record = state_->findOrAdd(target, paused);
    if (!record.frameCall) {
        record.frameCall = adopt(new FrameCall());
        record.frameCall->target = &record;
        record.frameCall->callback = std::move(callback);
        record.frameCall->firstFrame = state_->firstFrameOfNewCalls();
        record.frameCall->arrival = ++state_->arrivals;
        if (!record.paused)
            enlist(state_->frameCalls, record.frameCall.get());
    }
    record.frameCall->priority = priority;
    state_->frameCallsUnsorted = true;
}

void Scheduler::unscheduleUpdate(TimerTarget target) {
    if (TimedTarget* const record = state_->find(target))
        state_->removeFrameCall(*record);
}

bool Scheduler::isUpdateScheduled(TimerTarget target) const {
    const TimedTarget* const record = state_->find(target);
    return record && record->frameCall;
}

int Scheduler::countRunningCalls() const {
    const auto isRunning = [](const auto& call) { return call->target && !call->target->paused; };
    return static_cast<int>(std::count_if(state_->timers.begin(), state_->timers.end(), isRunning) +
                            std::count_if(state_->frameCalls.begin(), state_->frameCalls.end(), isRunning));
}

void Scheduler::pauseTarget(TimerTarget target) {
    if (TimedTarget* const record = state_->find(target))
        record->paused = true;
}

void Scheduler::resumeTarget(TimerTarget target) {
    TimedTarget* const record = state_->find(target);
    if (!record || (target.node_ && !target.node_->isAwake()))
        return;
    record->paused = false;
    state_->wake(*record);
}

void Scheduler::performOnMainThread(std::function<void()> closure) {
    const std::lock_guard lock(state_->closuresMutex);
    state_->closures.push_back(std::move(closure));
}

void Scheduler::beginFrame() {
    state_->inFrame = true;
    const std::lock_guard lock(state_->closuresMutex);
    state_->closuresOfFrame.swap(state_->closures);
}

void Scheduler::runPostedClosures() {
    std::vector<std::function<void()>>& closures = state_->closuresOfFrame;
    for (std::function<void()>& closure : closures) {
        closure();
        closure = nullptr;
    }
    closures.clear();
}

void Scheduler::update(float dt) {
    std::vector<RefPtr<FrameCall>>& frameCalls = state_->frameCalls;
    dropIdle(frameCalls);
    if (std::exchange(state_->frameCallsUnsorted, false)) {
        std::sort(frameCalls.begin(), frameCalls.end(),
                  [](const RefPtr<FrameCall>& a, const RefPtr<FrameCall>& b) {
                      return a->priority != b->priority ? a->priority < b->priority : a->arrival < b->arrival;
                  });
    }
    for (size_t i = 0, count = frameCalls.size(); i < count; i++) {
        FrameCall& call = *frameCalls[i];
        if (!call.target || call.target->paused || call.firstFrame > state_->frame)
            continue;
        const RefPtr<RefCounted> target(call.target->identity.counted_);
        const CallInProgress inProgress(call);
        call.callback(dt);
    }

    std::vector<RefPtr<Timer>>& timers = state_->timers;
    dropIdle(timers);
    for (size_t i = 0, count = timers.size(); i < count; i++) {
        Timer& timer = *timers[i];
        if (timer.target && !timer.target->paused && timer.firstFrame <= state_->frame)
            state_->advance(timer, dt);
    }

    state_->frame++;
    state_->inFrame = false;
}

void Scheduler::State::advance(Timer& timer, float dt) {
    timer.elapsed += dt;
    while (timer.elapsed >= timer.due - tolerance) {
        const bool everyFrame = timer.interval == 0;
        timer.elapsed = everyFrame ? 0 : timer.elapsed - timer.due;
        timer.due = timer.interval;

        const uint32_t arming = timer.armings;
        const float argument = everyFrame ? dt : static_cast<float>(timer.interval);
        const bool isLast = timer.repeat == 0;
        if (timer.repeat < repeatForever)
            timer.repeat--;
        run(timer, argument, isLast);
        if (everyFrame || !timer.target || timer.target->paused || timer.armings != arming)
            return;
    }
}

void Scheduler::State::run(Timer& timer, float argument, bool isLast) {
    const RefPtr<RefCounted> target(timer.target->identity.counted_);
    const CallInProgress inProgress(timer);
    // Free the key before the last call, so that the callback can reuse it.
    if (isLast)
        removeTimer(timer);
    timer.callback(argument);
}

}  // namespace engine
