/*
 * Drives a Scheduler through frames of chosen lengths and checks which callbacks run, how often,
 * in what order and with what argument. The fixture is itself a Trackable, so tests can pass
 * `this` as the target and count in `calls`. A timer is identified by its target and key together,
 * and arm() has a default key, so a second arm() meets the first timer. Time moves on through
 * step() alone, which keeps the results independent of the real clock. Later tests cover the
 * lifetimes of targets and callables, cancelling from inside callbacks, per-frame updates and
 * closures posted by other threads.
 */
#include "engine/schedule/Scheduler.h"

#include <gmock/gmock.h>

#include <cmath>
#include <limits>
#include <thread>

#include "engine/scene/Node.h"

namespace engine {
namespace {

using testing::ElementsAre;

class SchedulerTest : public testing::Test, public Trackable {
protected:
    // Closures run before update() within a frame, so a timer armed by a closure already exists
    // when update() is reached. TimersArmedInAFrameWaitForTheNext relies on this order.
    void step(int frames = 1, float dt = 1.0f / 60) {
        for (int i = 0; i < frames; i++) {
            scheduler.beginFrame();
            scheduler.runPostedClosures();
            scheduler.update(dt);
        }
    }

    /// Schedules a timer that counts its calls.
    void arm(float interval, uint32_t repeat, float delay, std::string_view key = "key") {
        scheduler.schedule(
            [this](float dt) {
                calls++;
                argument = dt;
            },
            this, interval, repeat, delay, false, key);
    }

    Scheduler scheduler;
    int calls = 0;
    // Starts at a value that no frame time or interval here has, so an argument that was never
    // passed shows up.
    float argument = -1;
};

TEST_F(SchedulerTest, CallsAtTheRightMoments) {
    constexpr uint32_t forever = Scheduler::repeatForever;
    constexpr float infinity = std::numeric_limits<float>::infinity();
    struct Case {
        const char* name;
        float interval;
        uint32_t repeat;
        float delay;
        // Calls after each of four steps of 0.25 s.
        std::vector<int> calls;
    };
    // Without a delay the first call comes after one interval; with a delay it comes when the
    // delay ends, and the interval counts from there. So 0.25 s after a delay of 0.5 s gives 0, 1,
    // 2, 3 calls. An interval of 0.1 s fits 2.5 times into a step and the rest carries over: 2, 5,
    // 7, 10. A repeat of 2 means three calls in all, even though five intervals of 0.05 s fit into
    // the first step.
    const Case cases[] = {
        {"every frame", 0, forever, 0, {1, 2, 3, 4}},
        {"next frame", 0, 0, 0, {1, 1, 1, 1}},
        {"interval first", 0.5f, forever, 0, {0, 1, 1, 2}},
        {"delay, then interval", 0.25f, forever, 0.5f, {0, 1, 2, 3}},
        {"delay, then every frame", 0, forever, 0.5f, {0, 1, 2, 3}},
        {"one call, given as interval", 0.5f, 0, 0, {0, 1, 1, 1}},
        {"one call, given as delay", 0, 0, 0.5f, {0, 1, 1, 1}},
        {"repeat counts the calls after the first", 0.25f, 2, 0, {1, 2, 3, 3}},
        {"several in a long frame", 0.1f, forever, 0, {2, 5, 7, 10}},
        {"counted calls do not overrun", 0.05f, 2, 0, {3, 3, 3, 3}},
        {"a negative delay is none", 0, 0, -5, {1, 1, 1, 1}},
        {"never", 0, 0, infinity, {0, 0, 0, 0}},
        {"no number", 0, 0, std::nanf(""), {0, 0, 0, 0}},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        calls = 0;
        arm(each.interval, each.repeat, each.delay);
        std::vector<int> seen;
        for (int i = 0; i < 4; i++) {
            step(1, 0.25f);
            seen.push_back(calls);
        }
        EXPECT_EQ(seen, each.calls);
        // The cases share one key, so a timer that is still pending must go before the next case
        // arms its own.
        scheduler.unscheduleAllForTarget(this);
    }
}

TEST_F(SchedulerTest, PassesTheIntervalOrTheFrameTime) {
    // Three intervals fall due within the 0.35 s, yet the callback is told 0.1, the length of its
    // interval.
    arm(0.1f, Scheduler::repeatForever, 0);
    step(1, 0.35f);
    EXPECT_FLOAT_EQ(argument, 0.1f);
    // An interval of 0 has no length to report, so the callback gets the frame time instead.
    arm(0, Scheduler::repeatForever, 0);
    step(1, 0.35f);
    EXPECT_FLOAT_EQ(argument, 0.35f);
}

TEST_F(SchedulerTest, KeepsPaceWithFramesOfTheSameLength) {
    // Ten minutes at 60 frames a second. Rounding errors must not add up until some frame has no
    // call or two.
    arm(1.0f / 60, Scheduler::repeatForever, 0);
    step(36000);
    EXPECT_EQ(calls, 36000);
}

TEST_F(SchedulerTest, ArmingAPendingTimerKeepsItsCallbackAndBeginsAnew) {
    // After 0.9 s of the 1 s delay the timer is armed again with 0.5 s. Had the old time counted
    // on, the step of 0.4 s would fire it; instead it fires once 0.4 + 0.1 s have passed since the
    // second arming.
    arm(0, 0, 1);
    step(1, 0.9f);
    scheduler.schedule([](float) { FAIL() << "the first callback stays"; }, this, 0, 0, 0.5f, false, "key");
    step(1, 0.4f);
    EXPECT_EQ(calls, 0);
    step(1, 0.1f);
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(scheduler.isScheduled("key", this));
}

TEST_F(SchedulerTest, KeyIsFreeInTheLastCall) {
    std::vector<std::string> heard;
    scheduler.schedule(
        [&](float) {
            heard.push_back("first");
            // The timer is taken out before its last call. Otherwise the schedule() below would
            // meet a pending timer, which keeps its old callback, and "second" would never be
            // heard.
            EXPECT_FALSE(scheduler.isScheduled("key", this));
            scheduler.schedule([&](float) { heard.push_back("second"); }, this, 0, 0, 0, false, "key");
        },
        this, 0, 0, 0, false, "key");
    step();
    EXPECT_THAT(heard, ElementsAre("first"));
    step(2);
    EXPECT_THAT(heard, ElementsAre("first", "second"));
}

TEST_F(SchedulerTest, KeysAreBytesAndBelongToOneTarget) {
    const Trackable other;
    // The explicit length keeps the zero byte inside the key. Compared as a C string, this key
    // would equal "a", and the unschedule() below would remove it.
    arm(0, Scheduler::repeatForever, 0, std::string_view("a\0b", 3));
    EXPECT_TRUE(scheduler.isScheduled(std::string_view("a\0b", 3), this));
    EXPECT_FALSE(scheduler.isScheduled("a", this));
    EXPECT_FALSE(scheduler.isScheduled(std::string_view("a\0b", 3), &other));
    scheduler.unschedule("a", this);
    scheduler.unscheduleAllForTarget(&other);
    step();
    EXPECT_EQ(calls, 1);
}

TEST_F(SchedulerTest, CancellingInsideACallbackHoldsAtOnce) {
    // The victim is armed first and makes its ten calls in the long frame before the killer has
    // its turn. The killer's first call then ends both timers, including its own nine calls that
    // are still due.
    arm(0.1f, Scheduler::repeatForever, 0, "victim");
    scheduler.schedule(
        [this, alive = std::make_shared<int>(7)](float) {
            scheduler.unscheduleAllForTarget(this);
            // The callback's captures must stay valid after it cancels itself.
            EXPECT_EQ(*alive, 7);
        },
        this, 0.1f, Scheduler::repeatForever, 0, false, "killer");
    // Longer than ten intervals of both.
    step(1, 1.05f);
    EXPECT_EQ(calls, 10);
    step(1, 1);
    EXPECT_EQ(calls, 10);
}

TEST_F(SchedulerTest, CallableMayCancelOthersWhenItIsDestroyed) {
    struct Chain {
        // Runs when the scheduler drops the callable, so it calls back into the scheduler in the
        // middle of a removal.
        ~Chain() { scheduler->unscheduleAllForTarget(target); }
        Scheduler* scheduler;
        const Trackable* target;
    };
    const Trackable a;
    const Trackable b;
    const auto armChain = [&](const Trackable* target, const Trackable* next) {
        // The shared pointer makes the callable copyable while there is still just one Chain,
        // whose destructor runs once, with the last copy.
        scheduler.schedule([chain = std::shared_ptr<Chain>(new Chain{&scheduler, next})](float) {}, target, 0,
                           false, "key");
    };
    // The two chains form a ring: removing a's timer cancels b's, whose destruction asks for a's
    // again. The nested calls must end, and the scheduler must still manage a frame afterwards.
    armChain(&a, &b);
    armChain(&b, &a);
    scheduler.unscheduleAllForTarget(&a);
    EXPECT_FALSE(scheduler.isScheduled("key", &b));
    step();
}

TEST_F(SchedulerTest, TimersArmedInAFrameWaitForTheNext) {
    // The two timers need different keys, or the second arm() would merely restart the first and
    // the count would end at 1.
    scheduler.performOnMainThread([this] { arm(0, 0, 0, "from a closure"); });
    scheduler.scheduleUpdate(
        [this](float) {
            arm(0, 0, 0, "from an update");
            // Ends the update after one call, so that it does not arm its timer anew in the second
            // frame.
            scheduler.unscheduleUpdate(this);
        },
        this, 0, false);
    step();
    EXPECT_EQ(calls, 0);
    step();
    EXPECT_EQ(calls, 2);
}

TEST_F(SchedulerTest, PausedTargetsLoseNoTime) {
    arm(0, 0, 1);
    step(1, 0.5f);
    scheduler.pauseTarget(this);
    // The 5 s spent paused do not count, but the 0.5 s before them do: 0.5 + 0.4 s is still short
    // of the delay, and the last 0.1 s completes it.
    step(1, 5);
    scheduler.resumeTarget(this);
    step(1, 0.4f);
    EXPECT_EQ(calls, 0);
    step(1, 0.1f);
    EXPECT_EQ(calls, 1);
}

TEST_F(SchedulerTest, CountedTargetsLiveUntilTheirCallbackReturns) {
    struct Counted : RefCounted {
        explicit Counted(int* released) : released(released) {}
        ~Counted() override { ++*released; }
        int* released;
    };
    int released = 0;
    auto* const target = new Counted(&released);
    scheduler.schedule(
        [&, target](float) {
            // Gives up the test's own reference. The scheduler must hold another one while the
            // callback runs, and let go of it by the end of the frame.
            target->release();
            EXPECT_EQ(released, 0);
        },
        target, 0, 0, 0, false, "key");
    step();
    EXPECT_EQ(released, 1);
}

TEST_F(SchedulerTest, TimersEndWithTheirTarget) {
    const auto captured = std::make_shared<int>();
    // TimerTarget accepts both kinds of target, a counted object and a plain Trackable.
    const auto armAll = [&](TimerTarget target, bool paused) {
        scheduler.schedule([this, captured](float) { calls++; }, target, 0, paused, "key");
        scheduler.scheduleUpdate([this, captured](float) { calls++; }, target, 0, paused);
    };
    for (const bool paused : {false, true}) {
        const RefPtr<RefCounted> counted = adopt(new RefCounted());
        const Trackable plain;
        armAll(counted.get(), paused);
        armAll(&plain, paused);
    }
    // Each callable holds a copy of `captured`. A count of 1 proves that all of them were
    // destroyed along with their targets, without waiting for another frame.
    EXPECT_EQ(captured.use_count(), 1);
    step();
    EXPECT_EQ(calls, 0);
}

TEST_F(SchedulerTest, PlainTargetMayDeleteItselfInItsCallback) {
    auto target = std::make_unique<Trackable>();
    const auto deleteTarget = [&](float) {
        calls++;
        target.reset();
    };
    scheduler.schedule(deleteTarget, target.get(), 0.1f, false, "first");
    scheduler.schedule(deleteTarget, target.get(), 0.1f, false, "second");
    // Each frame spans ten intervals of both timers, but the first call deletes the target, which
    // ends the remaining calls of "first" and all those of "second".
    step(2, 1);
    EXPECT_EQ(calls, 1);
}

TEST_F(SchedulerTest, MemberFunctionIsItsOwnKey) {
    struct Plain : Trackable {
        void tick(float) { ticks++; }
        void tock(float) { tocks++; }
        int ticks = 0;
        int tocks = 0;
    } plain;
    // No key is given: two member functions of one target make two timers, which run and end
    // independently.
    scheduler.schedule(&Plain::tick, &plain, 0, Scheduler::repeatForever, 0);
    scheduler.schedule(&Plain::tock, &plain, 0, 0, 0);
    step(2);
    EXPECT_EQ(plain.ticks, 2);
    EXPECT_EQ(plain.tocks, 1);
    scheduler.unschedule(&Plain::tick, &plain);
    EXPECT_FALSE(scheduler.isScheduled(&Plain::tick, &plain));
    scheduler.schedule(&Plain::tock, &plain, 0, 0, 0);
    step();
    EXPECT_EQ(plain.tocks, 2);
}

TEST_F(SchedulerTest, UpdatesGoByPriorityAndOncePerTarget) {
    std::vector<char> order;
    const Trackable a, b, c;
    const auto write = [&](char name) { return [&order, name](float) { order.push_back(name); }; };
    // Lower priorities go first, and equal ones in the order of scheduling, hence b, a, c.
    // Scheduling b again does not give it a second call.
    scheduler.scheduleUpdate(write('a'), &a, 1, false);
    scheduler.scheduleUpdate(write('b'), &b, 0, false);
    scheduler.scheduleUpdate(write('c'), &c, 1, false);
    scheduler.scheduleUpdate(write('b'), &b, 0, false);
    step();
    EXPECT_THAT(order, ElementsAre('b', 'a', 'c'));

    order.clear();
    // Scheduling with another priority moves the update: a now has 2 and follows c, which has 1.
    scheduler.scheduleUpdate(write('a'), &a, 2, false);
    scheduler.unscheduleUpdate(&b);
    step();
    EXPECT_THAT(order, ElementsAre('c', 'a'));
}

TEST_F(SchedulerTest, ClosuresRunOnceInOrderAndTheirOwnWaitForTheNextFrame) {
    std::vector<int> order;
    scheduler.performOnMainThread([&] {
        order.push_back(1);
        scheduler.performOnMainThread([&] { order.push_back(3); });
    });
    scheduler.performOnMainThread([&] { order.push_back(2); });
    EXPECT_TRUE(order.empty());
    step();
    EXPECT_THAT(order, ElementsAre(1, 2));
    // Two more frames show both that the nested closure arrives and that none of the closures runs
    // again.
    step(2);
    EXPECT_THAT(order, ElementsAre(1, 2, 3));
}

TEST_F(SchedulerTest, ClosuresComeFromAnyThread) {
    constexpr int each = 1000;
    std::vector<int> seen[2];
    std::thread threads[2];
    for (int t = 0; t < 2; t++) {
        threads[t] = std::thread([&, t] {
            for (int i = 0; i < each; i++)
                scheduler.performOnMainThread([&, t, i] { seen[t].push_back(i); });
        });
    }
    while (seen[0].size() + seen[1].size() < 2 * each)
        step();
    for (std::thread& thread : threads)
        thread.join();
    EXPECT_TRUE(std::is_sorted(seen[0].begin(), seen[0].end()));
    EXPECT_TRUE(std::is_sorted(seen[1].begin(), seen[1].end()));
}

}  // namespace
}  // namespace engine
