#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Value.h"

namespace engine {

class AssetSource;
struct FileInfo;

/// A hook that redirects and decrypts packaged files. Every operation may be called from any thread.
class FileRedirector {
public:
    virtual ~FileRedirector() = default;

    /// Rewrites the folder (ending in "/") and the file name of a candidate path before it is looked up.
    virtual void targetFileNameFromDirAndFile(std::string* directory, std::string* file) = 0;
    /// Copies the cached, decrypted content of that path into `data`. Returns false on a cache miss.
    virtual bool getDataFromCache(const std::string& fullPath, std::vector<uint8_t>* data) = 0;
    virtual bool needDecode(const std::string& fullPath) = 0;
    /// Decrypts `data` in place. The result may be cached for getDataFromCache().
    virtual void decode(const std::string& fullPath, std::vector<uint8_t>* data) = 0;
};

/// A hook that decides where the game's own files are stored.
class WritableFolders {
public:
    virtual ~WritableFolders() = default;
    virtual std::string getWritablePath() = 0;
    virtual std::string getInsyncPath() = 0;
};

/// Finds, reads and writes files. Paths that begin with "assets/" name packaged files, which come from the
/// asset source. In an app they are not files on disk, so they can be read only through this class. Any
/// thread may call every operation. The instance is created on first use and never destroyed.
class FileUtils {
public:
    /// The prefix of every packaged file's full path.
    static constexpr std::string_view packagePrefix = "assets/";

    static FileUtils* getInstance();

    // ---- Folders

    /// Returns the writable folder that the platform provides, ending in "/", or "" if none is set.
    std::string getOriginWritablePath() const;
    void setOriginWritablePath(const std::string& path);
    /// Returns the folder for settings and documents, ending in "/". The installed WritableFolders chooses
    /// it; without one it is the platform's folder.
    std::string getWritablePath() const;
    /// Works like getWritablePath(), for files that never leave the device.
    std::string getInsyncPath() const;
    /// Installs `folders` without taking ownership. Passing null restores the platform's folder.
    void setWritableFolders(WritableFolders* folders);
    /// Serves the packaged files from `source`, which must not be null. Reads in progress finish with the
    /// previous source.
    void setAssetSource(std::shared_ptr<const AssetSource> source);
    /// Serves the packaged files from a folder on disk. This is short for setting an AssetFolder as the
    /// source.
    void setAssetRoot(const std::string& path);

    // ---- Lookup

    /// Adds a search path: the absolute path of a folder on disk, or a folder below "assets/". By default the
    /// list holds only "assets/". Paths are stored with a trailing "/". If the path is already listed,
    /// `front` moves it to the front; otherwise the list stays unchanged.
    void addSearchPath(const std::string& path, bool front = false);
    std::vector<std::string> getSearchPaths() const;
    void setSearchPaths(const std::vector<std::string>& paths);

    /// Returns the full path of `name` in the first search path that has the file, or "" if `name` is
    /// empty or not found. A path that begins with "/" or "assets/" already is one, even if it does not
    /// exist. All full paths are without "." and "..", so a file is always known by the same one.
    std::string fullPathForFilename(const std::string& name) const;
    /// Returns the path of `name` in the folder that contains the file `relativeTo`.
    std::string fullPathFromRelativeFile(const std::string& name, const std::string& relativeTo) const;
    /// Clears the lookup cache. This happens automatically when the search paths, the asset source or the
    /// redirector change.
    void purgeCachedEntries();
    /// Installs `redirector` without taking ownership. Passing null removes it.
    void setRedirector(FileRedirector* redirector);

    // ---- Reading. Relative names are resolved through the search paths.

    enum class Status { OK, NotExists, OpenFailed, ReadFailed };
    /// Reads the whole file into `data`, decrypting it if necessary. `data` is empty after a failure.
    Status getContents(const std::string& name, std::vector<uint8_t>* data) const;
    /// Return the file's content, or an empty result if it cannot be read.
    std::string getStringFromFile(const std::string& name) const;
    std::vector<uint8_t> getDataFromFile(const std::string& name) const;

    /// Returns true if `name` exists, whether it is a file or a folder.
    bool isFileExist(const std::string& name) const;
    bool isRegularFile(const std::string& name) const;
    bool isDirectoryExist(const std::string& path) const;
    /// Returns the stored size in bytes, or -1 if there is no such file.
    int64_t getFileSize(const std::string& name) const;
    /// Returns the CRC-32 of the content as it is stored, or -1 if there is no such file. An archive knows
    /// the checksums of its files; all others are read.
    int64_t getChecksum(const std::string& name) const;
    /// Sets whether a failed lookup is logged. On by default.
    void setNotifyMissing(bool notify);
    bool isNotifyMissing() const;

    // ---- Writing. These take full paths and return true on success. Packaged files cannot be changed.

    /// Replaces the file atomically: a concurrent reader, or one after the process was killed, sees either
    /// the old content or the new.
    bool writeStringToFile(std::string_view text, const std::string& fullPath) const;
    bool writeDataToFile(const std::vector<uint8_t>& data, const std::string& fullPath) const;
    /// Creates the folder and any missing parents. Succeeds if the folder already exists.
    bool createDirectory(const std::string& path) const;
    /// Removes the folder and everything in it. Succeeds if it does not exist, and fails for an empty path.
    bool removeDirectory(const std::string& path) const;
    bool removeFile(const std::string& fullPath) const;
    /// Renames a file, replacing any file that has the new name.
    bool renameFile(const std::string& oldFullPath, const std::string& newFullPath) const;

    // ---- XML property lists. Missing or broken files read as an empty map or list.

    ValueMap getValueMapFromFile(const std::string& name) const;
    ValueMap getValueMapFromData(const char* bytes, size_t length) const;
    ValueVector getValueVectorFromFile(const std::string& name) const;
    bool writeValueMapToFile(const ValueMap& map, const std::string& fullPath) const;

private:
    FileUtils();

    std::string getPathForFilename(const std::string& filename, const std::string& searchPath) const;
    std::string find(const std::string& name, bool (*accepts)(const FileInfo&)) const;
    FileInfo inspect(const std::string& fullPath) const;
    Status readStored(const std::string& fullPath, std::vector<uint8_t>* data) const;

    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace engine
