#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "kvstore/Log.h"

namespace kv {

class Cipher;
class Table;
enum class ValueType : uint8_t;

/// Sets the root folder, which holds the stores that are opened without a folder, and the log level. Only the
/// first call has any effect.
void initialize(const std::string& rootFolder, LogLevel level = LogLevel::Info);

/// A file of typed values. A value that has been set survives the process, even if it crashes or is killed.
///
/// IDs, keys and strings may contain any bytes. All operations may be called from any thread, but only one
/// process at a time can have a store open. A getter returns its default, and sets `found` to false, if the
/// key is absent or was set with another type. A setter returns false, and keeps the old value, if the disk
/// is full or the key and value together exceed 1 GiB.
class Store {
public:
    /// Opens the store `id` in `folder`, creating it if necessary. An empty `folder` means the root folder. A
    /// non-empty `cryptKey` encrypts all values. If the store is already open, it is returned as it is and
    /// `cryptKey` is ignored. The library owns the store, and close() invalidates every pointer to it.
    ///
    /// Returns null, leaving the file unchanged, if the folder or file cannot be opened, if another process
    /// has the store open, if a later build has written the file in a format that this one does not know, or
    /// if `cryptKey` does not match the file: a wrong key, no key for an encrypted file, or a key for an
    /// unencrypted one.
    static Store* open(const std::string& id, const std::string& folder = {}, std::string_view cryptKey = {});

    /// Copies the store `id` in `folder`, open or not, into `backupFolder`, replacing any earlier backup
    /// there. Returns false on failure.
    static bool backup(const std::string& id, const std::string& backupFolder,
                       const std::string& folder = {});

    /// Replaces the values of the store `id` in `folder`, open or not, with those of its backup in
    /// `backupFolder`. Returns false, and changes nothing, if the backup is missing or unreadable, or if the
    /// store is open and its key does not match the backup.
    static bool restore(const std::string& id, const std::string& backupFolder,
                        const std::string& folder = {});

    ~Store();
    Store(const Store&) = delete;
    Store& operator=(const Store&) = delete;

    /// Closes and destroys this store. The next open() reads the file again.
    void close();

    bool getBool(std::string_view key, bool defaultValue = false, bool* found = nullptr) const;
    int32_t getInt32(std::string_view key, int32_t defaultValue = 0, bool* found = nullptr) const;
    uint32_t getUInt32(std::string_view key, uint32_t defaultValue = 0, bool* found = nullptr) const;
    int64_t getInt64(std::string_view key, int64_t defaultValue = 0, bool* found = nullptr) const;
    float getFloat(std::string_view key, float defaultValue = 0, bool* found = nullptr) const;
    double getDouble(std::string_view key, double defaultValue = 0, bool* found = nullptr) const;
    std::string getString(std::string_view key, std::string_view defaultValue = {},
                          bool* found = nullptr) const;
    std::vector<std::string> getStrings(std::string_view key,
                                        const std::vector<std::string>& defaultValue = {},
                                        bool* found = nullptr) const;

    /// Reads a string into `value` and returns true. Returns false, leaving `value` unchanged, if the key is
    /// absent or has another type.
    bool readString(std::string_view key, std::string& value) const;

    bool setBool(std::string_view key, bool value);
    bool setInt32(std::string_view key, int32_t value);
    bool setUInt32(std::string_view key, uint32_t value);
    bool setInt64(std::string_view key, int64_t value);
    bool setFloat(std::string_view key, float value);
    bool setDouble(std::string_view key, double value);
    bool setString(std::string_view key, std::string_view value);
    bool setStrings(std::string_view key, const std::vector<std::string>& values);

    /// Returns true if the key has a value of any type.
    bool has(std::string_view key) const;

    /// Removes the key. Returns false, and keeps the value, if the disk is full. Removing an absent
    /// key succeeds.
    bool remove(std::string_view key);

    /// Blocks until everything set so far would also survive a power cut. Returns false on failure.
    bool flush();

private:
    Store(const std::string& path, std::unique_ptr<Cipher> cipher, std::unique_ptr<Table> table);

    template <typename T>
    T getNumber(std::string_view key, ValueType type, T defaultValue, bool* found) const;
    template <typename T>
    bool setNumber(std::string_view key, ValueType type, T value);
    bool replaceFile(const std::string& newFile);

    mutable std::mutex mutex_;
    const std::string path_;
    const std::unique_ptr<Cipher> cipher_;
    std::unique_ptr<Table> table_;
};

}  // namespace kv
