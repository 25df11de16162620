#pragma once

#include <cstdint>
#include <functional>
#include <mutex>
#include <set>
#include <shared_mutex>
#include <string>
#include <string_view>
#include <vector>

#include "engine_ext/storage/FileRequests.h"

namespace kv {
class Store;
}

/// A storage space: a named store of typed values, plus a folder for whole files. Sync spaces can be
/// transferred to another device, while local spaces stay on this one. Completed writes survive if the
/// process is killed. All methods are thread-safe.
class DataSaveSpace {
public:
    /// Opens the space, creating it if necessary. A non-empty `cryptKey` encrypts its values. If the value
    /// store cannot be opened, getters return their fallback and setters fail. Throws
    /// std::filesystem::filesystem_error if the folder for files cannot be created.
    DataSaveSpace(const std::string& name, const std::string& cryptKey, bool sync);
    DataSaveSpace(const std::string& name, bool sync);

    /// Returns whether the imported folder `syncFolder` has the layout of a sync folder and contains a space
    /// called `name` whose values can be read.
    static bool canOpenIn(const std::string& syncFolder, const std::string& name);

    // ---- Values. Getters set `found` to whether the key exists. Setters return true on success.

    bool getBoolForKey(std::string_view key, bool fallback = false, bool* found = nullptr) const;
    int32_t getIntegerForKey(std::string_view key, int32_t fallback = 0, bool* found = nullptr) const;
    int64_t getInt64ForKey(std::string_view key, int64_t fallback = 0, bool* found = nullptr) const;
    float getFloatForKey(std::string_view key, float fallback = 0, bool* found = nullptr) const;
    double getDoubleForKey(std::string_view key, double fallback = 0, bool* found = nullptr) const;
    std::string getStringForKey(std::string_view key, const std::string& fallback = {},
                                bool* found = nullptr) const;
    std::vector<std::string> getVectorForKey(std::string_view key,
                                             const std::vector<std::string>& fallback = {},
                                             bool* found = nullptr) const;
    /// Decodes and returns the stored Base64 string, or `fallback` if the key is absent, so the fallback must
    /// be Base64 too. Throws std::runtime_error if the string is not valid Base64.
    std::vector<uint8_t> getDataForKey(std::string_view key, const std::string& fallback = {},
                                       bool* found = nullptr) const;

    bool setBoolForKey(std::string_view key, bool value);
    bool setIntegerForKey(std::string_view key, int32_t value);
    bool setInt64ForKey(std::string_view key, int64_t value);
    bool setFloatForKey(std::string_view key, float value);
    bool setDoubleForKey(std::string_view key, double value);
    bool setStringForKey(std::string_view key, std::string_view value);
    bool setVectorForKey(std::string_view key, const std::vector<std::string>& value);
    /// Stores the bytes as a Base64 string.
    bool setDataForKey(std::string_view key, std::string_view bytes);

    bool removeKey(std::string_view key);

    /// Returns the underlying key-value store, or null if it is not open. The pointer is valid until
    /// close() is called.
    kv::Store* getMMKV() const;
    /// Blocks until all that was set or written so far, in the background too, would survive a power cut
    /// (values) or the end of the process (files).
    void flush();
    /// Finishes what was requested so far, and closes the space so that its folders can be replaced.
    /// Afterwards getters return their fallback, and setters and everything that reads or changes files fail.
    void close();

    /// These back up the values, replacing any earlier backup, and restore them. They return true on success.
    bool backupMMKV() const;
    bool restoreMMKV();

    // ---- Files. Names are relative to the space's folder. The operations on a file take effect in the order
    // in which they are called, whether they run in the background or not.

    /// Returns the space's folder for files, ending in "/".
    std::string getWritablePath() const;
    /// Adds the folder to the engine's search paths, at the front if `front` is true.
    void addSearchPath(bool front) const;

    using WriteCallback = std::function<void(bool written)>;
    using ReadCallback = std::function<void(const std::string& content)>;

    /// Writes the file atomically: a concurrent reader, or the next launch after a kill, sees either the old
    /// content or the new. Returns true on success.
    bool persistFile(const std::string& name, std::string_view content);
    /// Writes the file on a worker thread and calls `done` on that thread. Always returns true.
    bool persistFile(const std::string& name, std::string content, WriteCallback done);
    /// Reads the whole file. Returns false and leaves `content` unchanged if it cannot be read.
    bool readFile(const std::string& name, std::string* content) const;
    /// Reads the file on a worker thread and calls `done` on that thread, passing "" if the file cannot be
    /// read. Always returns true.
    bool readFile(const std::string& name, ReadCallback done) const;
    /// Reads `length` bytes starting at `position`. If the file ends earlier, fills the rest with zeros and
    /// returns false.
    bool readPartialFile(const std::string& name, std::string* content, size_t position, size_t length) const;
    /// Deletes the file. Returns whether a file was deleted.
    bool removeFile(const std::string& name);
    /// Returns the names of the files that existed when the space was opened or were written since, including
    /// any that have been deleted in the meantime.
    std::set<std::string> listAllFiles() const;

private:
    std::string pathOf(const std::string& name) const;
    void listFile(const std::string& name);

    /// Returns what `access` returns for the file's full path, or false if the space is closed.
    bool withFile(const std::string& name, const std::function<bool(const std::string& path)>& access) const;
    /// Queues `work` on the file, and drops it if the space is closed. `report` is called in any case.
    void inBackground(const std::string& name, std::function<void()> work,
                      std::function<void()> report) const;

    template <typename Result, typename Access>
    Result withStore(Result withoutStore, Access access) const;
    template <typename T>
    T get(T (kv::Store::*getter)(std::string_view, T, bool*) const, std::string_view key, T fallback,
          bool* found) const;

    const std::string spaceId_;
    const std::string mmkvDir_;
    const std::string documentDir_;

    /// Locked in shared mode while the store or a file is in use, so that close() waits for those calls.
    mutable std::shared_mutex useMutex_;
    kv::Store* mmkv_;
    bool isClosed_ = false;

    mutable FileRequests requests_;
    mutable std::mutex fileNamesMutex_;
    std::set<std::string> fileNames_;
};
