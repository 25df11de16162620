#pragma once

#include <functional>
#include <mutex>
#include <utility>
#include <vector>

namespace engine {

/// Callbacks that are notified of an event, each with its own copy of the payload, if there is one. Any
/// thread may append a callback or raise the event. A callback stays until the list is destroyed.
template <typename... Payload>
class ObserverList {
public:
    using Callback = std::function<void(Payload...)>;

    /// Adds a callback behind the others. One that is added while the event is being raised first hears of
    /// the next event.
    void append(Callback callback) {
        const std::lock_guard lock(mutex_);
        callbacks_.push_back(std::move(callback));
    }

    /// Calls every callback on the calling thread, in the order in which they were added.
    void notify(const Payload&... payload) const {
        std::vector<Callback> callbacks;
        {
            const std::lock_guard lock(mutex_);
            callbacks = callbacks_;
        }
        for (const Callback& callback : callbacks)
            callback(payload...);
    }

private:
    mutable std::mutex mutex_;
    std::vector<Callback> callbacks_;
};

}  // namespace engine
