/*
 * Runs queued tasks on one thread that is started by the first call of run(). The queue, its flags
 * and the thread's loop live in a shared object, so a thread that starts after the WorkerThread is
 * gone still finds `isStopping` set and ends. One condition variable reports new tasks, finished
 * tasks and the stop.
 */
#include "engine/schedule/WorkerThread.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <utility>

#include "engine/schedule/StartThread.h"

namespace engine {

struct WorkerThread::Queue {
    std::mutex mutex;
    std::condition_variable changed;
    std::deque<std::function<void()>> tasks;
    bool hasThread = false;
    bool isRunningTask = false;
    bool isStopping = false;

    /// The body of the thread.
    void work() {
        std::unique_lock lock(mutex);
        while (true) {
            changed.wait(lock, [this] { return isStopping || !tasks.empty(); });
            if (isStopping)
                return;
            std::function<void()> task = std::move(tasks.front());
            tasks.pop_front();
            isRunningTask = true;
            lock.unlock();
            task();
            // Destroyed outside the lock, because what the task captured may queue another task.
            task = nullptr;
            lock.lock();
            isRunningTask = false;
            changed.notify_all();
        }
    }
};

WorkerThread::WorkerThread() : queue_(std::make_shared<Queue>()) {}

WorkerThread::~WorkerThread() {
    // Destroyed outside the lock, too.
    std::deque<std::function<void()>> discarded;
    // Declared after `discarded`, so the lock is released before the tasks are destroyed.
    std::unique_lock lock(queue_->mutex);
    queue_->isStopping = true;
    queue_->changed.notify_all();
    // The wait gives up the mutex, which the worker needs to report the end of its task. A task
    // must not destroy its own WorkerThread, as it would wait for itself.
    queue_->changed.wait(lock, [this] { return !queue_->isRunningTask; });
    discarded.swap(queue_->tasks);
}

void WorkerThread::run(std::function<void()> task) {
    {
        const std::lock_guard lock(queue_->mutex);
        queue_->tasks.push_back(std::move(task));
        queue_->changed.notify_all();
        // Stays true while a refused start is being retried, so later tasks only join the queue.
        if (std::exchange(queue_->hasThread, true))
            return;
    }
    startThread([queue = queue_] { queue->work(); });
}

}  // namespace engine
