/*
 * Checks the order, the results and the end of a ThreadPool. Higher priorities run first and equal
 * ones as they were submitted, and the destructor returns only after the queue is done.
 */
#include "torvex_sdk/TorvexClass/tools/ThreadPool.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "tests/tools/LogCapture.h"
#include "tests/tools/RefusedThreads.h"

using TorvexSDK::ThreadPool;

namespace {

TEST(ThreadPoolTest, RunsTheMostImportantTaskFirstAndTheOthersBeforeItEnds) {
    std::string order;
    std::promise<void> allAreThere;
    {
        ThreadPool pool(1);
        // Keeps the only thread busy until all three tasks are queued; otherwise "a" could run
        // before "b" is there.
        pool.submit(9, [&] { allAreThere.get_future().wait(); });
        for (const auto& [priority, name] : {std::pair(1, 'a'), {5, 'b'}, {1, 'c'}})
            pool.submit(
                priority, [&order](char next) { order += next; }, name);
        allAreThere.set_value();
    }
    EXPECT_EQ(order, "bac");
}

TEST(ThreadPoolTest, TheFutureHasWhatTheTaskReturnsOrThrows) {
    ThreadPool pool(2);
    const auto fail = [] { throw std::runtime_error("failed"); };
    EXPECT_THROW(pool.submit(0, fail).get(), std::runtime_error);
    // A unique_ptr cannot be copied, so submit has to move its arguments through to the task.
    const auto read = [](std::unique_ptr<int> number) { return *number; };
    EXPECT_EQ(pool.submit(0, read, std::make_unique<int>(7)).get(), 7);
}

TEST(ThreadPoolTest, NobodyWaitsForEverIfTheSystemRefusesThreads) {
    const LogCapture log;
    const RefusedThreads refused;
    ThreadPool pool(2);
    EXPECT_EQ(pool.submit(0, [] { return 7; }).get(), 7);
}

}  // namespace
