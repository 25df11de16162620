#pragma once

#include <functional>
#include <memory>

namespace engine {

/// A thread that runs tasks one at a time, in the order they were queued. It starts with the first task, or
/// as soon after that as the system allows.
class WorkerThread {
public:
    WorkerThread();
    /// Waits for the running task to finish and discards the queued ones.
    ~WorkerThread();
    WorkerThread(const WorkerThread&) = delete;
    WorkerThread& operator=(const WorkerThread&) = delete;

    /// Queues `task`. Any thread may call this.
    void run(std::function<void()> task);

private:
    struct Queue;

    /// Shared with the thread, which may start late and end after this object.
    const std::shared_ptr<Queue> queue_;
};

}  // namespace engine
