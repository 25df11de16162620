/*
 * Checks that the tasks of one queue run in order off the main thread while their end callbacks
 * follow in the same order on it, that a blocked queue holds up no other, and that captured
 * objects are destroyed on the main thread. The tests step the stage until the awaited callbacks
 * have arrived.
 */
#include "engine/schedule/TaskPool.h"

#include <future>
#include <thread>

#include "tests/engine/EngineTest.h"

namespace engine {
namespace {

using Queue = TaskPool::Queue;

class TaskPoolTest : public EngineTest {
protected:
    TaskPool& pool = *TaskPool::getInstance();
    const std::thread::id mainThread = std::this_thread::get_id();
};

TEST_F(TaskPoolTest, TasksOfAQueueRunAndEndInOrder) {
    constexpr int count = 100;
    // The worker fills the first list without a lock. That works because tasks of one queue follow
    // one another and the list is read only after the last end callback.
    std::vector<int> ran, ended;
    for (int i = 0; i < count; ++i) {
        pool.enqueue(
            Queue::Other,
            [&, i] {
                EXPECT_NE(std::this_thread::get_id(), mainThread);
                ran.push_back(i);
            },
            [&, i] {
                EXPECT_EQ(std::this_thread::get_id(), mainThread);
                ended.push_back(i);
            });
    }
    ASSERT_TRUE(stage.stepUntil([&] { return ended.size() == count; }));
    EXPECT_EQ(ran, ended);
    EXPECT_TRUE(std::is_sorted(ended.begin(), ended.end()));
}

TEST_F(TaskPoolTest, ABusyQueueHoldsUpNoOther) {
    std::promise<void> release;
    bool isDiskDone = false, isNetworkDone = false;
    pool.enqueue(
        Queue::Disk, [&] { release.get_future().wait(); }, [&] { isDiskDone = true; });
    pool.enqueue(
        Queue::Network, [] {}, [&] { isNetworkDone = true; });
    // A failed EXPECT goes on, so set_value is still reached and the disk task, which refers to
    // these locals, can finish.
    EXPECT_TRUE(stage.stepUntil([&] { return isNetworkDone; }));
    EXPECT_FALSE(isDiskDone);
    release.set_value();
    EXPECT_TRUE(stage.stepUntil([&] { return isDiskDone; }));
}

// Reference counts belong to the main thread, so the last reference must not go on the worker.
TEST_F(TaskPoolTest, WhatTheyCaptureEndsOnTheMainThread) {
    std::thread::id destroyedOn;
    auto shared = std::shared_ptr<int>(new int, [&](const int* number) {
        destroyedOn = std::this_thread::get_id();
        delete number;
    });
    const std::weak_ptr<int> watch = shared;
    pool.enqueue(
        Queue::Other, [shared] {}, [shared] {});
    // Now only the two closures hold the number, and the weak pointer shows when both are gone.
    shared = nullptr;
    ASSERT_TRUE(stage.stepUntil([&] { return watch.expired(); }));
    EXPECT_EQ(destroyedOn, mainThread);
}

}  // namespace
}  // namespace engine
