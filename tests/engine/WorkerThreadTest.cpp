/*
 * Checks when a worker runs its tasks: they queue while no thread can be started, and those still
 * waiting are dropped with the worker. Counters and reference counts show what ran and what was
 * released.
 */
#include "engine/schedule/WorkerThread.h"

#include <atomic>
#include <chrono>
#include <future>
#include <memory>
#include <thread>

#include "tests/engine/EngineTest.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/RefusedThreads.h"

namespace engine {
namespace {

class WorkerThreadTest : public EngineTest {};

TEST_F(WorkerThreadTest, TasksWaitWhileTheSystemRefusesThreads) {
    LogCapture log;
    WorkerThread worker;
    std::atomic<int> ran = 0;
    {
        const RefusedThreads refused;
        worker.run([&] { ran++; });
        worker.run([&] { ran++; });
        stage.step(10);
        EXPECT_EQ(ran, 0);
        // Two tasks and ten frames without a thread give one line in the log, not one per attempt.
        EXPECT_EQ(log.lines().size(), 1u);
        log.take();
    }
    EXPECT_TRUE(stage.stepUntil([&] { return ran == 2; }));
}

TEST_F(WorkerThreadTest, ItEndsWithItsRunningTaskAndDropsTheOthers) {
    const auto waiting = std::make_shared<int>();
    std::promise<void> begun;
    bool isFinished = false;
    {
        WorkerThread worker;
        worker.run([&] {
            begun.set_value();
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
            isFinished = true;
        });
        worker.run([waiting] { FAIL(); });
        // Without this wait the worker could end before its first task begins, and isFinished
        // would stay false.
        begun.get_future().wait();
    }
    EXPECT_TRUE(isFinished);
    EXPECT_EQ(waiting.use_count(), 1);

    const RefusedThreads refused;
    // The temporary worker ends with this statement, so the next line already expects its task to
    // be released.
    WorkerThread().run([waiting] { FAIL(); });
    EXPECT_EQ(waiting.use_count(), 1);
    stage.step(2);
}

}  // namespace
}  // namespace engine
