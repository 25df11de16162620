/*
 * Resolves names to full paths and works on the files there, sending paths that begin with
 * "assets/" to the asset source and others to the disk. A relative name is tried in each search
 * path in order, after the redirector has rewritten the candidate, and fullPathForFilename()
 * caches what it finds. getContents() then asks the redirector for a cached copy, or reads the
 * stored bytes and has them decrypted if needed. Hooks and flags are atomics; the other shared
 * state is copied out under a mutex before the disk is accessed. Changing the search paths, the
 * source or the redirector clears the cache.
 */
#include "engine/files/FileUtils.h"

#include <unistd.h>
#include <zlib.h>

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <filesystem>
#include <mutex>
#include <optional>
#include <unordered_map>
#include <utility>

#include "engine/base/Log.h"
#include "engine/base/LogOnce.h"
#include "engine/base/Strings.h"
#include "engine/files/AssetFolder.h"
#include "engine/files/Disk.h"
#include "engine/files/FailedFiles.h"
#include "engine/files/PropertyList.h"

namespace engine {
namespace {

using SearchPaths = std::vector<std::string>;

bool isPackaged(std::string_view path) {
    return path.starts_with(FileUtils::packagePrefix);
}

// Returns the name by which an asset source knows a packaged file, or nothing if the path leaves the package.
// Files refer to each other by paths such as "../page.png", which an archive does not resolve by itself.
std::optional<std::string> assetNameOf(const std::string& fullPath) {
    // "assets/ui/../page.png" becomes "assets/page.png" and gives "page.png". "assets/../save"
    // becomes "save", which has lost the prefix and gives nothing.
    const std::string path = std::filesystem::path(fullPath).lexically_normal();
    if (!isPackaged(path))
        return std::nullopt;
    return path.substr(FileUtils::packagePrefix.size());
}

bool isAbsolute(std::string_view path) {
    return path.starts_with('/') || isPackaged(path);
}

// Returns the path without "." and "..", so that caches know each file by one path. A path that leaves the
// package stays as it is, because without its beginning it would name a file on the disk.
std::string withoutDetours(const std::string& path) {
    // "/data/ui/../a.png" becomes "/data/a.png", but "assets/../a.png" would become the relative
    // "a.png" and is returned unchanged.
    const std::string direct = std::filesystem::path(path).lexically_normal();
    return isAbsolute(direct) ? direct : path;
}

// An empty path stays empty, because "/" would name the root of the disk.
std::string asFolder(const std::string& path) {
    return path.empty() || path.ends_with('/') ? path : path + '/';
}

std::string withoutClosingSlash(std::string path) {
    while (path.ends_with('/'))
        path.pop_back();
    return path;
}

// Returns the root of a property list, or a null Value if the file is missing or broken. A broken one is
// logged once.
Value readPropertyList(const FileUtils& files, const std::string& name) {
    std::vector<uint8_t> data;
    // A list that was found broken a moment ago is neither read nor parsed again. A missing one is
    // not remembered, so it is looked for each time.
    if (FailedFiles::contains(name) || files.getContents(name, &data) != FileUtils::Status::OK)
        return Value();
    std::string fault;
    Value root = parsePropertyList(reinterpret_cast<const char*>(data.data()), data.size(), &fault);
    if (!fault.empty()) {
        FailedFiles::add(name);
        logOnce("The property list \"%s\" cannot be used: %s", files.fullPathForFilename(name).c_str(),
                fault.c_str());
    }
    return root;
}

bool exists(const FileInfo& info) {
    return info.kind != FileInfo::Kind::Missing;
}
bool isFile(const FileInfo& info) {
    return info.kind == FileInfo::Kind::File;
}
bool isFolder(const FileInfo& info) {
    return info.kind == FileInfo::Kind::Folder;
}

// Every operation that changes the disk asks this first. It goes by the beginning of the path, so
// a folder must be passed with its closing slash: "assets" alone does not match the prefix.
bool canChange(const std::string& path) {
    if (!path.empty() && !isPackaged(path))
        return true;
    log("files: refused to change \"%s\"", path.c_str());
    return false;
}

}  // namespace

struct FileUtils::State {
    // The hooks are not owned. Callers load the pointer once into a local variable, so that the
    // check for null and the calls after it concern the same hook.
    std::atomic<WritableFolders*> folders = nullptr;
    std::atomic<FileRedirector*> redirector = nullptr;
    std::atomic<bool> notifyMissing = true;

    // Guards the fields below. It is never held while calling a hook or accessing the disk.
    mutable std::mutex mutex;
    std::string originWritablePath;
    // Shared, so that a read in progress keeps its source alive when another one is set.
    std::shared_ptr<const AssetSource> assets = std::make_shared<AssetFolder>(std::string(packagePrefix));
    // Replaced as a whole, so that a lookup in progress can keep iterating over the old list.
    std::shared_ptr<const SearchPaths> searchPaths =
        std::make_shared<SearchPaths>(SearchPaths{std::string(packagePrefix)});
    // Maps relative names to the full paths of files. Failed lookups are not kept, so a file that
    // appears later is found without a purge.
    std::unordered_map<std::string, std::string> found;
    // Incremented when `found` is cleared. A lookup that began before that must not cache its result.
    unsigned purges = 0;

    std::shared_ptr<const AssetSource> currentAssets() const {
        const std::lock_guard lock(mutex);
        return assets;
    }
    // The caller must hold the mutex, here and in replaceSearchPaths().
    void purge() {
        found.clear();
        ++purges;
    }
    void replaceSearchPaths(SearchPaths paths) {
        searchPaths = std::make_shared<SearchPaths>(std::move(paths));
        purge();
    }
};

FileUtils* FileUtils::getInstance() {
    static FileUtils* const files = new FileUtils();
    return files;
}

FileUtils::FileUtils() : state_(std::make_unique<State>()) {}

std::string FileUtils::getOriginWritablePath() const {
    const std::lock_guard lock(state_->mutex);
    return state_->originWritablePath;
}

void FileUtils::setOriginWritablePath(const std::string& path) {
    // A relative path is resolved against the current folder now, so a later change of that folder
    // does not move the files. An empty path stays empty and means that none is set.
    const std::string folder = path.empty() ? path : asFolder(std::filesystem::absolute(path));
    const std::lock_guard lock(state_->mutex);
    state_->originWritablePath = folder;
}

std::string FileUtils::getWritablePath() const {
    WritableFolders* folders = state_->folders;
    return folders ? folders->getWritablePath() : getOriginWritablePath();
}

std::string FileUtils::getInsyncPath() const {
    WritableFolders* folders = state_->folders;
    return folders ? folders->getInsyncPath() : getOriginWritablePath();
}

// A call in progress may still use the previous hook, so its owner must keep it alive until such
// calls have ended. The same holds for setRedirector().
void FileUtils::setWritableFolders(WritableFolders* folders) {
    state_->folders = folders;
}

void FileUtils::setAssetSource(std::shared_ptr<const AssetSource> source) {
    const std::lock_guard lock(state_->mutex);
    // After the swap the parameter holds the old source. It is released only after the lock, so
    // destroying a source never happens while other threads wait for the mutex.
    state_->assets.swap(source);
    state_->purge();
}

void FileUtils::setAssetRoot(const std::string& path) {
    setAssetSource(std::make_shared<AssetFolder>(path));
}

void FileUtils::addSearchPath(const std::string& path, bool front) {
    const std::string folder = asFolder(path);
    if (folder.empty())
        return;
    const std::lock_guard lock(state_->mutex);
    // Works on a copy, because a lookup may be iterating over the current list without the lock.
    SearchPaths paths = *state_->searchPaths;
    const auto listed = std::find(paths.begin(), paths.end(), folder);
    if (listed == paths.end())
        paths.insert(front ? paths.begin() : paths.end(), folder);
    else if (front)
        std::rotate(paths.begin(), listed, listed + 1);
    state_->replaceSearchPaths(std::move(paths));
}

std::vector<std::string> FileUtils::getSearchPaths() const {
    const std::lock_guard lock(state_->mutex);
    return *state_->searchPaths;
}

void FileUtils::setSearchPaths(const std::vector<std::string>& paths) {
    SearchPaths folders;
    for (const std::string& path : paths)
        if (!path.empty())
            folders.push_back(asFolder(path));
    const std::lock_guard lock(state_->mutex);
    state_->replaceSearchPaths(std::move(folders));
}

void FileUtils::purgeCachedEntries() {
    const std::lock_guard lock(state_->mutex);
    state_->purge();
}

void FileUtils::setRedirector(FileRedirector* redirector) {
    // The hook must change before the purge. In the opposite order, a lookup between the two steps
    // could cache a path that the old redirector chose.
    state_->redirector = redirector;
    purgeCachedEntries();
}

FileInfo FileUtils::inspect(const std::string& fullPath) const {
    if (!isPackaged(fullPath))
        return disk::inspect(fullPath);
    const std::optional<std::string> name = assetNameOf(fullPath);
    // A path that leaves the package counts as missing and is never looked up on the disk.
    return name ? state_->currentAssets()->inspect(*name) : FileInfo();
}

// Returns the bytes as they are stored. Decryption is left to getContents(), so that getChecksum()
// can use this too.
FileUtils::Status FileUtils::readStored(const std::string& fullPath, std::vector<uint8_t>* data) const {
    if (!isPackaged(fullPath))
        return disk::read(fullPath, data);
    const std::optional<std::string> name = assetNameOf(fullPath);
    return name ? state_->currentAssets()->read(*name, data) : Status::NotExists;
}

// The folder part of the name moves to the directory before the redirector sees it: "ui/a.png" in
// "assets/" is passed on as "assets/ui/" and "a.png". The redirector may change both.
std::string FileUtils::getPathForFilename(const std::string& filename, const std::string& searchPath) const {
    std::string directory = searchPath;
    directory += directoryOf(filename);
    std::string file(lastPathComponent(filename));
    if (FileRedirector* redirector = state_->redirector)
        redirector->targetFileNameFromDirAndFile(&directory, &file);
    return directory + file;
}

// Returns the full path of the first candidate that is accepted, or "".
std::string FileUtils::find(const std::string& name, bool (*accepts)(const FileInfo&)) const {
    // An empty name would otherwise lead to the search folders themselves.
    if (name.empty())
        return {};
    // An absolute path bypasses both the search paths and the redirector's rewriting.
    if (isAbsolute(name))
        return accepts(inspect(name)) ? name : std::string();
    std::shared_ptr<const SearchPaths> searchPaths;
    {
        const std::lock_guard lock(state_->mutex);
        searchPaths = state_->searchPaths;
    }
    // The first match wins, so a file in an earlier folder hides one of the same name in a later
    // folder.
    for (const std::string& searchPath : *searchPaths) {
        std::string candidate = getPathForFilename(name, searchPath);
        if (accepts(inspect(candidate)))
            return candidate;
    }
    return {};
}

std::string FileUtils::fullPathForFilename(const std::string& name) const {
    if (name.empty() || isAbsolute(name))
        return withoutDetours(name);

    std::string fullPath;
    unsigned purges;
    {
        const std::lock_guard lock(state_->mutex);
        // The count is taken under the same lock as the cached path and before the search, so that
        // a purge during the search can be noticed below.
        purges = state_->purges;
        if (const auto found = state_->found.find(name); found != state_->found.end())
            fullPath = found->second;
    }
    // The cached file may have been removed since, so it is checked each time, and a stale entry
    // leads to a new search. A file that newly appears in an earlier search path is not noticed
    // until the cache is purged.
    if (!fullPath.empty() && isFile(inspect(fullPath)))
        return fullPath;

    fullPath = withoutDetours(find(name, isFile));
    if (fullPath.empty()) {
        if (isNotifyMissing())
            log("files: \"%s\" was not found", name.c_str());
        return {};
    }
    const std::lock_guard lock(state_->mutex);
    // If the count went from 4 to 5 during the search, the path may come from the old folders. It
    // is still returned, but the next lookup searches again.
    if (purges == state_->purges)
        state_->found.insert_or_assign(name, fullPath);
    return fullPath;
}

std::string FileUtils::fullPathFromRelativeFile(const std::string& name,
                                                const std::string& relativeTo) const {
    // Neither searches nor checks anything. "../page.png" relative to "assets/ui/a.fnt" gives
    // "assets/ui/../page.png", and fullPathForFilename() removes the detour when that path is
    // used.
    return std::string(directoryOf(relativeTo)) + name;
}

FileUtils::Status FileUtils::getContents(const std::string& name, std::vector<uint8_t>* data) const {
    data->clear();
    const std::string fullPath = fullPathForFilename(name);
    if (fullPath.empty())
        return Status::NotExists;

    // Loaded once, so that the cache, needDecode() and decode() belong to the same redirector even
    // if another is installed meanwhile.
    FileRedirector* redirector = state_->redirector;
    if (redirector && redirector->getDataFromCache(fullPath, data))
        return Status::OK;
    const bool enciphered = redirector && redirector->needDecode(fullPath);

    const Status status = readStored(fullPath, data);
    // Only a complete read is decrypted, so the redirector never gets to see the empty data of a
    // failed one.
    if (status == Status::OK && enciphered)
        redirector->decode(fullPath, data);
    return status;
}

std::string FileUtils::getStringFromFile(const std::string& name) const {
    const std::vector<uint8_t> data = getDataFromFile(name);
    return std::string(data.begin(), data.end());
}

std::vector<uint8_t> FileUtils::getDataFromFile(const std::string& name) const {
    std::vector<uint8_t> data;
    getContents(name, &data);
    return data;
}

// This and the next checks call find() directly. They neither use nor fill the lookup cache, and a
// miss is not logged.
bool FileUtils::isFileExist(const std::string& name) const {
    return !find(name, exists).empty();
}

bool FileUtils::isRegularFile(const std::string& name) const {
    return !find(name, isFile).empty();
}

bool FileUtils::isDirectoryExist(const std::string& path) const {
    return !find(path, isFolder).empty();
}

int64_t FileUtils::getFileSize(const std::string& name) const {
    const std::string fullPath = find(name, isFile);
    // A missing file needs no check of its own: find() returns "", which is missing on the disk
    // too, and the result is -1.
    const FileInfo info = inspect(fullPath);
    return isFile(info) ? info.size : -1;
}

int64_t FileUtils::getChecksum(const std::string& name) const {
    const std::string fullPath = find(name, isFile);
    if (fullPath.empty())
        return -1;
    if (const std::optional<uint32_t> known = inspect(fullPath).checksum)
        return *known;
    std::vector<uint8_t> data;
    if (readStored(fullPath, &data) != Status::OK)
        return -1;
    // The wider type keeps every checksum apart from the error value: 0xFFFFFFFF is returned as
    // 4294967295, not as -1.
    return static_cast<int64_t>(crc32(0, data.data(), static_cast<uInt>(data.size())));
}

void FileUtils::setNotifyMissing(bool notify) {
    state_->notifyMissing = notify;
}

bool FileUtils::isNotifyMissing() const {
    return state_->notifyMissing;
}

bool FileUtils::writeStringToFile(std::string_view text, const std::string& fullPath) const {
    if (!canChange(fullPath))
        return false;
    // Two threads may write the same file at once.
    static std::atomic<unsigned> writes = 0;
    // The counter gives each write its own file, such as "save.plist.7.tmp". It lies in the same
    // folder as the target, because a rename is atomic only within one file system.
    const std::string unfinished = format("%s.%u.tmp", fullPath.c_str(), ++writes);
    // The rename comes only after all bytes were written and the file was closed, so a failed
    // write leaves the old content untouched.
    if (disk::write(unfinished, text) && renameFile(unfinished, fullPath))
        return true;
    log("files: \"%s\" could not be written", fullPath.c_str());
    ::unlink(unfinished.c_str());
    return false;
}

bool FileUtils::writeDataToFile(const std::vector<uint8_t>& data, const std::string& fullPath) const {
    return writeStringToFile({reinterpret_cast<const char*>(data.data()), data.size()}, fullPath);
}

bool FileUtils::createDirectory(const std::string& path) const {
    const std::string folder = withoutClosingSlash(path);
    if (!canChange(asFolder(folder)))
        return false;
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    // The disk decides, not the error code: a folder that already existed counts as success, and a
    // file of that name as failure.
    return isFolder(disk::inspect(folder));
}

bool FileUtils::removeDirectory(const std::string& path) const {
    // "/" becomes empty here, and canChange() refuses an empty path before anything is removed.
    const std::string folder = withoutClosingSlash(path);
    if (!canChange(asFolder(folder)))
        return false;
    std::error_code error;
    std::filesystem::remove_all(folder, error);
    // Looks at what is left, so a folder that was only partly removed counts as a failure.
    return !exists(disk::inspect(folder));
}

bool FileUtils::removeFile(const std::string& fullPath) const {
    return canChange(fullPath) && ::unlink(fullPath.c_str()) == 0;
}

bool FileUtils::renameFile(const std::string& oldFullPath, const std::string& newFullPath) const {
    // Both paths are checked, because a rename changes the old place as well as the new one.
    return canChange(oldFullPath) && canChange(newFullPath) &&
           std::rename(oldFullPath.c_str(), newFullPath.c_str()) == 0;
}

ValueMap FileUtils::getValueMapFromFile(const std::string& name) const {
    return std::move(readPropertyList(*this, name).makeMap());
}

ValueMap FileUtils::getValueMapFromData(const char* bytes, size_t length) const {
    // No fault is asked for, so unlike in readPropertyList() broken data is neither logged here
    // nor remembered as failed.
    return std::move(parsePropertyList(bytes, length).makeMap());
}

ValueVector FileUtils::getValueVectorFromFile(const std::string& name) const {
    return std::move(readPropertyList(*this, name).makeVector());
}

bool FileUtils::writeValueMapToFile(const ValueMap& map, const std::string& fullPath) const {
    // Goes through writeStringToFile(), so a list is replaced as a whole and a packaged path is
    // refused.
    return writeStringToFile(formatPropertyList(Value(map)), fullPath);
}

}  // namespace engine
