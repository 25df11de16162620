#include "host/OtherThreads.h"

#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <string>
#include <thread>

using namespace std::chrono_literals;

namespace {

bool isAnotherThreadBusy() {
    const std::string self = std::to_string(::gettid());
    std::error_code ignored;
    for (const auto& thread : std::filesystem::directory_iterator("/proc/self/task", ignored)) {
        std::string line;
        std::getline(std::ifstream(thread.path() / "stat"), line);
        // The state follows the name, which is in parentheses: R is running, and D waiting for the disk.
        const size_t state = line.rfind(") ");
        if (thread.path().filename() != self && state != std::string::npos &&
            (line[state + 2] == 'R' || line[state + 2] == 'D'))
            return true;
    }
    return false;
}

}  // namespace

void waitForOtherThreads() {
    const auto deadline = std::chrono::steady_clock::now() + 10s;
    // One look is not enough: a thread may wake another one that has already been looked at.
    for (int quietLooks = 0; quietLooks < 2 && std::chrono::steady_clock::now() < deadline;) {
        quietLooks = isAnotherThreadBusy() ? 0 : quietLooks + 1;
        if (quietLooks == 0)
            std::this_thread::sleep_for(200us);
    }
}
