// The program behind "./run --services" and "./run --failing-services": runs a command with the option
// "--assets" added, whose value is the sample content with settings that make the game use the servers of
// this program.

#include <fmt/format.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <random>
#include <string>
#include <string_view>

#include "content/Command.h"
#include "services/Services.h"
#include "tests/tools/TemporaryFolder.h"

namespace {

/// Prints a request on one line. A terminal shows only its beginning; a file or another program gets all of
/// it.
void print(const Services::Request& request) {
    constexpr size_t shownContent = 160;
    static const bool isTerminal = isatty(STDOUT_FILENO) != 0;
    std::string_view content = request.content;
    if (isTerminal)
        content = content.substr(0, shownContent);
    const std::string line = fmt::format("  {:<34} {}\n", request.subject, content);
    std::fwrite(line.data(), 1, line.size(), stdout);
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
