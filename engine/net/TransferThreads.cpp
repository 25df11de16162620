#include "engine/net/TransferThreads.h"

#include <utility>

#include "engine/schedule/StartThread.h"

namespace engine {

TransferThreads* TransferThreads::getInstance() {
    static TransferThreads* const threads = new TransferThreads;
    return threads;
}

void TransferThreads::run(std::function<void()> task) {
    const std::lock_guard lock(mutex_);
    tasks_.push_back(std::move(task));
    // A woken thread counts as idle until it has the lock again, so the queue's length is
    // compared: with one idle thread and two tasks, 2 > 1 starts another.
    if (tasks_.size() > static_cast<size_t>(idle_) && threads_ < maxThreads) {
        threads_++;
        startThread([this] { work(); });
    }
    wake_.notify_one();
}

void TransferThreads::work() {
    std::unique_lock lock(mutex_);
    while (true) {
        idle_++;
        wake_.wait(lock, [this] { return !tasks_.empty(); });
        idle_--;
        const std::function<void()> task = std::move(tasks_.front());
        tasks_.pop_front();
        // Without the lock, other threads can queue and take tasks while this one runs.
        lock.unlock();
        task();
        lock.lock();
    }
}

}  // namespace engine
