#pragma once

#include <functional>
#include <map>
#include <string>

namespace ad {

/// Functions that wait for the same event, each under a name of its own.
class NamedCallbacks {
public:
    using Callback = std::function<void()>;

    /// Does nothing if there is a function with this name.
    void add(const std::string& name, const Callback& callback) { callbacks_.emplace(name, callback); }
    void remove(const std::string& name) { callbacks_.erase(name); }

    /// Runs all functions in the order of their names. They may add and remove others, which affects only the
    /// next run.
    void run() const {
        const std::map<std::string, Callback> callbacks = callbacks_;
        for (const auto& [name, callback] : callbacks) {
            if (callback)
                callback();
        }
    }

private:
    std::map<std::string, Callback> callbacks_;
};

}  // namespace ad
