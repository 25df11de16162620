#pragma once

#include <string>

/// Runs a shell command and returns what it wrote to standard output and standard error. The test fails
/// unless the command succeeds.
std::string runProgram(const std::string& command);

/// Fills the empty data folder with the progress of a player who has won level 1. For such a player the first
/// screen stays until its play button is tapped.
void prepareReturningPlayer(const std::string& dataFolder);
