#pragma once

#include <array>
#include <functional>

#include "engine/schedule/WorkerThread.h"

namespace engine {

/// Runs tasks in the background, and reports to the main thread when they are done. Each queue has one
/// thread, which runs the tasks of the queue one at a time and in order. Any thread may queue a task.
class TaskPool {
public:
    enum class Queue { Disk, Network, Other };

    /// Returns the pool, which is created on first use and never destroyed.
    static TaskPool* getInstance();

    /// Queues `task`. After it has run, `done`, which may be empty, runs on the main thread in a later frame,
    /// in the order of the queue. What the two captured is destroyed after that, also on the main thread.
    void enqueue(Queue queue, std::function<void()> task, std::function<void()> done = {});

private:
    TaskPool() = default;

    std::array<WorkerThread, 3> workers_;
};

}  // namespace engine
