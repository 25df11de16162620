#pragma once

#include <condition_variable>
#include <cstddef>
#include <functional>
#include <future>
#include <map>
#include <memory>
#include <mutex>
#include <thread>
#include <type_traits>
#include <utility>
#include <vector>

namespace TorvexSDK {

/// Runs tasks on a number of threads, the most important ones first.
class ThreadPool {
public:
    /// Starts `count` threads, or as many of them as the system allows. Without any, submit() runs the tasks
    /// itself.
    explicit ThreadPool(size_t count);
    /// Returns when all tasks have run, the waiting ones too. No task may be submitted any more.
    ~ThreadPool();

    ThreadPool(const ThreadPool&) = delete;
    ThreadPool& operator=(const ThreadPool&) = delete;

    /// Calls `function` with the arguments, which are copied or moved, as soon as a thread is free and no
    /// task with a higher priority waits. Those with the same priority begin in the order in which they came.
    /// The future receives the result, or what the function throws. Any thread may call this.
    template <typename Function, typename... Arguments>
    auto submit(int priority, Function&& function, Arguments&&... arguments) {
        using Result = std::invoke_result_t<std::decay_t<Function>, std::decay_t<Arguments>...>;
        // Shared because a std::function can only hold what can be copied.
        const auto task = std::make_shared<std::packaged_task<Result()>>(
            [function = std::forward<Function>(function),
             ... arguments = std::forward<Arguments>(arguments)]() mutable -> Result {
                return std::invoke(std::move(function), std::move(arguments)...);
            });
        std::future<Result> future = task->get_future();
        add(priority, [task] { (*task)(); });
        return future;
    }

private:
    void add(int priority, std::function<void()> task);
    void workerThreadFunc();

    std::mutex mutex_;  ///< guards tasks_ and stopping_
    std::condition_variable wake_;
    std::multimap<int, std::function<void()>, std::greater<>> tasks_;  ///< those that wait, by priority
    bool stopping_ = false;
    std::vector<std::thread> workers_;
};

}  // namespace TorvexSDK
