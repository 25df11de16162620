#pragma once

#include <functional>
#include <utility>

/// Runs `callback` unless it is empty, and leaves it empty.
inline void runOnce(std::function<void()>& callback) {
    if (const std::function<void()> taken = std::exchange(callback, nullptr))
        taken();
}
