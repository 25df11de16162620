#pragma once

#include <string>

/// Runs a shell command and returns what it wrote to standard output and standard error. The test fails
/// unless the command succeeds.
std::string runProgram(const std::string& command);
