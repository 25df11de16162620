#pragma once

#include <string>

/// The virtual machine that stands for the phone's Java side. There is one a process, and it lives until the
/// process ends.
class JavaMachine {
public:
    /// Starts the machine with the host's own Java classes and has it load the product's library, as an app
    /// would. `checked` turns the machine's checks of native calls on. False, with a log line, when there is
    /// no machine: then every call of the Java side answers its default.
    static bool start(const std::string& classPath, const std::string& libraryPath, bool checked = false);
};
