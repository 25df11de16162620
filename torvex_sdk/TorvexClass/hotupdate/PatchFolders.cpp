/*
 * Moves, copies and lists the folders of patches, and reports failures through std::error_code
 * instead of exceptions. merge() and moveEntry() call each other: a folder that meets a folder is
 * merged entry by entry, and anything else is renamed into place. Entries that were moved have
 * left the source, so a call that broke off can be repeated and goes on with the rest. copyFile()
 * ends with moveEntry() too, which puts the finished copy in place.
 */
#include "torvex_sdk/TorvexClass/hotupdate/PatchFolders.h"

#include <cstdint>
#include <filesystem>

#include "engine/files/DiskSpace.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace fs = std::filesystem;

namespace TXHotUpdate {
namespace {

/// Logs the error, if there is one, and returns it.
std::error_code logged(const std::error_code& error) {
    if (error)
        torvex::sdkLog().error("文件移动失败: {}", error.message());
    return error;
}

// Reads the whole list before the caller touches anything, because callers move or remove the
// entries while they loop, and a directory iterator need not cope with that. If reading breaks
// off, the entries found so far are returned and `error` is set.
std::vector<fs::path> entriesOf(const fs::path& folder, std::error_code* error) {
    std::vector<fs::path> entries;
    for (fs::directory_iterator entry(folder, *error); !*error && entry != fs::directory_iterator();
         entry.increment(*error))
        entries.push_back(entry->path());
    return entries;
}

std::error_code merge(const fs::path& from, const fs::path& to) {
    std::error_code error;
    fs::create_directories(to, error);
    for (const fs::path& entry : entriesOf(from, &error)) {
        if (const std::error_code failure = moveEntry(entry, to / entry.filename()))
            return failure;
    }
    // `error` still holds the result of the listing here. If that broke off, `from` may contain
    // entries that were not moved, so it must not be removed.
    if (!error)
        fs::remove_all(from, error);
    return logged(error);
}

}  // namespace

bool isInsideFolder(const std::string& path) {
    // The system calls end a path at a NUL, so they would see another path than the one checked
    // here.
    if (path.find('\0') != std::string::npos)
        return false;
    bool hasName = false;
    for (const fs::path& part : fs::path(path)) {
        if (part == "." || part == "..")
            return false;
        // "/img/a.png" passes, since "img" is a name. "" and "/" have none and would mean the
        // folder itself.
        hasName = hasName || (!part.empty() && part != "/");
    }
    return hasName;
}

// relative_path() drops a leading slash, because appending an absolute path with `/` would discard
// `folder`. For example, "/data/p" and "/img//a.png" give "/data/p/img/a.png".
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

// Compares only the last part of each path, so a folder that is kept keeps its whole content.
// Failures are not reported.
void removeAllExcept(const std::set<std::string>& names, const std::string& folder) {
    std::error_code error;
    for (const fs::path& entry : entriesOf(folder, &error)) {
        if (!names.contains(entry.filename()))
            fs::remove_all(entry, error);
    }
}

std::error_code ensureDirectoryExists(const std::string& path) {
    std::error_code error;
    fs::create_directories(fs::path(path).parent_path(), error);
    return error;
}

std::error_code copyFile(const std::string& source, const std::string& target) {
    const std::string unfinished = target + ".tmp";
    std::error_code error;
    // A source whose size cannot be read skips the comparison and keeps its own error. A file
    // exactly as large as the spare space is still copied.
    if (const uint64_t size = fs::file_size(source, error);
        !error && size > engine::getSpareSpace(fs::path(target).parent_path()))
        error = std::make_error_code(std::errc::no_space_on_device);
    // An attempt that was cut short may have left its ".tmp" file, which is overwritten.
    if (!error)
        fs::copy_file(source, unfinished, fs::copy_options::overwrite_existing, error);
    if (!error)
        error = moveEntry(unfinished, target);
    // The removal has an error code of its own, so the caller gets the cause of the failure and
    // not the result of the cleanup.
    if (std::error_code ignored; error)
        fs::remove(unfinished, ignored);
    return error;
}

std::error_code moveEntry(const std::string& source, const std::string& target) {
    std::error_code error;
    const bool isFolder = fs::is_directory(source, error);
    if (fs::is_directory(target, error) && isFolder)
        return merge(source, target);
    // A file replaces another one in a single step, so it is never missing.
    if (fs::is_directory(target, error) || isFolder)
        fs::remove_all(target, error);
    // Sets `error` anew, so what the queries above left there does not count.
    fs::rename(source, target, error);
    return logged(error);
}

bool moveTempFilesToPatch(const std::string& from, const std::string& to) {
    std::error_code error;
    // After a successful merge `from` is gone, so a repeated call returns true as well.
    return !fs::exists(from, error) || !merge(from, to);
}

}  // namespace TXHotUpdate
