#include "host/TrialProgress.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>

namespace fs = std::filesystem;

namespace {

/// Exit handlers run in reverse order, so this deletes the folder after the library has closed its files.
struct Folder {
    ~Folder() {
        std::error_code ignored;
        if (!path.empty())
            fs::remove_all(path, ignored);
    }
    std::string path;
} folder;

bool prepareProgress(int level, int levelSet) {
    std::string words[] = {BRISVALE_PREPARE_PROGRESS, folder.path, std::to_string(level),
                           std::to_string(levelSet)};
    char* const arguments[] = {words[0].data(), words[1].data(), words[2].data(), words[3].data(), nullptr};
    pid_t process = 0;
    if (const int error = ::posix_spawn(&process, arguments[0], nullptr, nullptr, arguments, environ)) {
        std::fprintf(stderr, "%s: %s\n", arguments[0], std::strerror(error));
        return false;
    }
    int status = 0;
    return ::waitpid(process, &status, 0) == process && status == 0;
}

}  // namespace

std::optional<std::string> createTrialProgress(int level, int levelSet) {
    std::error_code ignored;
    std::string path = fs::temp_directory_path(ignored) / "brisvale-trial-XXXXXX";
    if (!::mkdtemp(path.data())) {
        std::perror(path.c_str());
        return std::nullopt;
    }
    folder.path = fs::absolute(path);
    return prepareProgress(level, levelSet) ? std::optional(folder.path) : std::nullopt;
}
