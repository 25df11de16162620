#pragma once

#include <functional>
#include <span>
#include <vector>

#include "bot/Task.h"

namespace bot {

/// Runs in a process of its own. It does the tasks in turn and sets the state of each, until one fails.
using Work = std::function<void(std::span<Task>)>;
/// Is given the tasks that one process has dealt with. Only the last of them can have failed. It returns
/// false to drop all tasks that have not been begun.
using Listener = std::function<bool(std::span<const Task>)>;

/// Does the batches in up to `processes` processes at a time, and returns when they have been reported
/// to the listener. If a process ends in any way but by returning from `work`, the task that it was busy with
/// has failed. The tasks behind one that has failed go to a new process.
///
/// The caller must not have started any thread.
void runBatches(const std::vector<Batch>& batches, int processes, const Work& work, const Listener& listener);

}  // namespace bot
