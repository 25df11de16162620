#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>

namespace engine {

/// A thread that runs tasks one after another, in the order in which they came. It starts with the first one.
class WorkerThread {
public:
    /// Waits for the task that is running; the rest is dropped.
    ~WorkerThread();

    /// Any thread may call this.
    void run(std::function<void()> task);

private:
    void work();

    std::mutex mutex_;
    std::condition_variable wake_;
    std::deque<std::function<void()>> tasks_;
    bool stopping_ = false;
    std::thread thread_;
};

}  // namespace engine
