#pragma once

#include <deque>
#include <functional>

#include "engine/base/Trackable.h"

namespace ad {

/// Spreads the start of many loads over time, which keeps the game smooth. Main thread only.
class PreloadLimiter : public engine::Trackable {
public:
    static PreloadLimiter* getInstance();

    /// Queues `task`. One task runs every 0.6 seconds, in the order in which they were added.
    void addTask(std::function<void()> task);

private:
    PreloadLimiter() = default;

    void processTask(float);

    std::deque<std::function<void()>> tasks_;
};

}  // namespace ad
