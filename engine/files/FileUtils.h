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

/// The layer that redirects and deciphers packaged files. Every operation may be called from any thread.
class FileRedirector {
public:
    virtual ~FileRedirector() = default;

    /// Rewrites the folder (ending in "/") and the file name of a candidate before it is looked for.
    virtual void targetFileNameFromDirAndFile(std::string* directory, std::string* file) = 0;
    /// The deciphered content kept for that path; false on a miss.
    virtual bool getDataFromCache(const std::string& fullPath, std::vector<uint8_t>* data) = 0;
    virtual bool needDecode(const std::string& fullPath) = 0;
    /// Deciphers in place; what it gives may be kept for getDataFromCache().
    virtual void decode(const std::string& fullPath, std::vector<uint8_t>* data) = 0;
};

/// The layer that decides where the game's own files go.
class WritableFolders {
public:
    virtual ~WritableFolders() = default;
    virtual std::string getWritablePath() = 0;
    virtual std::string getInsyncPath() = 0;
};

/// Finds, reads and writes files. Paths that begin with "assets/" name packaged files, which come from the
/// asset source. In an app they are not files on disk, so they can be read only through this class. Any
/// thread may call every operation. The instance is built on first use and never destroyed.
class FileUtils {
public:
    /// What the full path of every packaged file begins with.
    static constexpr std::string_view packagePrefix = "assets/";

    static FileUtils* getInstance();

    // ---- Folders

    /// The folder that the platform gives the program, ending in "/"; "" when there is none.
    std::string getOriginWritablePath() const;
    void setOriginWritablePath(const std::string& path);
    /// Where settings and documents go, ending in "/": the installed WritableFolders decides, else the
    /// platform's.
    std::string getWritablePath() const;
    /// The same for files that never leave the device.
    std::string getInsyncPath() const;
    /// Null restores the platform's folder. Not owned.
    void setWritableFolders(WritableFolders* folders);
    /// Serves the packaged files from `source`, which must not be null. Reads in progress finish with the
    /// previous source.
    void setAssetSource(std::shared_ptr<const AssetSource> source);
    /// Serves the packaged files from a folder on disk. This is short for setting an AssetFolder as the
    /// source.
    void setAssetRoot(const std::string& path);

    // ---- Lookup

    /// Folders on disk by their absolute path, or folders below "assets/", which is there at first. Each is
    /// kept with a closing "/". Adding in front a path already listed moves it to the front; appending one
    /// changes nothing.
    void addSearchPath(const std::string& path, bool front = false);
    std::vector<std::string> getSearchPaths() const;
    void setSearchPaths(const std::vector<std::string>& paths);

    /// An absolute path unchanged; else the first search path's that has the file; "" for "" and when not
    /// found.
    std::string fullPathForFilename(const std::string& name) const;
    /// The path of `name` in the folder of the file `relativeTo`.
    std::string fullPathFromRelativeFile(const std::string& name, const std::string& relativeTo) const;
    /// Forgets remembered lookups; also done by itself when the search paths or the redirector change.
    void purgeCachedEntries();
    /// Null removes it. Not owned.
    void setRedirector(FileRedirector* redirector);

    // ---- Reading. Names are looked up first.

    enum class Status { OK, NotExists, OpenFailed, ReadFailed };
    /// The whole file, deciphered. On failure the buffer is empty.
    Status getContents(const std::string& name, std::vector<uint8_t>* data) const;
    /// Empty when missing.
    std::string getStringFromFile(const std::string& name) const;
    std::vector<uint8_t> getDataFromFile(const std::string& name) const;

    /// True for a folder too.
    bool isFileExist(const std::string& name) const;
    bool isRegularFile(const std::string& name) const;
    bool isDirectoryExist(const std::string& path) const;
    /// Bytes, or -1.
    int64_t getFileSize(const std::string& name) const;
    /// Whether a lookup that finds nothing writes a log line. On at first.
    void setNotifyMissing(bool notify);
    bool isNotifyMissing() const;

    // ---- Writing, with full paths. Each answers whether it was done; packaged files cannot be changed.

    /// Replaces the file in one step: whoever reads meanwhile, or after a kill, finds the old content or the
    /// new.
    bool writeStringToFile(std::string_view text, const std::string& fullPath) const;
    bool writeDataToFile(const std::vector<uint8_t>& data, const std::string& fullPath) const;
    /// Parents too; an existing folder is success.
    bool createDirectory(const std::string& path) const;
    /// With everything in it; a missing one is success, an empty path is refused.
    bool removeDirectory(const std::string& path) const;
    bool removeFile(const std::string& fullPath) const;
    /// Replaces the target.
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
