#pragma once

#include <functional>

namespace engine {

class Scheduler;

/// Returns the scheduler of the game's timers. Main thread only.
Scheduler& mainScheduler();

/// Runs `closure` on the main thread in a later frame, after those that were posted before it. Any thread may
/// call this, even before the first frame.
void performOnMainThread(std::function<void()> closure);

}  // namespace engine
