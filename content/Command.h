#pragma once

#include <string>
#include <vector>

namespace content {

/// Runs a program and waits until it ends. The first word names the program, which is looked up in PATH if it
/// has no slash, and the others are its arguments. Returns the program's exit code. If it cannot be started,
/// prints the reason to standard error; then, and if a signal ends it, returns -1.
int runCommand(std::vector<std::string> words);

}  // namespace content
