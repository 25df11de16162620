#pragma once

#include <optional>
#include <string>

/// Creates a temporary data folder for a player who has won every level before `level` in the given level
/// set, and returns its path. The folder is deleted when the process exits. Prints the reason to standard
/// error and returns nullopt if that fails. Call it once, before the game's library is loaded.
std::optional<std::string> createTrialProgress(int level, int levelSet);
