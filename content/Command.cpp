/*
 * Starts a program directly, without a shell, so spaces and quotes in the words reach it
 * unchanged.
 */
#include "content/Command.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstring>

namespace content {

int runCommand(std::vector<std::string> words) {
    std::vector<char*> arguments;
    // These pointers lead into the strings of `words`, which must stay as they are until the
    // program has been started.
    for (std::string& word : words)
        arguments.push_back(word.data());
    // posix_spawnp() finds the end of the arguments by this null pointer.
    arguments.push_back(nullptr);
    pid_t process = 0;
    if (const int error =
            ::posix_spawnp(&process, arguments[0], nullptr, nullptr, arguments.data(), environ)) {
        std::fprintf(stderr, "%s: %s\n", arguments[0], std::strerror(error));
        return -1;
    }
    int status = 0;
    return ::waitpid(process, &status, 0) == process && WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

}  // namespace content
