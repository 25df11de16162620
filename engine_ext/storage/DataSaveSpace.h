#pragma once

#include <cstdint>
#include <functional>
#include <mutex>
#include <set>
#include <shared_mutex>
#include <string>
#include <string_view>
#include <vector>

namespace kv {
class Store;
}

/// A named set of typed values, with a folder for whole files beside it. Sync spaces can be taken to another
/// device, local ones stay. What was written survives a killed process. Any thread may call everything.
class DataSaveSpace {
public:
    /// Opens the space, made when there is none; a `cryptKey` that is not empty encrypts its values. When
    /// they cannot be opened, every value is absent and every set fails. Throws
    /// std::filesystem::filesystem_error when the folder for files cannot be made.
    DataSaveSpace(const std::string& name, const std::string& cryptKey, bool sync);
    DataSaveSpace(const std::string& name, bool sync);

    /// Whether `syncFolder`, which came from elsewhere, is a folder of sync spaces with one called `name`
    /// whose values can be read.
    static bool canOpenIn(const std::string& syncFolder, const std::string& name);

    bool isSync() const { return isSync_; }

    // ---- Values. `found` hears whether the key was there; a set answers whether the value was stored.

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
    /// The bytes behind the stored base64 text, or behind `fallback`, which is such a text too. Throws
    /// std::runtime_error when that text is none.
    std::vector<uint8_t> getDataForKey(std::string_view key, const std::string& fallback = {},
                                       bool* found = nullptr) const;

    bool setBoolForKey(std::string_view key, bool value);
    bool setIntegerForKey(std::string_view key, int32_t value);
    bool setInt64ForKey(std::string_view key, int64_t value);
    bool setFloatForKey(std::string_view key, float value);
    bool setDoubleForKey(std::string_view key, double value);
    bool setStringForKey(std::string_view key, std::string_view value);
    bool setVectorForKey(std::string_view key, const std::vector<std::string>& value);
    /// Kept as base64 text.
    bool setDataForKey(std::string_view key, std::string_view bytes);

    bool removeKey(std::string_view key);

    /// The store of the values, or null; valid until closeStore().
    kv::Store* getMMKV() const;
    /// Ends the store, for whoever replaces its files. From then on every value is absent and every set
    /// fails.
    void closeStore();

    /// Copies the values aside, replacing an earlier copy, and brings them back.
    bool backupMMKV() const;
    bool restoreMMKV();

    // ---- Files. Names are relative to the space's folder.

    /// The folder, ending in "/".
    std::string getFilesFolder() const;
    std::string getWritablePath() const { return getFilesFolder(); }
    /// Has the engine look for files in the folder, before all others when `front` is set.
    void addSearchPath(bool front) const;

    using WriteCallback = std::function<void(bool written)>;
    using ReadCallback = std::function<void(const std::string& content)>;

    /// Replaces the file in one step: a reader or a killed process leaves the old content or the new.
    bool persistFile(const std::string& name, std::string_view content);
    /// The same on a worker thread, which calls `done`. Writes happen in the order of the calls.
    bool persistFile(const std::string& name, std::string content, WriteCallback done);
    /// False, with `content` untouched, when there is no such file.
    bool readFile(const std::string& name, std::string* content) const;
    /// The same on a worker thread, which calls `done`, with "" when there is no such file.
    bool readFile(const std::string& name, ReadCallback done) const;
    /// `length` bytes from `position` on. Where the file ends earlier the rest is zero, and the answer false.
    bool readPartialFile(const std::string& name, std::string* content, size_t position, size_t length) const;
    /// Answers whether a file was deleted.
    bool removeFile(const std::string& name);
    /// The files that were there when the space was opened and all written since, deleted ones included.
    std::set<std::string> listAllFiles() const;

private:
    std::string pathOf(const std::string& name) const;
    void listFile(const std::string& name);

    template <typename Result, typename Access>
    Result withStore(Result withoutStore, Access access) const;
    template <typename T>
    T get(T (kv::Store::*getter)(std::string_view, T, bool*) const, std::string_view key, T fallback,
          bool* found) const;

    const std::string spaceId_;
    const std::string mmkvDir_;
    const std::string documentDir_;
    const bool isSync_;

    /// Shared by whoever uses the store, so that closing it waits for them.
    mutable std::shared_mutex storeMutex_;
    kv::Store* mmkv_;

    mutable std::mutex filesMutex_;
    std::set<std::string> fileNames_;
};
