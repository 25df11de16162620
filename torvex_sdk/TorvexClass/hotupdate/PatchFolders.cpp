#include "torvex_sdk/TorvexClass/hotupdate/PatchFolders.h"

#include <filesystem>
#include <system_error>

#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace fs = std::filesystem;

namespace TXHotUpdate {
namespace {

/// Returns false and logs the error, if there is one.
bool succeeded(const std::error_code& error) {
    if (error)
        torvex::sdkLog().error("文件移动失败: {}", error.message());
    return !error;
}

std::vector<fs::path> entriesOf(const fs::path& folder, std::error_code* error) {
    std::vector<fs::path> entries;
    for (fs::directory_iterator entry(folder, *error); !*error && entry != fs::directory_iterator();
         entry.increment(*error))
        entries.push_back(entry->path());
    return entries;
}

bool merge(const fs::path& from, const fs::path& to) {
    std::error_code error;
    fs::create_directories(to, error);
    for (const fs::path& entry : entriesOf(from, &error)) {
        if (!moveEntry(entry, to / entry.filename()))
            return false;
    }
    if (!error)
        fs::remove_all(from, error);
    return succeeded(error);
}

}  // namespace

bool isInsideFolder(const std::string& path) {
    if (path.find('\0') != std::string::npos)
        return false;
    bool hasName = false;
    for (const fs::path& part : fs::path(path)) {
        if (part == "." || part == "..")
            return false;
        hasName = hasName || (!part.empty() && part != "/");
    }
    return hasName;
}

std::string pathInFolder(const std::string& folder, const std::string& path) {
    return fs::path(folder) / fs::path(path).relative_path().lexically_normal();
}

std::vector<std::string> foldersIn(const std::string& folder) {
    std::error_code error;
    std::vector<std::string> folders;
    for (const fs::path& entry : entriesOf(folder, &error)) {
        if (fs::is_directory(entry, error))
            folders.push_back(entry);
    }
    return folders;
}

void removeAllExcept(const std::set<std::string>& names, const std::string& folder) {
    std::error_code error;
    for (const fs::path& entry : entriesOf(folder, &error)) {
        if (!names.contains(entry.filename()))
            fs::remove_all(entry, error);
    }
}

bool ensureDirectoryExists(const std::string& path) {
    const fs::path folder = fs::path(path).parent_path();
    std::error_code error;
    fs::create_directories(folder, error);
    return fs::is_directory(folder, error);
}

bool copyFile(const std::string& source, const std::string& target) {
    const std::string unfinished = target + ".tmp";
    std::error_code error;
    if (ensureDirectoryExists(target) &&
        fs::copy_file(source, unfinished, fs::copy_options::overwrite_existing, error) &&
        moveEntry(unfinished, target))
        return true;
    fs::remove(unfinished, error);
    return false;
}

bool moveEntry(const std::string& source, const std::string& target) {
    std::error_code error;
    const bool isFolder = fs::is_directory(source, error);
    if (fs::is_directory(target, error) && isFolder)
        return merge(source, target);
    // A file replaces another one in a single step, so it is never missing.
    if (fs::is_directory(target, error) || isFolder)
        fs::remove_all(target, error);
    fs::rename(source, target, error);
    return succeeded(error);
}

bool moveTempFilesToPatch(const std::string& from, const std::string& to) {
    std::error_code error;
    return !fs::exists(from, error) || merge(from, to);
}

}  // namespace TXHotUpdate
