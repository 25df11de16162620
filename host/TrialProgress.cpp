/*
 * Makes a uniquely named folder, has a separate program fill it with progress, and leaves its
 * removal to a static object's destructor.
 */
#include "host/TrialProgress.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "content/Command.h"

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
    return content::runCommand({BRISVALE_PREPARE_PROGRESS, folder.path, std::to_string(level),
                                std::to_string(levelSet)}) == 0;
}

}  // namespace

std::optional<std::string> createTrialProgress(int level, int levelSet) {
    std::error_code ignored;
    std::string path = fs::temp_directory_path(ignored) / "brisvale-trial-XXXXXX";
    // mkdtemp replaces the X's in place, so path then holds the real name.
    if (!::mkdtemp(path.data())) {
        std::perror(path.c_str());
        return std::nullopt;
    }
    // Stored before the preparation, so that the folder is removed even if that fails. An absolute
    // path does not depend on the working directory.
    folder.path = fs::absolute(path);
    return prepareProgress(level, levelSet) ? std::optional(folder.path) : std::nullopt;
}
