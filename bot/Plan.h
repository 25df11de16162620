#pragma once

#include <span>
#include <string>
#include <vector>

#include "bot/Options.h"
#include "bot/Task.h"
#include "content/levels/LevelBook.h"

namespace bot {

/// Returns the batches that the options ask for. They do not depend on the machine.
std::vector<Batch> planBatches(const Options& options, const content::LevelBook& book);

/// Returns the command that plays exactly these tasks, which one process has played, in one process again.
std::string formatCommand(const Options& options, std::span<const Task> tasks);

/// Returns the slot of the task's level.
content::LevelSlot findSlot(const Task& task, const content::LevelBook& book);

}  // namespace bot
