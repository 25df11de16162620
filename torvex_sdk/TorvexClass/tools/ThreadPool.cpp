#include "torvex_sdk/TorvexClass/tools/ThreadPool.h"

#include <system_error>

#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace TorvexSDK {

ThreadPool::ThreadPool(size_t count) {
    try {
        for (size_t i = 0; i < count; i++)
            workers_.emplace_back([this] { workerThreadFunc(); });
    } catch (const std::system_error& error) {
        torvex::sdkLog().error("The system grants only {} of {} threads: {}", workers_.size(), count,
                               error.what());
    }
}

ThreadPool::~ThreadPool() {
    {
        const std::lock_guard lock(mutex_);
        stopping_ = true;
    }
    wake_.notify_all();
    for (std::thread& worker : workers_)
        worker.join();
}

void ThreadPool::add(int priority, std::function<void()> task) {
    // Whoever waits for the future would wait for ever.
    if (workers_.empty()) {
        task();
        return;
    }
    {
        const std::lock_guard lock(mutex_);
        tasks_.emplace(priority, std::move(task));
    }
    wake_.notify_one();
}

void ThreadPool::workerThreadFunc() {
    std::unique_lock lock(mutex_);
    while (true) {
        wake_.wait(lock, [this] { return stopping_ || !tasks_.empty(); });
        if (tasks_.empty())
            return;
        {
            const auto next = tasks_.extract(tasks_.begin());
            lock.unlock();
            next.mapped()();
            // Here the task is destroyed, outside the lock, because what it captured may submit another one.
        }
        lock.lock();
    }
}

}  // namespace TorvexSDK
