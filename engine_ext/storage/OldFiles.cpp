#include "engine_ext/storage/OldFiles.h"

#include <algorithm>
#include <array>
#include <string_view>

#include "engine/base/Log.h"

namespace fs = std::filesystem;

namespace {

/// Path fragments that identify files to leave in the old folder: the root of the storage spaces, the files
/// of third-party libraries, and what the app's Java side keeps for the SDK.
constexpr std::array<std::string_view, 13> foreignNames = {
    "_game_data",
    ".com.google.firebase.crashlytics.files.v2",
    "firebase_activate.json",
    "UnityAdsStorage-private-data",
    "sp_global_file",
    "sp_global_privacy",
    "ttopenadsdk",
    "ia-global.config",
    "tt_sdk_event_",
    "UnityAdsStorage-public-data",
    "tt_ads_",
    "TTCache",
    "platform.properties",
};

bool isForeign(std::string_view path) {
    return std::any_of(foreignNames.begin(), foreignNames.end(),
                       [path](std::string_view name) { return path.find(name) != path.npos; });
}

}  // namespace

std::vector<std::string> listOldFiles(const std::string& folder) {
    std::vector<std::string> names;
    for (auto entry = fs::recursive_directory_iterator(folder); entry != fs::end(entry); ++entry) {
        const std::string name = entry->path().string().substr(folder.size());
        if (isForeign(name))
            entry.disable_recursion_pending();
        else if (entry->is_regular_file())
            names.push_back(name);
    }
    return names;
}

FileMoves::~FileMoves() {
    for (auto move = moves_.rbegin(); move != moves_.rend(); ++move) {
        std::error_code error;
        fs::rename(move->second, move->first, error);
        if (error)
            engine::log("storage: \"%s\" could not be moved back", move->second.c_str());
    }
}

void FileMoves::move(const fs::path& from, const fs::path& to) {
    fs::create_directories(to.parent_path());
    if (fs::is_regular_file(to)) {
        const fs::path aside = to.string() + ".replaced";
        rename(to, aside);
        replaced_.push_back(aside);
    }
    rename(from, to);
}

void FileMoves::keep() {
    moves_.clear();
    for (const fs::path& file : replaced_) {
        std::error_code error;
        fs::remove(file, error);
    }
}

void FileMoves::rename(const fs::path& from, const fs::path& to) {
    fs::rename(from, to);
    moves_.emplace_back(from, to);
}
