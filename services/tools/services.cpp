// The program behind "./run --services" and "./run --failing-services": runs a command with the option
// "--assets" added, whose value is the sample content with settings that make the game use the servers of
// this program.

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <cstring>
#include <random>

#include "services/Services.h"
#include "tests/tools/TemporaryFolder.h"

namespace {

void print(const Services::Request& request) {
    constexpr int longestContent = 160;
    std::printf("  %-34s %.*s\n", request.subject.c_str(), longestContent, request.content.c_str());
    std::fflush(stdout);
}

/// Returns the command's exit code.
int run(std::vector<std::string> command) {
    std::vector<char*> arguments;
    for (std::string& argument : command)
        arguments.push_back(argument.data());
    arguments.push_back(nullptr);
    pid_t process = 0;
    if (const int error =
            ::posix_spawnp(&process, arguments[0], nullptr, nullptr, arguments.data(), environ)) {
        std::fprintf(stderr, "%s: %s\n", arguments[0], std::strerror(error));
        return 1;
    }
    // Control-C ends the game, and then this program cleans up.
    std::signal(SIGINT, SIG_IGN);
    int status = 0;
    ::waitpid(process, &status, 0);
    return WIFEXITED(status) ? WEXITSTATUS(status) : 1;
}

}  // namespace

int main(int count, char** arguments) {
    const std::string option = count > 1 ? arguments[1] : "";
    const bool fails = option == "--failing-services";
    if (count < 3 || (option != "--services" && !fails)) {
        std::fputs("usage: brisvale-services --services|--failing-services COMMAND [ARGUMENT...]\n", stderr);
        return 2;
    }
    Services services;
    services.listen(print);
    if (fails)
        services.failAtRandom(std::random_device()());
    const TemporaryFolder package;
    services.makePackage(BRISVALE_CONTENT_FOLDER, package.path());

    std::vector<std::string> command(arguments + 2, arguments + count);
    command.insert(command.end(), {"--assets", package.path()});
    return run(std::move(command));
}
