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

/// Names the folder of the stores that are opened without one. The first call wins, later ones change
/// nothing.
void initialize(const std::string& rootFolder, LogLevel level = LogLevel::Info);

/// One file of typed values. A value that was set outlives the process, however it ends.
///
/// IDs, keys and texts are any bytes. All operations may be called from any thread, but only one process at a
/// time can have a store open. A getter answers its default, and sets `found` to false, for an absent key and
/// for one that was set with another type. A setter answers false when the disk is full; the old value then
/// stays.
class Store {
public:
    /// The store `id` in `folder`, made when there is none; an empty `folder` means the root folder. A store
    /// that is open already is returned as it is, whatever the key. The library owns the store, and every
    /// pointer to it ends with close(). A `cryptKey` that is not empty encrypts all values.
    ///
    /// Null when the folder or file cannot be opened, when another process has the store open, and when the
    /// file was written with another key, with one where none is given, or without one where one is; the file
    /// is then left as it was.
    static Store* open(const std::string& id, const std::string& folder = {}, std::string_view cryptKey = {});

    /// Copies the store `id` of `folder`, open or not, into `backupFolder`, replacing an earlier copy there.
    static bool backup(const std::string& id, const std::string& backupFolder,
                       const std::string& folder = {});

    /// Replaces the values of the store `id` in `folder`, open or not, with those of its copy in
    /// `backupFolder`. False, with nothing changed, when there is no copy or it cannot be read, with this
    /// store's key if it is open.
    static bool restore(const std::string& id, const std::string& backupFolder,
                        const std::string& folder = {});

    ~Store();
    Store(const Store&) = delete;
    Store& operator=(const Store&) = delete;

    /// Ends this store; the next open() reads the file again.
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

    /// Answers whether the text was found; if not, `value` stays as it was.
    bool readString(std::string_view key, std::string& value) const;

    bool setBool(std::string_view key, bool value);
    bool setInt32(std::string_view key, int32_t value);
    bool setUInt32(std::string_view key, uint32_t value);
    bool setInt64(std::string_view key, int64_t value);
    bool setFloat(std::string_view key, float value);
    bool setDouble(std::string_view key, double value);
    bool setString(std::string_view key, std::string_view value);
    bool setStrings(std::string_view key, const std::vector<std::string>& values);

    /// Whether the key has a value of any type.
    bool has(std::string_view key) const;

    /// False when the disk is full; the value then stays. Removing an absent key is success.
    bool remove(std::string_view key);

    /// Returns when everything set so far would survive a power cut as well.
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
