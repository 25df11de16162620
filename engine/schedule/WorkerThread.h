#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>

namespace engine {

/// A thread that runs tasks one at a time, in the order they were queued. It starts with the first task.
class WorkerThread {
public:
    /// Waits for the running task to finish and discards the queued ones.
    ~WorkerThread();

    /// Queues `task`. Any thread may call this.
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
