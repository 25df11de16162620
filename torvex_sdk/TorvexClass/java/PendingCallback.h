#pragma once

#include <functional>
#include <mutex>

/// Holds the callback of a request until its answer arrives. Any thread may use it.
template <typename Answer>
class PendingCallback {
public:
    using Callback = std::function<void(const Answer&)>;

    /// Replaces the callback. An empty one leaves nobody waiting for the answer.
    void set(Callback callback) {
        // The earlier callback is destroyed after the lock, since what it owns may then make a request.
        const std::lock_guard lock(mutex_);
        callback_.swap(callback);
    }

    /// Runs the callback once, on the calling thread. Does nothing if none is waiting. The callback may
    /// already make the next request.
    void deliver(const Answer& answer) {
        Callback callback;
        {
            const std::lock_guard lock(mutex_);
            callback.swap(callback_);
        }
        if (callback)
            callback(answer);
    }

private:
    std::mutex mutex_;
    Callback callback_;
};
