// The program behind "./run --services" and "./run --failing-services": runs a command with the option
// "--assets" added, whose value is the sample content with settings that make the game use the servers of
// this program.

#include <csignal>
#include <cstdio>
#include <random>

#include "content/Command.h"
#include "services/Services.h"
#include "tests/tools/TemporaryFolder.h"

namespace {

void print(const Services::Request& request) {
    constexpr int longestContent = 160;
    std::printf("  %-34s %.*s\n", request.subject.c_str(), longestContent, request.content.c_str());
    std::fflush(stdout);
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
    // Control-C ends the game, and then this program cleans up. The game would inherit SIG_IGN.
    std::signal(SIGINT, [](int) {});
    return content::runCommand(std::move(command));
}
