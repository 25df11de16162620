#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>

namespace engine {

/// The threads that wait for servers. There are as many as there are tasks at the same time, up to a limit;
/// further tasks wait. Any thread may use it.
class TransferThreads {
public:
    /// Returns the only instance, which is created on first use and never destroyed.
    static TransferThreads* getInstance();

    void run(std::function<void()> task);

private:
    static constexpr int maxThreads = 16;

    TransferThreads() = default;
    void work();

    std::mutex mutex_;
    std::condition_variable wake_;
    std::deque<std::function<void()>> tasks_;
    int threads_ = 0;  ///< those that the system has yet to allow included
    int idle_ = 0;
};

}  // namespace engine
